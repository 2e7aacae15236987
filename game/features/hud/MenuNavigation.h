#pragma once
#include "game/core/names/AreaAvatarStatus.h"
#include "game/features/hud/HudVisitors.h"
#include "game/features/hud/MenuBadges.h"

namespace Halvo {

/// Opens the screens behind the menu's buttons, also for other scenes.
class MenuNavigation final : public HudSubPresenter {
 public:
  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  void OnMenuToggle();
  /// `delay` in seconds.
  void CloseMenu(float delay);

  void OnClickFAQButton();
  void OnClickSettingButton();
  void OnClickShopButton();
  void OnClickGachaButton(const std::string& gachaCode, const std::string& selectTargetGachaCode);
  /// Opens the bag at the items that restore stamina.
  void ShowPocket() { OpenPocket("heal"); }
  void ShowProfile(const std::string& code);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainMenu, _badges, _visitors);
  }

 private:
  void OnClickDressupButton();
  void OnClickSkinsetButton();
  void OnClickPocketButton();
  void OnClickFriendButton();
  void OnClickAreaListButton();

  void OpenPocket(const char* category);
  void SetAvatarStatus(AreaAvatarStatus status) { Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", status); }
  void HideLockInfoBalloon(bool isSelf);
  void ClosePanels();

  WeakRef<MenuView> _mainMenu;
  WeakRef<MenuBadges> _badges;
  WeakRef<HudVisitors> _visitors;
  ScopedSubscription _closeMenuTimer;
};

}  // namespace Halvo
