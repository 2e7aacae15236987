#include "game/features/settings/SettingView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/names/ProjectScene.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

const char* TitleOf(SettingType page) {
  static constexpr std::array TITLES{"オプション",
                                     "ゲームの快適さ：カスタム",
                                     "通知設定",
                                     "ユーザー情報",
                                     "ゲーム設定",
                                     "クエストクリア履歴",
                                     "ジェム消費履歴",
                                     "サービス情報",
                                     "ライセンス",
                                     "プライバシーポリシー",
                                     "利用規約",
                                     "資金決済法に基づく表記",
                                     "アプリ内通貨利用規約",
                                     "特定商取引法に基づく表記",
                                     "自分の掲示板設定",
                                     "データ移行",
                                     "データ移行",
                                     "お問い合わせ",
                                     "ブロックリスト",
                                     "チャット設定"};
  static_assert(TITLES.size() == size_t(SettingType::ChatSetting) + 1);
  return TITLES[size_t(page)];
}

void SettingView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _topView->Initialize();
  _confortSettingView->Initialize();
  _gameSettingView->Initialize();
  _notificationSettingView->Initialize();
  _bbsSettingView->Initialize();
  _chatSettingView->Initialize();
  _userInformationView->Initialize();
  _serviceInformationView->Initialize();
  _migrationWayView->Initialize();
  _migrationWayView->SetTokenButtnoLabel("機種変更ID/パスワード発行");
  _accountLinkView->Initialize();
  _zamuLinkNoticeView->Initialize();
  _migration->Initialize();
  _blockListView->Initialize(UITextureLoader());
  _unblockConfirmView->Initialize(UITextureLoader());
  _backButton->OnClick([this] { OnClickBack(); });
  _closeButton->OnClick([this] { OnClickClose(); });
}

// ---- Pages

BaseUIComponent& SettingView::PageOf(SettingType page) const {
  switch (page) {
    case SettingType::Top: return *_topView;
    case SettingType::Confort: return *_confortSettingView;
    case SettingType::Notification: return *_notificationSettingView;
    case SettingType::UserInformation: return *_userInformationView;
    case SettingType::GameSetting: return *_gameSettingView;
    case SettingType::QuestHistory:
    case SettingType::PaymentHistory: return *_settingHistoryView;
    case SettingType::ServiceInformation: return *_serviceInformationView;
    case SettingType::License: return *_licenseView;
    case SettingType::PrivacyPolicy: return *_privacyPolicyView;
    case SettingType::TermOfService: return *_termsOfServiceView;
    case SettingType::ActOnSettlement: return *_actOnSettlementView;
    case SettingType::ApplicationCurrency: return *_applicationCurrencyView;
    case SettingType::SpecifiedCommercialTransactionsLaw: return *_specifiedCommercialTransactionsLawView;
    case SettingType::Bbs: return *_bbsSettingView;
    case SettingType::MigrationWay: return *_migrationWayView;
    case SettingType::AccountLink: return *_accountLinkView;
    case SettingType::Inquiry: return *_inquiryView;
    case SettingType::BlockList: return *_blockListView;
    case SettingType::ChatSetting: return *_chatSettingView;
  }
  return *_topView;
}

void SettingView::ShowPage(SettingType page) {
  PageOf(_page).Hide();
  _page = page;
  SetHeader(page);
  PageOf(page).Show();
}

void SettingView::SetHeader(SettingType page) {
  const bool isTop = page == SettingType::Top;
  _titleText->SetText(TitleOf(page));
  _titleText->SetPosition(isTop ? 22 : 49, _titleText->Y());
  isTop ? _backButton->Hide() : _backButton->Show();
  page == SettingType::Notification ? _notificationAlertText->Show() : _notificationAlertText->Hide();
}

// ---- Window

void SettingView::ShowUIMotion() {
  constexpr float SECONDS = 0.64f;
  _window->Show();
  Motion::Cancel(_window->Host());
  _window->SetPosition(0, -ViewConfiguration::CanvasHeight());
  Motion::MoveY(_window->Host(), ViewConfiguration::SafeAreaBottom() * -0.1f - 5, SECONDS)
      .With(MotionParameter::Instance().UIPanelShowEase);
}

void SettingView::HideUIMotion(bool doMotion, Callback<void()> comp) {
  constexpr float SECONDS = 0.4f, DELAY = 0.1f;
  Motion::Cancel(_window->Host());
  if (doMotion) {
    Motion::MoveY(_window->Host(), ViewConfiguration::CanvasHeight(), SECONDS)
        .Delay(DELAY)
        .With(MotionParameter::Instance().UIAreaListHideYEase)
        .OnEnd(std::move(comp));
    return;
  }
  _window->SetPosition(0, -5);
  comp();
}

REGISTER_COMPONENT(SettingView);

}  // namespace Halvo
