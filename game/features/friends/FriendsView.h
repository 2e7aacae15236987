#pragma once
#include "game/features/friends/FriendsPopupWindow.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/SearchDrawer.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Keys of the tabs.
struct FriendsConst {
  static constexpr std::string_view Friends = "friends", Help = "help", Recommend = "recommend", Favorite = "favorite",
                                    Receive = "receive", Request = "request", Search = "search";
};

/// Drawer at the lower edge with a row of cards, a tab for each list and a search field.
class FriendsView final : public BaseView {
 public:
  Callback<void(const std::string& category)> OnSelectCategoryTab;
  Callback<void(const std::string& word)> RequestSearchUser;
  Callback<void(const Friend&)> OnClickUserThumbnail, OnClickAction;
  Callback<void()> OnNearEnd;
  Callback<bool(const std::string& code)> IsSelf;

  YRThickButton& HintButton() const { return *_hintButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  FriendsPopupWindow& PopupWindow() const { return *_popupWindow; }
  void Initialize(const std::string& sceneName) override;
  void ShowUIMotion(Callback<void()> shown);
  void HideUIMotion();

  /// Selects a tab and clears the list.
  void SetCategory(const std::string& category);
  void Clear() { _people.Clear(); }
  /// Adds a page to the list.
  void Add(const FriendListData& page);
  void UpdateHelpIcon(const std::string& userCode, int helpLeft);
  void SetNotification(const FriendNotificationData& counts);
  void HideNotification(std::string_view category);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _container, _tabsView, _searchButton, _searchBackground, _hintButton, _closeButton, _peopleScroll,
           _popupWindow, _userThumbnail);
  }

 private:
  void Fill(FriendView& card, const Friend& person);
  float HiddenY() const;
  void Slide(float y, float seconds, Easing easing, Callback<void()> done);

  WeakRef<BaseUIComponent> _container;
  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<YRSelectThickButton> _searchButton;
  WeakRef<SearchDrawer> _searchBackground;
  WeakRef<YRThickButton> _hintButton, _closeButton;
  WeakRef<YRFixedItemHScrollView> _peopleScroll;
  WeakRef<FriendsPopupWindow> _popupWindow;
  WeakRef<SelfUserThumbnail> _userThumbnail;  // portrait in the popup window
  VirtualGrid<FriendView, FriendData> _people;
  std::string _category;
};

}  // namespace Halvo
