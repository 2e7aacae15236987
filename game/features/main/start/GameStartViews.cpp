#include "game/features/main/start/GameStartViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {

using Local = LocalPreferences;

void GameStartView::ShowTermsOfService() {
  _titleText->SetText("利用規約/プライバシーポリシー");
  _privacyPolicyText->SetSize(_privacyPolicyText->Width(), _privacyPolicyText->TextPreferredHeight());
  _scroll->SetContent(*_privacyPolicyText);
  _scroll->SetViewportSize(_privacyPolicyText->Width(), _privacyPolicyText->Height(), true);
  const bool isNew = UserSettings::UserStatus == "new";
  const float height = isNew ? 142 : 210;
  _scroll->SetSize(_scroll->Width(), height);
  _termsOfServiceBackground->SetSize(_termsOfServiceBackground->Width(), height);
  if (isNew) _submitButton->Enable();
  isNew ? _submitButton->Show() : _submitButton->Hide();
  isNew ? _cancelButton->Show() : _cancelButton->Hide();
  _termsOfServiceContainer->Show();
}

void FailGameStartView::Initialize() {
  const auto custom = [this] {
    SetConfortRadio("custom");
    OnSelectConfortRadio("custom");
  };
  _confortRadioButtonsController->OnSelect = [this](const std::string& key) { OnSelectConfortRadio(key); };
  _confortCustomButton->OnClick(custom);
  _backButton->OnClick([this] { ShowTop(); });

  ConfortSettingView& setting = *_confortSettingView;
  setting.Initialize();
  setting.ConnectSettings([this] { UpdateResolution(); }, {});

  ConfortSettingCompleteWindow& complete = *_confortSettingCompleteWindow;
  complete.CustomButton().OnClick([&complete, custom] {
    complete.Hide();
    custom();
  });
  complete.CloseButton().OnClick([&complete] { complete.Hide(); });
  ShowTop();
}

void FailGameStartView::ShowTop() {
  _title->SetPosition(18, _title->Y());
  _title->SetText("お庭に入れない方はこちら");
  _topContainer->Show();
  _confortSettingContainer->Hide();
  _backButton->Hide();
  _confortSettingCompleteWindow->Hide();
}

void FailGameStartView::OnSelectConfortRadio(const std::string& key) {
  if (key == "standard") ControlConfort(key, false);
  else if (key == "energy_saving") ControlConfort(key, true);
  else if (key == "custom") ShowConfortSetting();
}

void FailGameStartView::ControlConfort(const std::string& mode, bool saves) {
  if (!_confortSettingView->SelectMode(mode, saves)) return;
  _confortSettingCompleteWindow->UpdateText();
  _confortSettingCompleteWindow->Show();
}

void FailGameStartView::ShowConfortSetting() {
  _title->SetPosition(55, _title->Y());
  _title->SetText("ゲームの快適さ：カスタム");
  _topContainer->Hide();
  _confortSettingContainer->Show();
  _backButton->Show();
  Local::ConfortSetting.Set("custom");
  _confortSettingView->UpdateData();
}

REGISTER_COMPONENT(GameStartView);
REGISTER_COMPONENT(FailGameStartView);

}  // namespace Halvo
