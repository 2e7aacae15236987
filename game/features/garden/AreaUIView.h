#pragma once
#include "game/features/garden/GardeningMenuView.h"
#include "game/features/garden/GardeningUIView.h"
#include "game/features/garden/MultipleTimeView.h"
#include "game/features/garden/OtherAreaMenuView.h"
#include "game/features/garden/PlantBalloons.h"
#include "game/features/garden/PlantListView.h"
#include "game/features/garden/UsableItemsView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/windows/MultipleTimeWindow.h"

namespace Halvo {

/// Expanding ring where the player has tapped the ground.
class DestinationEffectView final : public BaseUIComponent {
 public:
  void Show() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _fill, _frame);
  }

 private:
  WeakRef<YRElasticImage> _fill, _frame;
};

/// All tools of a garden except those for editing it, which EditTools shows.
class AreaUIView final : public BaseView {
 public:
  GardeningMenuView& GardeningMenu() const { return *_gardeningMenu; }
  OtherAreaMenuView& OtherAreaMenu() const { return *_otherAreaMenu; }
  GardeningUIView& GardeningUI() const { return *_gardeningUI; }
  PlantListView& PlantList() const { return *_plantList; }
  UsableItemsView& UsableItems() const { return *_usableItemsView; }
  Halvo::WillPlantBalloon& WillPlantBalloon() const { return *_willPlantBalloon; }
  Halvo::SelectedPlantInfoBalloon& SelectedPlantInfoBalloon() const { return *_selectedPlantInfoBalloon; }
  DestinationEffectView& DestinationEffect() const { return *_destinationEffect; }
  Halvo::MultipleTimeView& MultipleTimeView() const { return *_multipleTimeView; }
  Halvo::MultipleTimeWindow& MultipleTimeWindow() const { return *_multipleTimeWindow; }
  using BaseView::UITextureLoader;

  void Initialize(const std::string& sceneName) override;
  void Show() { ShowCanvas(); }
  void HideAll() { HideCanvas(); }
  void SetMode(SelectMode mode, std::shared_ptr<UserItemData> useItemData);

  /// Slides the countdown of a bonus time in, below the alert at the top of the screen if that is shown.
  void ShowMultipleTimeView(bool isAreaEnter, bool isShowingHeaderAlert, bool animation);
  void HideMultipleTimeView(bool animation);
  // Slides the black bars above and below a film in and out.
  void ShowScreenUIMotion();
  void HideScreenUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _gardeningMenu, _otherAreaMenu, _gardeningUI, _plantList, _usableItemsView, _willPlantBalloon,
           _selectedPlantInfoBalloon, _destinationEffect, _multipleTimeView, _multipleTimeWindow, _topScreenMargin,
           _bottomScreenMargin);
  }

 private:
  void PlaceScreenMargins(float offset);
  void MoveScreenMargins(float to);

  WeakRef<GardeningMenuView> _gardeningMenu;
  WeakRef<OtherAreaMenuView> _otherAreaMenu;
  WeakRef<GardeningUIView> _gardeningUI;
  WeakRef<PlantListView> _plantList;
  WeakRef<UsableItemsView> _usableItemsView;
  WeakRef<Halvo::WillPlantBalloon> _willPlantBalloon;
  WeakRef<Halvo::SelectedPlantInfoBalloon> _selectedPlantInfoBalloon;
  WeakRef<DestinationEffectView> _destinationEffect;
  WeakRef<Halvo::MultipleTimeView> _multipleTimeView;
  WeakRef<Halvo::MultipleTimeWindow> _multipleTimeWindow;
  WeakRef<YRImage> _topScreenMargin, _bottomScreenMargin;
  float _screenMarginPosY =
      0;  // distance of the bars from their places at the screen's edges; 20 while they are hidden
  bool _showCinemaScreen = false;
  Tween _cinema;
};

}  // namespace Halvo
