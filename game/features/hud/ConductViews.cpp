#include "game/features/hud/ConductViews.h"

#include "engine/base/Unicode.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/windows/ReportReasons.h"

namespace Halvo {

void ChatUserConductView::UpdateData(Conduct conduct, const AreaUserProfileGetData& user) {
  const bool isBlock = conduct == Conduct::UserBlock, isFriendly = conduct <= Conduct::RemoveFriend;
  constexpr std::array TITLES{"庭とも申請しますか？", "庭ともに なりますか？",    "庭とも解除しますか？",
                              "ブロックしますか？",   "ブロックを解除しますか？", "このお庭から追い出しますか？"};
  Pictures::ShowFace(*_userThumbnail, user.Code, _textureLoader, {.EmptySize = 68, .Scale = 0.3f});
  _titleText->SetText(TITLES.at(size_t(conduct))).SetColor(isFriendly ? 0x99784C : 0xFF7C79);
  _nameText->SetText(isBlock ? "" : Text::Escape(user.Name));
  SetSize(isBlock ? 354 : 280, isBlock ? 284 : 230);
  const float aside = isBlock ? 75 : 38;
  SubmitButton->SetPosition(-aside, 26);
  CancelButton->SetPosition(aside, 26);
  for (BaseUIComponent* warning :
       {static_cast<BaseUIComponent*>(_blockWarnContainer.Get()), static_cast<BaseUIComponent*>(HintButton.Get())}) {
    isBlock ? warning->Show() : warning->Hide();
  }
}

void ChatUserConductCompleteView::UpdateData(Conduct conduct) {
  constexpr std::array TEXTS{"庭とも申請しました",   "庭ともに なりました", "庭とも解除しました", "ブロックしました",
                             "ブロック解除しました", "追い出しました",      "通報しました"};
  _text->SetText(TEXTS.at(size_t(conduct)));
}

// ---- Reports

void ChatReportWindow::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  Clear();
  _check->OnClick([this] { InputValidate(); });
  _input->OnValueChanged = _input->OnEndEdit = [this] { InputValidate(); };
  _input->IsDraft = true;
  _resultPulldown->OnListClose = [this] { InputValidate(); };
  _resultPulldown->SelectChild = [this] { InputValidate(); };
  _scroll->SetViewportSize(_scrollContent->Width(), _scrollContent->Height());
  Hide();
}

void ChatReportWindow::UpdateData(const AreaUserProfileGetData& user) {
  if (user.Code == _code) return;
  _code = user.Code;
  Pictures::ShowFace(*_userThumbnail, _code, _textureLoader, {.EmptySize = 40, .Scale = 0.18f});
  _nameText->SetText(Text::Escape(user.Name));
  Clear();
}

void ChatReportWindow::Clear() {
  ReportReasons::FillPulldown(*_resultPulldown);
  _input->SetInputText("");
  _check->Unselect();
  InputValidate();
}

void ChatReportWindow::InputValidate() {
  const bool isWhole = _check->IsSelected() && Reason() != ReportReasons::NONE && !Unicode::IsBlank(Comment());
  isWhole ? ExcuteButton->Enable() : ExcuteButton->Disable();
}

REGISTER_COMPONENT(ChatUserConductView);
REGISTER_COMPONENT(ChatUserConductCompleteView);
REGISTER_COMPONENT(ChatReportWindow);

}  // namespace Halvo
