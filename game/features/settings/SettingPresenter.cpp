#include "game/features/settings/SettingPresenter.h"

#include "engine/device/Device.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/MailerSupport.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {
namespace {

using Local = LocalPreferences;
constexpr int BASE = int(SceneCanvas::Setting::Base);

bool IsLegalText(SettingType page) {
  return page >= SettingType::License && page <= SettingType::SpecifiedCommercialTransactionsLaw;
}

}  // namespace

void SettingPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("AskAnew", [this] {  // the last change, or only its reply, may have been lost
    using enum SettingType;
    const SettingType page = _view->Page();
    for (const SettingType choices : {GameSetting, ChatSetting, Bbs, Notification, BlockList}) {
      if (page == choices) OpenPage(page);
    }
  });
  methods.Add("Open", *this, &SettingPresenter::Open);
  methods.Add("HideUIMotion", *this, &SettingPresenter::HideUIMotion);
  methods.Add("RequestUserInformationGet", [this] { OpenPage(SettingType::UserInformation); });
}

void SettingPresenter::OnInitialize() {
  ConnectTop();
  _view->Initialize(SceneName());
  ConnectConfort();
  ConnectPages();
  ConnectBlockList();
  ConnectInquiry();
  ConnectMigration();
  _view->OnClickBack = [this] { Back(); };
  _view->OnClickClose = [this] { HideUIMotion(true); };

  TopView& top = _view->TopView();
  top.SetBgmSettingButton(Ask(ProjectScene::Main(), "IsMuteBgm", false));
  top.SetSeSettingButton(Ask(ProjectScene::Main(), "IsMuteSe", false));
  const std::string confort = Local::ConfortSetting.Get();
  top.SetConfortRadio(confort.empty() ? "standard" : confort);
  HideUIMotion(false);
  if (UserSettings::IsEnoughSystemRequirements()) top.HideNotEnoughSystemRequirementsBackgroundLabel();
  else top.ShowNotEnoughSystemRequirementsBackgroundLabel();
}

void SettingPresenter::ConnectTop() {
  TopView& top = _view->TopView();
  const auto opens = [this](SettingType page) { return [this, page] { OpenPage(page); }; };
  top.OnClickBgmSetting = [this](bool isMute) { ControlBgm(isMute); };
  top.OnClickSeSetting = [this](bool isMute) { ControlSe(isMute); };
  top.OnSelectConfortStandard = [this] { ChooseConfort("standard", false); };
  top.OnSelectConfortEnergySaving = [this] { ChooseConfort("energy_saving", true); };
  top.OnSelectConfortCustom = [this] { ShowConfortSetting(); };
  top.OnClickGameSetting = opens(SettingType::GameSetting);
  top.OnClickQuestClearHistory = opens(SettingType::QuestHistory);
  top.OnClickPurchaseHistory = opens(SettingType::PaymentHistory);
  top.OnClickNotificationSetting = opens(SettingType::Notification);
  top.OnClickBbs = opens(SettingType::Bbs);
  top.OnClickServiceInformation = opens(SettingType::ServiceInformation);
  top.OnClickInquiry = opens(SettingType::Inquiry);
  top.OnClickBlockList = opens(SettingType::BlockList);
  top.OnClickChatSetting = opens(SettingType::ChatSetting);
  top.OnClickUserInformation = opens(SettingType::UserInformation);
  top.OnClickMigration = [this] { StartMigration(); };
  top.OnClickZamuLink = [this] { LinkZamu(); };
  top.OnClickFaq = [this] {
    HideUIMotion(true);
    OpenBehindLoading(ProjectScene::Faq(), "Open");
  };
  top.CacheClearButton().OnClick([this] { ClearCache(); });
}

void SettingPresenter::ConnectInquiry() {
  const SettingInquiryView& inquiry = _view->InquiryView();
  inquiry.FaqButton->OnClick([this] { PipeWakeIfNotRunning(ProjectScene::CommonUI(), "OpenFaqPage"); });
  inquiry.BlogButton->OnClick([this] { PipeWakeIfNotRunning(ProjectScene::CommonUI(), "OpenStaffBlog"); });
  inquiry.MailButton->OnClick([this] { _request = Start(*this, OpenMailer()); });

  const ServiceInformationView& service = _view->ServiceInformationView();
  const std::pair<WeakRef<YRThickButton>, SettingType> texts[]{
      {service.TermsOfServiceButton, SettingType::TermOfService},
      {service.PrivacypolicyButton, SettingType::PrivacyPolicy},
      {service.ActOnSettlementButton, SettingType::ActOnSettlement},
      {service.ApplicationCurrencyButton, SettingType::ApplicationCurrency},
      {service.SpecifiedCommercialTransactionsLawButton, SettingType::SpecifiedCommercialTransactionsLaw},
      {service.LicenseButton, SettingType::License}};
  for (auto& [button, page] : texts) button->OnClick([this, page = page] { OpenPage(page); });
}

