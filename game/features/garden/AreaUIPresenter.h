#pragma once
#include "game/features/garden/AreaUIModel.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/features/garden/AreaUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Shows and hides the tools over a garden, according to the mode of the Area scene. Passes calls of other scenes that
/// open or close something on to the Area scene.
/// Planting, garden editing and notifications are handled by the sub-presenters on the same node.
class AreaUIPresenter final : public BasePresenter {
 public:
  using Item = std::shared_ptr<UserItemData>;

  std::string SceneName() const override { return ProjectScene::AreaUI().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) { FIELDS(field, _view); }

  // ---- For sub-presenters
  AreaUIModel& Model() { return _model; }
  AreaUIView& View() const { return *_view; }

  /// Applies `mode` to the HUD and to all tools. `useItemData` is the item to use on plants, null unless in
  /// SelectMode::Item.
  void SetMode(SelectMode mode, Item useItemData = {});
  void ShowMultipleTimeView(bool isAreaEnter, bool animation);
  /// Closes the menu after `delay` seconds, unless the player opens or closes it earlier.
  void CloseGardeningMenu(float delay);
  /// Hides the balloons that explain locked buttons. `isSelf`: also those of the HUD and of the information icons.
  void HideAllLockBalloon(bool isSelf);

 private:
  void BindMenus();
  void WillEnterArea();
  void DidEnterArea();
  void ShowTools(SelectMode mode);
  /// Applies `mode`, and hides the HUD, the information icons and the menus.
  void SetExclusiveMode(SelectMode mode, bool isHideTRMenuUI);
  /// Shows the HUD and the menus. `isEnter`: the player has just entered the area.
  void SetNormalMode(bool isEnter);
  void OnMenuToggle();
  void ClosePanels();
  void GoBackHome();
  /// Handles the back key: leaves the current mode or closes the menu. Returns false if there was nothing to close.
  bool GoBack();
  void OnTappedDestination(Vec2 pos, float cameraZoomRate);
  std::vector<AreaUISubPresenter*> SubPresenters() const { return Host().FindAllInSubtree<AreaUISubPresenter>(); }

  WeakRef<AreaUIView> _view;
  AreaUIModel _model;
  ScopedSubscription _closeMenuTimer;
};

}  // namespace Halvo
