#pragma once
#include "game/features/garden/AreaUIModel.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/features/garden/AreaUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// The tools that lie over a garden: which of them are seen, and in which mode they, the frame and the garden are. What
/// the player does with them is looked after by the topics on the same node.
class AreaUIPresenter final : public BasePresenter {
 public:
  using Item = std::shared_ptr<UserItemData>;

  std::string SceneName() const override { return ProjectScene::AreaUI().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) { FIELDS(field, _view); }

  // ---- for its topics
  AreaUIModel& Model() { return _model; }
  AreaUIView& View() const { return *_view; }

  /// Tells all who show something of it. The item is the one in use.
  void SetMode(SelectMode mode, Item useItemData = {});
  /// The mode in which the frame and the menus make room for something else.
  void SetExclusiveMode(SelectMode mode, Item useItemData = {}, bool isHideTRMenuUI = false);
  /// All that there is without a mode: the frame and the menus.
  void SetNormalMode(bool isEnter);
  void ShowMultipleTimeView(bool isAreaEnter, bool animation);
  /// After so many seconds, unless the player opens or closes it before.
  void CloseGardeningMenu(float delay);
  /// Those of the frame, too, if it doesn't come from there.
  void HideAllLockBalloon(bool isSelf);

 private:
  void BindMenus();
  void WillEnterArea();
  void DidEnterArea();
  void SetHideUIMode(bool isHideTRMenuUI);
  void SetFriendListMode();
  void OnEndFriendListMode(bool doResetSelfMode);
  void CancelHelpFromOtherUserAreaSave();
  void EndCinemaMode(bool doMotion);
  void OnMenuToggle();
  void ClosePanels();
  void GoBackHome();
  /// The back key, where no button leads back. False if there is nothing to put away.
  bool GoBack();
  void OnTappedDestination(Vec2 pos, float cameraZoomRate);
  std::vector<AreaUISubPresenter*> Topics() const { return Host().FindAllInSubtree<AreaUISubPresenter>(); }

  WeakRef<AreaUIView> _view;
  AreaUIModel _model;
  ScopedSubscription _closeMenuTimer;
};

}  // namespace Halvo
