#pragma once
#include "game/ui/drops/DropCountView.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// The buttons of the main menu, in their order. The first unfolds the others.
enum class MenuItem { Menu, Map, Friends, Appearance, Skinset, Shop, Gacha, Pocket, Count };

/// The main menu: a button that unfolds a row of others, with badges for what is new behind them. Those with an offer
/// that ends stay out beside it.
class MenuView final : public BaseUIComponent {
 public:
  Callback<void()> OnOpen, OnClose;

  void Initialize();
  YRRichButton& Button(MenuItem item) const { return *At(item).Button; }
  bool IsMenuOpen() const { return _isMenuOpen; }

  // ---- folding
  /// False if that has folded it.
  bool OnToggleButton();
  void OpenMenu();
  void CloseMenu() { Fold(false, false); }
  /// An offer has come, or gone: that folds the menu.
  void SetModeTargetButton(bool isOffer);

  // ---- coming and going
  void ShowMenuMotion(float delay, float duration, const Curve& ease);
  void HideMenuMotion();

  // ---- until the end of the first steps it only explains why it is locked
  void LockMenu();
  void UnlockMenu();
  void HideMenuLockInfoBalloon();

  // ---- what is new
  /// The type is "new", "newRelease" or "arrival".
  void ShowNotification(MenuItem item, std::string_view badgeType);
  void HideNotification(MenuItem item);

  // ---- what ends
  /// The label tells whom it is for. None ends it.
  void SetOffer(MenuItem item, std::string label);
  const std::string& Offer(MenuItem item) const { return At(item).OfferLabel; }
  void ShowRestTime(MenuItem item, std::string text);
  /// They pop up as the menu unfolds, and rest when it folds.
  void ShowTargetNotification();
  void HideTargetNotification();

  // ---- what lands in the bag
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
  void PutOut(MoveButton& button, int place, Easing ease, float delay = 0);
  void PutAway(MoveButton& button);
  void Count(DropCountView& counter, DropCountView& other, int value, bool isLast);

  WeakRef<BaseUIComponent> _container;  // of the row
  WeakRef<BasketView> _basketView;
  std::vector<MoveButton> _buttons;  // one for each item
  WeakRef<DropCountView> _itemDropCountView, _rareItemDropCountView;
  WeakRef<YRBalloon> _menuLockInfoBalloon;
  bool _isShowMenu = false, _isMenuOpen = false, _isLock = false;
};

}  // namespace Halvo
