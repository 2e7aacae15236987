#pragma once
#include "game/features/hud/MenuView.h"
#include "game/features/hud/TRMenuView.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// The HUD's menus, which are shown and hidden together.
class GlobalUIView final : public BaseView {
 public:
  WeakRef<MenuView> MainMenu;
  WeakRef<TRMenuView> TrMenu;

  using BaseView::UITextureLoader;
  void Initialize(const std::string& sceneName) override;

  /// `isAreaEnter`: the menus start later, because the area is still appearing.
  void ShowUIMotion(bool isAreaEnter);
  void HideUIMotion(bool isHideTRMenuUI);
  void ShowTRMenuMotion();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, MainMenu, TrMenu);
  }
};

}  // namespace Halvo
