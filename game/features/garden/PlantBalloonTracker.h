#pragma once
#include "game/features/garden/AreaUISubPresenter.h"

namespace Halvo {

/// Keeps the balloons over the chosen plant and over the player while the camera moves, and tells how many are chosen.
/// The garden says where they are.
class PlantBalloonTracker final : public AreaUISubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  /// While plants are put. Without force only until the first one is chosen.
  void ShowWillPlantBalloon(bool force);

 private:
  void SetAreaSelectedCount(int count, std::optional<int> maxCount);
  void UpdateSelectedPlantInfoBalloonPosition(Vec3 cell, Vec2 pos, float cameraZoomRate);
  void PlaceBalloon();
  Vec2 SelfAvatarPlace() const;
  void OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff);

  Vec2 _prevPosition;  // of the camera
  float _prevOrthographicSize = 0;
  Vec2 _tip;        // where the balloon would stand if there were no edge
  float _rise = 0;  // from its plant to there
};

}  // namespace Halvo
