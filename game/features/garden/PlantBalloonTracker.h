#pragma once
#include "game/features/garden/AreaUISubPresenter.h"

namespace Halvo {

/// Keeps the balloons over the selected plant and over the player in place while the camera moves, and shows how many
/// plants are selected. The Area scene sends the positions.
class PlantBalloonTracker final : public AreaUISubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  /// Shows the plant to be planted over the player, in SelectMode::Plant. Unless `force`, only while no soil is
  /// selected.
  void ShowWillPlantBalloon(bool force);

 private:
  void SetAreaSelectedCount(int count, std::optional<int> maxCount);
  void UpdateSelectedPlantInfoBalloonPosition(Vec3 cell, Vec2 pos, float cameraZoomRate);
  void PlaceBalloon();
  Vec2 SelfAvatarPosition() const;
  void OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff);

  Vec2 _prevPosition;  // last position of the camera
  float _prevOrthographicSize = 0;
  Vec2 _tip;             // where the balloon's tip would be if the screen had no edges, on the canvas
  float _tipHeight = 0;  // height of the tip above the plant
};

}  // namespace Halvo
