#include "game/features/filmeditor/CinemaViews.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/filmeditor/FieldEdits.h"

namespace Halvo {

void CinemaInformationEditView::Initialize() {
  _idInputField->OnEndEdit = [this](const std::string& id) {
    if (_data) _data->Id = id;
  };
  _titleInputField->OnEndEdit = [this](const std::string& title) {
    if (_data) _data->Title = title;
  };
}

void CinemaInformationEditView::UpdateData(std::shared_ptr<ScenarioGambitData> data) {
  _data = std::move(data);
  _idInputField->SetInputText(_data->Id);
  _titleInputField->SetInputText(_data->Title);
}

void BehaviorItemsEditView::Initialize() {
  _textEdit->InputField().OnEndEdit = [this](const std::string& text) {
    if (!_data) return;
    _data->Items.clear();
    for (const auto code : Strings::Split(text, '\n')) {
      if (!code.empty()) _data->Items.emplace_back(code);
    }
    OnUpdateData();
  };
}

void BehaviorItemsEditView::UpdateData(std::shared_ptr<ScenarioGambitSceneData> data) {
  _data = std::move(data);
  std::string text;
  for (auto& code : _data->Items) text += (text.empty() ? "" : "\n") + code;
  _textEdit->InputField().SetInputText(text);
}

void LoadFilmConfirmView::UpdateData(const std::string& cinemaAreaCode, const std::string& currentAreaCode) {
  _cinemaAreaCodeText->SetText("シネマのエリアコード： " + cinemaAreaCode);
  _currentAreaCodeText->SetText("現在のエリアコード： " + currentAreaCode);
}

REGISTER_COMPONENT(CinemaInformationEditView);
REGISTER_COMPONENT(BehaviorItemsEditView);
REGISTER_COMPONENT(CinemaJsonView);
REGISTER_COMPONENT(LoadFilmView);
REGISTER_COMPONENT(LoadFilmConfirmView);
REGISTER_COMPONENT(CinemaToolErrorView);

}  // namespace Halvo
