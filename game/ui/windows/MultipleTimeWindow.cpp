#include "game/ui/windows/MultipleTimeWindow.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {

void MultipleTimeWindow::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = textureLoader;
  _titleText->MeshTextCharacterSpacing(-2);
  _leftItemThumbnail->Initialize();
  _rightItemThumbnail->Initialize();
}

void MultipleTimeWindow::UpdateData(std::string_view type, int multiple, const std::string& code, std::string name,
                                    std::string faqCode, const std::shared_ptr<TermData>& term) {
  if (type == "multiple") ShowMultiple(multiple, code, std::move(name));
  else if (type == "fishing") ShowFishing(multiple);
  ShowTerm(term.get());
  _multipleText->SetText(StringUtility::join("x", multiple));
  if (faqCode.empty()) {
    _faqButton->OnClick(Callback<void()>());
    _faqButton->Hide();
  } else {
    _faqButton->OnClick([this, faqCode] { ShowFaq(faqCode); });
    _faqButton->Show();
  }
}

void MultipleTimeWindow::ShowMultiple(int multiple, const std::string& code, std::string name) {
  ShowTitle(StringUtility::join(multiple, "倍タイム"), _multipleTitle, {94, 14});
  _descriptionText->SetText(StringUtility::join(multiple, "倍タイム中は下記アイテムが", multiple, "倍になります"));
  _nameText->SetText(std::move(name));
  if (code.starts_with("material_harvest_")) {
    UpdateTipsText("リンゴゲージがたまりやすくなるよ！");
  } else {
    _tipsText->SetText("");
    _tipsBackground->Hide();
  }
  for (auto& thumbnail : {_leftItemThumbnail, _rightItemThumbnail}) thumbnail->LoadItem(code, _textureLoader);
  _arrow->SetColor(0xFFB6B4);
}

void MultipleTimeWindow::ShowFishing(int multiple) {
  ShowTitle("大漁タイム中", _multipleFishingTitle, {114, 16});
  _descriptionText->SetText(StringUtility::join("大漁タイム中はすべてのお魚が同時に", multiple, "匹釣れます"));
  _nameText->SetText("");
  UpdateTipsText("お魚フィギュアがGETしやすいよ！");
  for (auto& thumbnail : {_leftItemThumbnail, _rightItemThumbnail}) thumbnail->SetImage(_fishImage);
  _arrow->SetColor(0xFF7A76);
}

void MultipleTimeWindow::ShowTitle(std::string text, const SpriteRef& background, Vec2 size) {
  _titleText->SetText(std::move(text));
  _titleBackground->SetImage(background).SetSize(size.x, size.y);
}

void MultipleTimeWindow::UpdateTipsText(std::string text) {
  _tipsText->SetText(std::move(text));
  _tipsText->SetSize(_tipsText->TextPreferredWidth() + 4, _tipsText->Height());
  _tipsBackground->SetSize(_tipsText->Width() + 6, _tipsText->Height());
  _tipsBackground->Show();
}

void MultipleTimeWindow::ShowTerm(const TermData* term) {
  if (term) {
    _timeBar->UpdateData(*term);
    _timeBar->Show();
  } else {
    _timeBar->StopTimer();
    _timeBar->Hide();
  }
  struct Row {
    BaseUIComponent& element;
    float with, without;
  };
  for (auto& [element, with, without] : std::initializer_list<Row>{{*_titleBackground, -42, -27},
                                                                   {*_titleText, -33, -18},
                                                                   {*_descriptionText, -59, -46},
                                                                   {*_leftItemThumbnail, -85, -80},
                                                                   {*_rightItemThumbnailBackground, -81, -76},
                                                                   {*_arrow, -99, -94}}) {
    element.SetPosition(element.X(), term ? with : without);
  }
}

REGISTER_COMPONENT(MultipleTimeWindow);

}  // namespace Halvo