// ---- Opening and closing

void SettingPresenter::Open(SettingType page) {
  constexpr float FADE = 0.4f, DELAY = 0.24f, DIM = 0.5f;
  if (std::exchange(_isOpen, true)) return;
  LockLocalFadeScreen(BASE, FADE, 0, DIM, DELAY);
  _view->ShowPage(SettingType::Top);
  switch (page) {
    case SettingType::QuestHistory:
    case SettingType::TermOfService:
    case SettingType::ActOnSettlement:
    case SettingType::ApplicationCurrency:
    case SettingType::SpecifiedCommercialTransactionsLaw:
    case SettingType::Bbs:
    case SettingType::ChatSetting: OpenPage(page); break;
    default: break;
  }
  _view->ShowUIMotion();
}

void SettingPresenter::HideUIMotion(bool doMotion) {
  _request.Cancel();
  _question.Close();
  if (doMotion && _isOpen) UnlockLocalFadeScreen(BASE);
  _view->HideUIMotion(doMotion, {*this, [this, doMotion] {
                                   if (doMotion) CloseScene();
                                 }});
  _isOpen = false;
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
}

void SettingPresenter::Back() {
  const SettingType page = _view->Page();
  if (page == SettingType::AccountLink) ShowMigrationWayView();
  else ShowPage(IsLegalText(page) ? SettingType::ServiceInformation : SettingType::Top);
}

// ---- Sound

void SettingPresenter::ControlBgm(bool isMute) {
  Pipe(ProjectScene::Main(), "ControlBgm", isMute);
  _view->TopView().SetBgmSettingButton(Ask(ProjectScene::Main(), "IsMuteBgm", isMute));
  OnSoundTapped(true);
}

void SettingPresenter::ControlSe(bool isMute) {
  Pipe(ProjectScene::Main(), "ControlSe", isMute);
  _view->TopView().SetSeSettingButton(Ask(ProjectScene::Main(), "IsMuteSe", isMute));
  OnSoundTapped(false);
}

/// Recognises a sequence of clicks on the two sound switches: music, effects, music, music, effects, effects, effects.
void SettingPresenter::OnSoundTapped(bool isBgm) {
  static constexpr bool ORDER[]{true, false, true, true, false, false, false};
  const bool isNext = ORDER[_tappedSounds] == isBgm;
  if (!isNext) _tappedSounds = 0;
  else if (++_tappedSounds >= 6) ControlReview();
  if (_tappedSounds == std::ssize(ORDER)) _tappedSounds = 0;
}

void SettingPresenter::ControlReview() {
  const std::string developer = Settings::Text("developerAvatar");
  if (developer.empty() || Main().GetSelfAvatarData()->Code != developer) return;
  Device::Current().OpenUrl(Settings::Text(_tappedSounds == 6 ? "storeUrl" : "storePageUrl"));
}

// ---- Graphics

void SettingPresenter::ConnectConfort() {
  _view->ConfortSettingView().ConnectSettings([this] { Pipe(ProjectScene::Main(), "UpdateResolution", false); },
                                              [this] { Pipe(ProjectScene::Area(), "ChackSelfAreaAvatarStatus"); });

  ConfortSettingCompleteWindow& done = _view->ConfortSettingCompleteWindow();
  done.CloseButton().OnClick([this] { _question.Close(); });
  done.CustomButton().OnClick([this] {
    _question.Close();
    _view->TopView().SetConfortRadio("custom");
    ShowConfortSetting();
  });
}

void SettingPresenter::ChooseConfort(const char* mode, bool isSaving) {
  if (!_view->ConfortSettingView().SelectMode(mode, isSaving)) return;
  _view->ConfortSettingCompleteWindow().UpdateText();
  _question.Open(_view->ConfortSettingCompleteWindow(), MIDDLE, 0);
}

void SettingPresenter::ShowConfortSetting() {
  Local::ConfortSetting.Set("custom");
  _view->ConfortSettingView().UpdateData();
  ShowPage(SettingType::Confort);
}

/// Deletes the downloaded content and restarts the game, which downloads it again.
void SettingPresenter::ClearCache() {
  UnlockLocalFadeScreen(BASE, true);
  Pipe(ProjectScene::Main(), "ClearContentCache");
  Pipe(ProjectScene::Main(), "Restart", false);
  Pipe(ProjectScene::StartUI(), "ReTryStartDownLoad", false);
}

REGISTER_COMPONENT(SettingPresenter);

}  // namespace Halvo
