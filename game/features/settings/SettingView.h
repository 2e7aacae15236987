#pragma once
#include "game/features/settings/ListPages.h"
#include "game/features/settings/SettingType.h"
#include "game/features/settings/SwitchPages.h"
#include "game/features/settings/TopView.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/AccountLinkPopup.h"
#include "game/ui/windows/ConfortSetting.h"
#include "game/ui/windows/MigrationViews.h"
#include "game/ui/windows/ProfileBlockConfirmView.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// Window that shows one page at a time, with confirmations above it.
class SettingView final : public BaseView {
 public:
  Callback<void()> OnClickBack, OnClickClose;

  Halvo::TopView& TopView() const { return *_topView; }
  Halvo::ConfortSettingView& ConfortSettingView() const { return *_confortSettingView; }
  Halvo::GameSettingView& GameSettingView() const { return *_gameSettingView; }
  Halvo::NotificationSettingView& NotificationSettingView() const { return *_notificationSettingView; }
  Halvo::BbsSettingView& BbsSettingView() const { return *_bbsSettingView; }
  Halvo::ChatSettingView& ChatSettingView() const { return *_chatSettingView; }
  Halvo::UserInformationView& UserInformationView() const { return *_userInformationView; }
  Halvo::ServiceInformationView& ServiceInformationView() const { return *_serviceInformationView; }
  Halvo::SettingHistoryView& SettingHistoryView() const { return *_settingHistoryView; }
  Halvo::MigrationWayView& MigrationWayView() const { return *_migrationWayView; }
  Halvo::AccountLinkView& AccountLinkView() const { return *_accountLinkView; }
  SettingInquiryView& InquiryView() const { return *_inquiryView; }
  Halvo::BlockListView& BlockListView() const { return *_blockListView; }
  MigrationPrepareView& Migration() const { return *_migration; }
  YRConfirmWindow& ZamuLinkNoticeView() const { return *_zamuLinkNoticeView; }
  Halvo::ConfortSettingCompleteWindow& ConfortSettingCompleteWindow() const { return *_confortSettingCompleteWindow; }
  Halvo::AccountLinkPopup& AccountLinkPopup() const { return *_accountLinkPopup; }
  ProfileBlockConfirmView& UnblockConfirmView() const { return *_unblockConfirmView; }

  void Initialize(const std::string& sceneName) override;
  void ShowUIMotion();
  void HideUIMotion(bool doMotion, Callback<void()> comp);

  /// Shows this page and its title. All pages except the first have a back button.
  void ShowPage(SettingType page);
  SettingType Page() const { return _page; }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _titleText, _notificationAlertText, _topView, _confortSettingView, _gameSettingView,
           _notificationSettingView, _bbsSettingView, _userInformationView, _serviceInformationView,
           _settingHistoryView, _termsOfServiceView, _privacyPolicyView, _actOnSettlementView, _applicationCurrencyView,
           _specifiedCommercialTransactionsLawView, _licenseView, _migrationWayView, _accountLinkView, _inquiryView,
           _backButton, _closeButton, _migration, _zamuLinkNoticeView, _confortSettingCompleteWindow, _accountLinkPopup,
           _blockListView, _unblockConfirmView, _chatSettingView);
  }

 private:
  void SetHeader(SettingType page);
  BaseUIComponent& PageOf(SettingType page) const;

  WeakRef<BaseUIComponent> _window;
  WeakRef<YRText> _titleText, _notificationAlertText;
  WeakRef<Halvo::TopView> _topView;
  WeakRef<Halvo::ConfortSettingView> _confortSettingView;
  WeakRef<Halvo::GameSettingView> _gameSettingView;
  WeakRef<Halvo::NotificationSettingView> _notificationSettingView;
  WeakRef<Halvo::BbsSettingView> _bbsSettingView;
  WeakRef<Halvo::UserInformationView> _userInformationView;
  WeakRef<Halvo::ServiceInformationView> _serviceInformationView;
  WeakRef<Halvo::SettingHistoryView> _settingHistoryView;
  WeakRef<ServiceInformationItemView> _termsOfServiceView, _privacyPolicyView, _actOnSettlementView,
      _applicationCurrencyView, _specifiedCommercialTransactionsLawView, _licenseView;
  WeakRef<Halvo::MigrationWayView> _migrationWayView;
  WeakRef<Halvo::AccountLinkView> _accountLinkView;
  WeakRef<SettingInquiryView> _inquiryView;
  WeakRef<YRThickButton> _backButton, _closeButton;
  WeakRef<MigrationPrepareView> _migration;
  WeakRef<YRConfirmWindow> _zamuLinkNoticeView;
  WeakRef<Halvo::ConfortSettingCompleteWindow> _confortSettingCompleteWindow;
  WeakRef<Halvo::AccountLinkPopup> _accountLinkPopup;
  WeakRef<Halvo::BlockListView> _blockListView;
  WeakRef<ProfileBlockConfirmView> _unblockConfirmView;
  WeakRef<Halvo::ChatSettingView> _chatSettingView;
  SettingType _page = SettingType::Top;
};

}  // namespace Halvo
