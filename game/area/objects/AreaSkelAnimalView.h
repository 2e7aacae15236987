#pragma once
#include "engine/motion/Skeleton.h"
#include "game/core/Halvo.h"

namespace Halvo {

class ContentLoader;

/// An animal of the scenery. It does one little thing after the other, always in the same order.
class AreaSkelAnimalView final : public Component {
 public:
  /// Null if it can't be had.
  static Task<WeakRef<AreaSkelAnimalView>> Create(WeakRef<ContentLoader> loader, Node& parent, std::string key,
                                                  int scale, Vec2 place, bool flipX);
  void SetLayerName(const LayerName& sortingLayerName) { _skeleton->SortingLayer = sortingLayerName; }
  void SetSortingOrder(int order) { _skeleton->Order = order; }
  void SetSkin(std::string_view name) { _skeleton->SetSkin(name); }
  /// From now on it plays all animations whose names have this in them.
  void SetRandomAnimation(std::string_view key);
  void PauseAnimation() { _skeleton->Speed = 0; }
  void ResumeAnimation() { _skeleton->Speed = 1; }

 private:
  Task<> PlayWaitingAnimation(std::vector<std::string> names);
  Skeleton* _skeleton = nullptr;  // beside it
  ScopedSubscription _idle;
};

}  // namespace Halvo
