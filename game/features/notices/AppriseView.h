#pragma once
#include "game/features/notices/AppriseGiftView.h"
#include "game/features/notices/AppriseInformationView.h"
#include "game/features/notices/AppriseLoginBonusView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Window of the notices, with tabs for announcements, login bonuses, up to three pickups, and presents.
///
/// At the first login of a day a guided tour shows all new pages one after the other.
class AppriseView final : public BaseView {
 public:
  static constexpr std::string_view INFORMATION = "Information", LOGIN_BONUS = "LoginBonus", PICKUP = "Pickup_",
                                    GIFT = "Gift";

  Callback<void()> OnClose;  // called when the player closes the window or the tour has ended
  Callback<void(const std::string& page)> OnChangePage;
  Callback<void(const NoticeAction&)> OnAction;
  Callback<void()> OnReceiveAll;  // called when the tour leaves the page of presents, to receive all of them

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
  /// Centres a window over the panel.
  void PlaceOverPanel(BaseUIComponent& window) const;
  void ShowReceived(const DropData& drop) { _giftGetItemWindow->SetData(drop, UITextureLoader()); }
  void OpenLink(const std::string& url);

  // ---- Guided tour
  bool IsGuiding() const { return _isGuiding; }
  void StartGuide(bool isWithPresents);
  /// Ends the tour at once.
  void SkipGuide();

  // ---- Showing and hiding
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
  WeakRef<Node> _veil;  // shade over everything behind the window
  WeakRef<AppriseInformationView> _informationView;
  WeakRef<AppriseLoginBonusView> _loginBonusView;
  WeakRef<AppriseGiftView> _giftView;
  WeakRef<YRThickButton> _forceStepButton;
  WeakRef<YRImage> _firstAccessMask;
  WeakRef<GiftGetItemWindow> _giftGetItemWindow, _giftGetBulkItemWindow;
  WeakRef<Halvo::TotalLoginBonusView> _totalLoginBonusView;
  std::vector<Page> _pages;  // pages in the order of their tabs
  std::string _pageKey;      // key of the open page
  std::vector<Step> _steps;  // remaining steps of the tour
  std::vector<std::string> _seen;
  bool _isGuiding = false, _isWithPresents = false, _hasGift = false;
  ScopedSubscription _pause;  // while it is active, the next step can't begin
};

}  // namespace Halvo
