#include "game/features/garden/PlantBalloonTracker.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void PlantBalloonTracker::Publish(MethodTable& methods) {
  auto& balloon = View().SelectedPlantInfoBalloon();
  auto& count = View().GardeningUI().SelectedItemCount();
  methods.Add("SetPutPlantStatus", [&](std::shared_ptr<GardeningItemData> plant) {
    count.Show();
    if (plant) balloon.SetPlantData(std::move(plant));
  });
  using Plant = std::shared_ptr<PlantStatusData>;
  methods.Add("SetCurrentSelectedPlantStatus", [&, this](Plant plant, Vec2, float) {
    count.Show();
    if (plant) balloon.SetPlantData(std::move(plant), Main().IsSelfArea());
  });
  methods.Add("SetCurrentSelectedPlantErrorStatus",
              [&, this](Plant plant, Vec2, float, std::string errorTxt, std::optional<double> nextWaterTime) {
                count.Show();
                if (plant) balloon.SetPlantData(std::move(plant), Main().IsSelfArea());
                balloon.SetError(errorTxt, nextWaterTime);
              });
  methods.Add("IsEqualPlantStatusPosition", [&](Vec3 pos) { return balloon.ShowPositionCoord == pos; });
  methods.Add("IsShowPlantStatus", [&] { return !balloon.IsHide; });
  methods.Add("OnHideSelectedPlantInfoBalloon", [&] { balloon.Hide(); });
  methods.Add("OnSelectedPlantErrorInfoBalloon", [&](std::string errorTxt) { balloon.SetError(errorTxt, {}); });
  methods.Add("SetAreaSelectedCount", *this, &PlantBalloonTracker::SetAreaSelectedCount);
  methods.Add("UpdateSelectedPlantInfoBalloonPosition", *this,
              &PlantBalloonTracker::UpdateSelectedPlantInfoBalloonPosition);
  methods.Add("OnMoveCamera", *this, &PlantBalloonTracker::OnMoveCamera);
  methods.Add("ShowWillPlantBalloon", [this] { ShowWillPlantBalloon(false); });
  methods.Add("HideWillPlantBalloon", [this] { View().WillPlantBalloon().Hide(); });
}

void PlantBalloonTracker::SetAreaSelectedCount(int count, std::optional<int> maxCount) {
  auto& bar = View().GardeningUI();
  bar.ShowPrice(ModeUtility::CurrentAreaMode == SelectMode::Plant ? count * Model().PlantPrice : 0);
  if (count < 1) {
    View().SelectedPlantInfoBalloon().Hide();
    ShowWillPlantBalloon(true);
    bar.SelectedItemCount().Hide();
    bar.ShowDiscription();
    return;
  }
  View().SelectedPlantInfoBalloon().Show();
  View().WillPlantBalloon().Hide();
  bar.SelectedItemCount().SetCount(count, maxCount);
  bar.SelectedItemCount().Show();
  bar.HideDiscription();
}

void PlantBalloonTracker::UpdateSelectedPlantInfoBalloonPosition(Vec3 cell, Vec2 pos, float cameraZoomRate) {
  auto& balloon = View().SelectedPlantInfoBalloon();
  const Vec2 place = ViewConfiguration::ToCanvas(pos);
  balloon.IsHide = false;
  balloon.ShowPositionCoord = cell;
  balloon.LeanAwayFrom(SelfAvatarPosition().x - place.x);  // the player stands beside the plant while working
  _tipHeight = cameraZoomRate * 70;
  _tip = {place.x, _tipHeight - place.y};
  PlaceBalloon();
}

/// Near the upper edge the card moves down, so that it is fully visible as long as its plant is.
void PlantBalloonTracker::PlaceBalloon() {
  auto& balloon = View().SelectedPlantInfoBalloon();
  const float plant = _tip.y - _tipHeight;
  balloon.SetPosition(_tip.x, std::min(_tip.y, std::max(plant, 0.f) - balloon.HeightAboveTip()));
}

Vec2 PlantBalloonTracker::SelfAvatarPosition() const {
  return ViewConfiguration::ToCanvas(Reciprocate(ProjectScene::Area(), "SelfAvatarUIPosition").Or(Vec2()));
}

void PlantBalloonTracker::ShowWillPlantBalloon(bool force) {
  if (ModeUtility::CurrentAreaMode != SelectMode::Plant) return;
  if (!force && View().GardeningUI().SelectedItemCount().Count() > 0) return;
  auto& balloon = View().WillPlantBalloon();
  balloon.IsHide = false;
  const Vec2 place = SelfAvatarPosition();
  const float zoom = Reciprocate(ProjectScene::Area(), "GetCurrentCameraZoomRatio").Or(1.0f);
  balloon.SetPosition(place.x, zoom * 150 - place.y);
}

void PlantBalloonTracker::OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff) {
  const bool isPlaced = View().SelectedPlantInfoBalloon().ShowPositionCoord.has_value();
  if (isPlaced && _prevOrthographicSize > 0) {
    const float height = ViewConfiguration::CanvasHeight(), grown = _prevOrthographicSize / orthographicSize;
    if (grown == 1) {
      const float units = height / (2 * orthographicSize);  // canvas units for each world unit
      _tip += (_prevPosition - position.Flat()) * units;
    } else {
      // The balloon's y is measured from the upper edge of the canvas, `touched` from the lower one.
      const Vec2 touched = ViewConfiguration::ToCanvas(centerPosition), centre{touched.x, touched.y - height};
      _tip = limitDiff + (_tip - centre) * grown + centre;
      _tipHeight *= grown;
    }
    PlaceBalloon();
  }
  if (!View().WillPlantBalloon().IsHide) ShowWillPlantBalloon(false);
  _prevPosition = position.Flat();
  _prevOrthographicSize = orthographicSize;
}

REGISTER_COMPONENT(PlantBalloonTracker);

}  // namespace Halvo
