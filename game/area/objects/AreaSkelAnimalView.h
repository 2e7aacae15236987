#pragma once
#include "engine/motion/Skeleton.h"
#include "game/core/Halvo.h"

namespace Halvo {

class ContentLoader;

/// Animal in the scenery, drawn as a skeleton. It plays its idle animations in a fixed random order.
class AreaSkelAnimalView final : public Component {
 public:
  /// Returns null if the skeleton is missing or `loader` or `parent` were destroyed.
  static Task<WeakRef<AreaSkelAnimalView>> Create(WeakRef<ContentLoader> loader, Node& parent, std::string key,
                                                  int scale, Vec2 place, bool flipX);
  void SetLayerName(const LayerName& sortingLayerName) { _skeleton->SortingLayer = sortingLayerName; }
  void SetSortingOrder(int order) { _skeleton->Order = order; }
  void SetSkin(std::string_view name) { _skeleton->SetSkin(name); }
  /// Starts to play all animations whose names contain `key`, one after the other.
  void SetRandomAnimation(std::string_view key);
  void PauseAnimation() { _skeleton->Speed = 0; }
  void ResumeAnimation() { _skeleton->Speed = 1; }

 private:
  Task<> PlayWaitingAnimation(std::vector<std::string> names);
  Skeleton* _skeleton = nullptr;  // component on the same node
  ScopedSubscription _idle;
};

}  // namespace Halvo
