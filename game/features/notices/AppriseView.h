#pragma once
#include "game/features/notices/AppriseGiftView.h"
#include "game/features/notices/AppriseInformationView.h"
#include "game/features/notices/AppriseLoginBonusView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// A window with index tabs: news, bonuses, up to three pickups and presents.
///
/// On the first visit of a day the player is led through all that is new, page after page.
class AppriseView final : public BaseView {
 public:
  static constexpr std::string_view INFORMATION = "Information", LOGIN_BONUS = "LoginBonus", PICKUP = "Pickup_",
                                    GIFT = "Gift";

  Callback<void()> OnClose;  // the player has had enough, or has seen all
  Callback<void(const std::string& page)> OnChangePage;
  Callback<void(const NoticeAction&)> OnAction;
  Callback<void()> OnReceiveAll;  // in place of the last step before the presents

  AppriseInformationView& InformationView() const { return *_informationView; }
  AppriseLoginBonusView& LoginBonusView() const { return *_loginBonusView; }
  AppriseGiftView& GiftView() const { return *_giftView; }
  GiftGetItemWindow& GetItemWindow() const { return *_giftGetItemWindow; }
  GiftGetItemWindow& GetBulkItemWindow() const { return *_giftGetBulkItemWindow; }
  Halvo::TotalLoginBonusView& TotalLoginBonusView() const { return *_totalLoginBonusView; }

  void Initialize(const std::string& sceneName) override;
  void UpdateNotification(const InformationNewsData& news, bool isFirstAccess);
  void SetupPickupView(const AnnounceLpListData& data);
  void SetupLoginBonusView(const LoginBonusGetData& data, bool isFirstAccess);
  void UpdateTabNotification(std::string_view page, int count);
  void ChangePage(const std::string& page);
  void ShowMilestone() { _totalLoginBonusView->ShowNext(UITextureLoader()); }
  /// A window of what has been received stands in its middle.
  void PlaceOverPanel(BaseUIComponent& window) const;
  void ShowReceived(const DropData& drop) { _giftGetItemWindow->SetData(drop, UITextureLoader()); }
  void OpenLink(const std::string& url);

  // ---- led through all
  bool IsGuiding() const { return _isGuiding; }
  void StartGuide(bool isWithPresents);
  /// To the end at once.
  void SkipGuide();

  // ---- coming and going
  void ShowUIMotion(bool doMotion);
  void HidePanel();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _veil, _informationView, _loginBonusView, _giftView, _forceStepButton, _firstAccessMask,
           _giftGetItemWindow, _giftGetBulkItemWindow, _totalLoginBonusView);
  }

 private:
  struct Page {
    std::string Key;
    WeakRef<BaseUIComponent> View;
    WeakRef<YRTab> Tab;
  };
  struct Step {
    std::string Page, Bonus;
  };

  void InsertPage(size_t place, std::string key, BaseUIComponent& view, std::string title);
  void PlaceTabs();
  Page* Find(std::string_view key);
  void SetGuide(bool isOn);
  void NextStep();
  Vec2 GetWindowMiddlePos() const;

  WeakRef<YRWindow> _window;
  WeakRef<Node> _veil;  // behind it
  WeakRef<AppriseInformationView> _informationView;
  WeakRef<AppriseLoginBonusView> _loginBonusView;
  WeakRef<AppriseGiftView> _giftView;
  WeakRef<YRThickButton> _forceStepButton;
  WeakRef<YRImage> _firstAccessMask;
  WeakRef<GiftGetItemWindow> _giftGetItemWindow, _giftGetBulkItemWindow;
  WeakRef<Halvo::TotalLoginBonusView> _totalLoginBonusView;
  std::vector<Page> _pages;  // in the order of their tabs
  std::string _pageKey;      // of the one that is shown
  std::vector<Step> _steps;  // still to be shown
  std::vector<std::string> _seen;
  bool _isGuiding = false, _isWithPresents = false, _hasGift = false;
  ScopedSubscription _pause;  // no next step until then
};

}  // namespace Halvo
