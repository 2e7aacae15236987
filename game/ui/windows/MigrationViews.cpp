#include "game/ui/windows/MigrationViews.h"

#include "engine/device/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

constexpr std::string_view SERVICE = Constant::ACCOUNT_LINK_SERVICE_NAME;
constexpr double COPIED_SECONDS = 1.5;

static std::string ServiceText(std::string_view text) { return StringUtility::join(SERVICE, text); }

// ---- choice of the method

void MigrationWayView::Initialize() {
  _accountLinkButton->OnClick([this] { OnClickAccountLinkButton(); });
  _tokenButton->OnClick([this] { OnClickTokenButton(); });
}

void MigrationWayView::EnableAccountLinkButton() {
  _accountLinkButton->SetText(ServiceText("アカウント"));
  _accountLinkButton->Enable();
}

void MigrationWayView::DisableAccountLinkButton() {
  const bool isLinked = NativePlatformManager::Instance().SocialAccountLinkState() == SocialAccountLinkState::SAME;
  _accountLinkButton->SetText(ServiceText(isLinked ? "アカウント連携済み" : "アカウント未ログイン"));
  _accountLinkButton->Disable();
}

// ---- migration id

bool MigrationPrepareView::IsPassword(std::string_view text) {
  const auto length = std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; });
  return length >= 6 && length <= 12;
}

void MigrationPrepareView::Initialize() {
  for (auto& field : {_passwordPrepareInputField, _passwordPrepareConfirmInputField}) {
    field->OnValueChanged = [this] { ValidatePreparePassword(); };
  }
  _copyButton->OnClick([this] { CopyId(); });
  _prepareButton->OnClick([this] { CreateAccountMigration(); });
  _window->OnCloseAction = [this] { OnClose(); };
  _window->Initialize();
  SetId({});
}

void MigrationPrepareView::SetId(std::string id) {
  _id = std::move(id);
  _idText->SetText("機種変更ID：" + _id);
  _id.empty() ? _copyButton->Disable() : _copyButton->Enable();
  ValidatePreparePassword();
}

void MigrationPrepareView::ValidatePreparePassword() {
  const std::string password = _passwordPrepareInputField->GetInputText();
  const bool isGood = IsPassword(password) && password == _passwordPrepareConfirmInputField->GetInputText();
  isGood && !_id.empty() ? _prepareButton->Enable() : _prepareButton->Disable();
}

void MigrationPrepareView::Show() {
  // The player can't see the previous password, and would add the new one to its end.
  for (auto& field : {_passwordPrepareInputField, _passwordPrepareConfirmInputField}) field->SetInputText("");
  ValidatePreparePassword();
  const auto fail = [](const Error&) {};  // on failure the page shows no id
  NativePlatformManager::Instance().GetUserIdHash({*this, [this](std::string id) { SetId(std::move(id)); }}, fail);
  BaseUIComponent::Show();
}

void MigrationPrepareView::CopyId() {
  Device::Current().SetClipboardText(_id);
  _copyCompleteBalloon->Show();
  _copied = After(*this, COPIED_SECONDS, [this] {
    if (_copyCompleteBalloon) _copyCompleteBalloon->Hide();
  });
}

void MigrationPrepareView::CreateAccountMigration() {
  _prepareButton->Disable();
  const auto fail = [this](const Error& error) {
    ValidatePreparePassword();
    OnErrorMigration(error);
  };
  const auto complete = [this, fail](bool success) {
    if (!success) return fail({});
    ValidatePreparePassword();
    OnCompleteMigration();
    OnClose();
  };
  NativePlatformManager::Instance().CreateAccountMigration(_id, _passwordPrepareInputField->GetInputText(),
                                                           {*this, complete}, {*this, fail});
}

// ---- account link

void AccountLinkView::Initialize() {
  _title->SetText(ServiceText("の事前準備とデータ移行を行います"));
  _description->SetText(ServiceText("に連携しておくと\n次のような場合にデータを復元することができます。"));
  _prepareButton->OnClick([this] { OnClickPrepareButton(); });
  _migrationButton->OnClick([this] { OnClickMigrationButton(); });
}

REGISTER_COMPONENT(MigrationWayView);
REGISTER_COMPONENT(MigrationPrepareView);
REGISTER_COMPONENT(AccountLinkView);

}  // namespace Halvo
