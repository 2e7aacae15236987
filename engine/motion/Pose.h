#pragma once
#include "engine/motion/SkeletonData.h"

namespace Engine {

/// How a skeleton stands at one moment. Animations are laid over the rest pose, one after the other.
class Pose {
 public:
  struct Bone {
    Vec2 At, Scale;
    float Turn;
    Affine World;  // in the skeleton's plane
  };
  struct Slot {
    int Image;
    Colour Tint;
    bool operator==(const Slot&) const = default;
  };
  std::vector<Bone> Bones;
  std::vector<Slot> Slots;
  const std::vector<int>* Order = nullptr;  // null: as they stand

  Pose() = default;
  /// At rest.
  explicit Pose(const SkeletonData& data);
  /// What the next animation leaves alone keeps `rest` of its weight, where there is one.
  void Apply(const SkeletonData& data, const SkeletonData::Animation& animation, float time, float weight,
             const SkeletonData::Animation* next = nullptr, float rest = 1);
  /// Works out where the bones lie. `root` leads from their common plane to the skeleton's.
  void UpdateWorldTransforms(const SkeletonData& data, const Affine& root = {});
};

}  // namespace Engine
