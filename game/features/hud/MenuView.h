#pragma once
#include "game/ui/drops/DropCountView.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// Buttons of the main menu, in their order. `Menu` unfolds the others.
enum class MenuItem { Menu, Map, Friends, Appearance, Skinset, Shop, Gacha, Pocket, Count };

/// Main menu: a button that unfolds a row of others, with badges for news. Buttons with a limited offer stay visible
/// while it is folded.
class MenuView final : public BaseUIComponent {
 public:
  Callback<void()> OnOpen, OnClose;

  void Initialize();
  YRRichButton& Button(MenuItem item) const { return *At(item).Button; }
  bool IsMenuOpen() const { return _isMenuOpen; }

  // ---- Folding
  /// Opens or closes the menu. Returns false if it is closed now.
  bool OnToggleButton();
  void OpenMenu();
  void CloseMenu() { Fold(false, false); }
  /// Call after an offer has started or ended. Rearranges the folded menu.
  void SetModeTargetButton(bool isOffer);

  // ---- Showing and hiding
  void ShowMenuMotion(float delay, float duration, const Curve& ease);
  void HideMenuMotion();

  // ---- Tutorial. Until its end the menu is locked, and a click explains why.
  void LockMenu();
  void UnlockMenu();
  void HideMenuLockInfoBalloon();

  // ---- Badges
  /// `badgeType`: "new", "newRelease" or "arrival".
  void ShowNotification(MenuItem item, std::string_view badgeType);
  void HideNotification(MenuItem item);

  // ---- Limited offers
  /// Shows an offer at a button. An empty label ends the offer.
  void SetOffer(MenuItem item, std::string label);
  const std::string& Offer(MenuItem item) const { return At(item).OfferLabel; }
  void ShowRestTime(MenuItem item, std::string text);
  /// Shows the offers' balloons while the menu is open.
  void ShowTargetNotification();
  void HideTargetNotification();

  // ---- Items that fly to the bag
  void ShowBasketIcon();
  void UpdateItemFromDrop(int value, bool isLast) {
    Count(*_itemDropCountView, *_rareItemDropCountView, value, isLast);
  }
  void UpdateRareItemFromDrop(int value, bool isLast) {
    Count(*_rareItemDropCountView, *_itemDropCountView, value, isLast);
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _basketView);
  }

 private:
  struct MoveButton {
    WeakRef<YRRichButton> Button;
    WeakRef<NotificationBalloon> Badge;
    WeakRef<MenuIconTargetBalloon> OfferBalloon;
    std::string OfferLabel;
  };

  const MoveButton& At(MenuItem item) const { return _buttons.at(size_t(item)); }
  MoveButton& At(MenuItem item) { return _buttons.at(size_t(item)); }
  std::span<MoveButton> Row() { return std::span(_buttons).subspan(1); }
  void CreateSkelButton(MenuItem item);
  void SetLeavingRow(bool isLeaving);
  void SortSkeletons();
  DropCountView& CreateCounter(Vec2 place, bool isRare);

  void Fold(bool isUserAction, bool isHideUIMotion);
  void ShowButton(MoveButton& button, int place, Easing ease, float delay = 0);
  void HideButton(MoveButton& button);
  void Count(DropCountView& counter, DropCountView& other, int value, bool isLast);

  WeakRef<BaseUIComponent> _container;  // holds the row of buttons
  WeakRef<BasketView> _basketView;
  std::vector<MoveButton> _buttons;  // buttons in the order of MenuItem
  WeakRef<DropCountView> _itemDropCountView, _rareItemDropCountView;
  WeakRef<YRBalloon> _menuLockInfoBalloon;
  bool _isShowMenu = false, _isMenuOpen = false, _isLock = false;
};

}  // namespace Halvo
