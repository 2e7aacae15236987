#pragma once
#include "game/protocol/commands/PlayerStatus.h"
#include "game/ui/toolkit/YRRadioButtons.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRSwitch.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// First page: sound, graphics, and buttons to all other pages.
class TopView final : public BaseUIComponent {
 public:
  Callback<void(bool isMute)> OnClickBgmSetting, OnClickSeSetting;
  Callback<void()> OnSelectConfortStandard, OnSelectConfortEnergySaving, OnSelectConfortCustom, OnClickGameSetting,
      OnClickNotificationSetting, OnClickInquiry, OnClickMigration, OnClickBbs, OnClickQuestClearHistory,
      OnClickPurchaseHistory, OnClickServiceInformation, OnClickUserInformation, OnClickZamuLink, OnClickBlockList,
      OnClickChatSetting, OnClickFaq;

  YRThickButton& CacheClearButton() const { return *_cacheClearButton; }
  void Initialize();
  void SetBgmSettingButton(bool isMute) { Turn(*_bgmSwitch, isMute); }
  void SetSeSettingButton(bool isMute) { Turn(*_seSwitch, isMute); }
  /// Selects a radio button without calling its callback.
  void SetConfortRadio(const std::string& key) { _confortRadioButtonsController->SelectRadioButton(key); }
  void OnSelectConfortRadio(const std::string& key);
  void ShowNotEnoughSystemRequirementsBackgroundLabel() { _notEnoughSystemRequirementsBackgroundLabel->Show(); }
  void HideNotEnoughSystemRequirementsBackgroundLabel() { _notEnoughSystemRequirementsBackgroundLabel->Hide(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _bgmSwitch, _seSwitch, _confortRadioButtonsController, _confortCustomButton, _gameSettingButton,
           _notificationSettingButton, _questClearHistoryButton, _purchaseHistoryButton, _serviceInformationButton,
           _userInformationButton, _zamuLinkButton, _inquiryButton, _migrationButton, _bbsButton, _blockListButton,
           _chatSettingButton, _faqButton, _cacheClearButton, _scroll, _scrollContainer,
           _notEnoughSystemRequirementsBackgroundLabel);
  }

 private:
  static void Turn(YRSwitch& sound, bool isMute) {
    isMute ? sound.SelectLeftState(true) : sound.SelectRightState(true);
  }

  WeakRef<YRSwitch> _bgmSwitch, _seSwitch;
  WeakRef<YRRadioButtonsController> _confortRadioButtonsController;
  WeakRef<YRThickButton> _confortCustomButton, _gameSettingButton, _notificationSettingButton, _questClearHistoryButton,
      _purchaseHistoryButton, _serviceInformationButton, _userInformationButton, _zamuLinkButton, _inquiryButton,
      _migrationButton, _bbsButton, _blockListButton, _chatSettingButton, _faqButton, _cacheClearButton;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContainer;
  WeakRef<YRImage> _notEnoughSystemRequirementsBackgroundLabel;
};

/// Page with the player's support code, birthday and currencies, and when runes expire.
class UserInformationView final : public BaseUIComponent {
 public:
  void Initialize();
  void UpdateData(const UserInformationGetData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _userCode, _copyButton, _copyBalloon, _birthdayText, _tesselCoinText,
           _tesselCoinPaidText, _tesselCoinEarnedText, _coinText, _luneText, _limitMonthLabel, _limitMonthText,
           _nextMonthLabel, _nextMonthText, _twoMonthLabel, _twoMonthText);
  }

 private:
  void CopyCode();
  void ShowRunes(const UserInformationGetData& data);

  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContainer;
  WeakRef<YRText> _userCode, _birthdayText, _tesselCoinText, _tesselCoinPaidText, _tesselCoinEarnedText, _coinText,
      _luneText, _limitMonthLabel, _limitMonthText, _nextMonthLabel, _nextMonthText, _twoMonthLabel, _twoMonthText;
  WeakRef<YRBaseButton> _copyButton;
  WeakRef<YRImage> _copyBalloon;
  Vec2 _copyBalloonDefaultPos;
  ScopedSubscription _copied;
};

}  // namespace Halvo
