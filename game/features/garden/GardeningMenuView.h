#pragma once
#include "game/features/garden/FishingInformationButton.h"
#include "game/ui/drops/DropCountView.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/YRRichButton.h"

namespace Halvo {

/// Round button at the lower right of the player's own garden, with the row of tools that slides out of it.
class GardeningMenuView final : public BaseUIComponent {
 public:
  Callback<void()> OnOpen, OnClose;

  // Creates a round button whose picture is a skeleton animation. `key`: name of the skeleton.
  static YRRichButton& CreateSkelButton(std::string_view key);

  void Initialize();
  YRRichButton& GardeningMenuButton() const { return *_gardeningMenuButton; }
  YRRichButton& GardenDesignButton() const { return *_moveButtons[0]; }
  YRRichButton& EditButton() const { return *_moveButtons[1]; }
  YRRichButton& FarmAnimalButton() const { return *_moveButtons[2]; }
  YRRichButton& HarvestButton() const { return *_moveButtons[3]; }
  YRRichButton& WaterButton() const { return *_moveButtons[4]; }
  YRRichButton& PlantButton() const { return *_moveButtons[5]; }
  Halvo::FishingInformationButton& FishingInformationButton() const { return *_fishingInformationButton; }
  Halvo::BasketView& BasketView() const { return *_basketView; }
  DropCountView& ItemDropCountView() const { return *_itemDropCountView; }

  bool IsMenuOpen() const { return _isMenuOpen; }
  /// Opens or closes the row. Returns whether it is open now.
  bool OnToggleButton();
  void OpenMenu(bool doAnimation);
  void CloseMenu(bool doAnimation);
  void ShowUIMotion(bool isAreaEnter);
  void HideUIMotion();

  /// `key`: "gardenmenu_menu", "gardenmenu_oniwa", "gardenmenu_edit" or "gardenmenu_animal".
  void ShowNotification(std::string_view key);
  void HideNotification(std::string_view key);

  // ---- Received furniture that flies into a basket
  bool IsShowBasketIcon() const { return _basketView && _basketView->IsActive(); }
  void ShowBasketIcon();
  void UpdateItemFromDrop(int val, bool isLast);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _fishingInformationButton, _notificationBalloonTemplate);
  }

 private:
  void SetNotification(std::string_view key, YRRichButton& button);
  NotificationBalloon* Badge(std::string_view key) const;
  void MakeCounters();
  void Enable() { _gardeningMenuButton->Enable(); }
  void OnComplateCloseMenu();
  void StopMotions();

  WeakRef<BaseUIComponent> _container;
  WeakRef<Halvo::FishingInformationButton> _fishingInformationButton;
  WeakRef<NotificationBalloon> _notificationBalloonTemplate;
  WeakRef<YRRichButton> _gardeningMenuButton;
  std::vector<WeakRef<YRRichButton>> _moveButtons;  // buttons from right to left
  std::map<std::string, WeakRef<NotificationBalloon>, std::less<>> _notificationDic;
  WeakRef<Halvo::BasketView> _basketView;
  WeakRef<DropCountView> _itemDropCountView;
  bool _isMenuOpen = false;
};

}  // namespace Halvo
