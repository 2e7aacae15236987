#pragma once
#include "game/features/board/BbsActivity.h"
#include "game/features/board/BbsTimeline.h"
#include "game/features/board/BbsWindows.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// Tab beside the board. The selected one is larger.
class BbsTabButton final : public YRTab {
 public:
  void Select() override;
  void Unselect() override;
  /// Shows a count up to 99, and only the mark above that. Hides both for 0.
  void UpdateNotification(int count);
  bool HasNotification() const { return _notification->IsActive(); }

  void Describe(auto& field) {
    YRTab::Describe(field);
    FIELDS(field, _notification, _count);
  }

 private:
  WeakRef<BaseUIComponent> _notification;
  WeakRef<YRText> _count;
};

/// The board: a panel that slides in from the right, with three tabs and its windows.
class BbsView final : public BaseView {
 public:
  /// Title above the lists. The player can edit the title of the own board.
  struct Title {
    std::string Text;
    bool IsEditable = false;
    std::string OwnerCode = {}, Name = {};
    bool IsBoard = false, HasBackButton = false;
  };

  Callback<void(const std::string& userCode)> OnTappedUserButton;
  Callback<void(const std::string& title)> EditTitle;

  bool IsOpen() const { return _isOpen; }
  YRThickButton& BackButton() const { return *_backButton; }
  BbsTabButton& GlobalBbsTab() const { return *_globalBbsTab; }
  BbsTabButton& SelfBbsTab() const { return *_selfBbsTab; }
  BbsTabButton& NotificationTab() const { return *_notificationTab; }
  YRBaseButton& RuleButton() const { return *_ruleButton; }
  YRThickButton& HintButton() const { return *_hintButton; }
  YRBaseButton& SettingButton() const { return *_settingButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  BbsGlobalBbsContainer& GlobalBbsContainer() const { return *_globalBbsContainer; }
  BbsTimeline& SelfBbsContainer() const { return *_selfBbsContainer; }
  BbsNotificationContainer& NotificationContainer() const { return *_notificationContainer; }
  BbsRuleWindow& RuleWindow() const { return *_ruleWindow; }
  BbsWriteWindow& WriteWindow() const { return *_writeWindow; }
  BbsPostDetailWindow& PostDetailWindow() const { return *_postDetailWindow; }
  BbsLikeList& LikeList() const { return *_likeList; }
  BbsReportWindow& ReportWindow() const { return *_reportWindow; }
  YRConfirmWindow& DeleteConfirmWindow() const { return *_deleteConfirmWindow; }
  BbsWindow& ActionCompleteWindow() const { return *_actionCompleteWindow; }
  BbsInformationWindow& InformationWindow() const { return *_informationWindow; }

  void Initialize(const std::string& sceneName) override;
  void ShowUIMotion(Callback<void()> complete);
  void HideUIMotion();
  float GetHideDuration() const;
  void UpdateTitle(const Title& title);
  /// Shows a waiting text while a list is loading, after a short delay.
  void SetWaiting(bool on);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _otherDesign, _otherTitleBackground, _titleText, _waitingText, _titleInputBackground, _titleInput,
           _userButton, _userThumbnail, _backButton, _container, _globalBbsTab, _selfBbsTab, _notificationTab,
           _ruleButton, _hintButton, _settingButton, _closeButton, _globalBbsContainer, _selfBbsContainer,
           _notificationContainer, _ruleWindow, _writeWindow, _postDetailWindow, _likeList, _reportWindow,
           _deleteConfirmWindow, _actionCompleteWindow, _informationWindow);
  }

 private:
  void AvoidNotch();
  void ShowTitleText(const std::string& text, bool isOnPaper, bool hasButton);

  bool _isOpen = false;
  WeakRef<YRImage> _otherDesign, _otherTitleBackground, _titleInputBackground, _userThumbnail;
  WeakRef<YRText> _titleText;
  ScopedSubscription _waiting;
  WeakRef<YRInputField> _titleInput;
  WeakRef<YRThickButton> _userButton, _backButton, _hintButton, _closeButton;
  WeakRef<YRBaseButton> _ruleButton, _settingButton;
  WeakRef<BaseUIComponent> _container, _waitingText;
  WeakRef<BbsTabButton> _globalBbsTab, _selfBbsTab, _notificationTab;
  WeakRef<BbsGlobalBbsContainer> _globalBbsContainer;
  WeakRef<BbsTimeline> _selfBbsContainer;
  WeakRef<BbsNotificationContainer> _notificationContainer;
  WeakRef<BbsRuleWindow> _ruleWindow;
  WeakRef<BbsWriteWindow> _writeWindow;
  WeakRef<BbsPostDetailWindow> _postDetailWindow;
  WeakRef<BbsLikeList> _likeList;
  WeakRef<BbsReportWindow> _reportWindow;
  WeakRef<YRConfirmWindow> _deleteConfirmWindow;
  WeakRef<BbsWindow> _actionCompleteWindow;
  WeakRef<BbsInformationWindow> _informationWindow;
};

}  // namespace Halvo
