#pragma once
#include "engine/motion/SkeletonData.h"

namespace Engine {

/// Positions of all bones and pictures of a skeleton at one time. Animations are applied to the setup pose, one after
/// another.
class Pose {
 public:
  struct Bone {
    Vec2 At, Scale;
    float Turn;
    Affine World;  // from the bone's plane to the skeleton's
  };
  struct Slot {
    int Image;
    Colour Tint;
    bool operator==(const Slot&) const = default;
  };
  std::vector<Bone> Bones;
  std::vector<Slot> Slots;
  const std::vector<int>* Order = nullptr;  // drawing order of the slots; null: that of the data

  Pose() = default;
  /// Creates the setup pose.
  explicit Pose(const SkeletonData& data);
  /// Blends an animation into the pose. During a crossfade, `next` is the following animation: values that it doesn't
  /// change get only `rest` of the weight.
  void Apply(const SkeletonData& data, const SkeletonData::Animation& animation, float time, float weight,
             const SkeletonData::Animation* next = nullptr, float rest = 1);
  /// Computes `World` of all bones. `root` is the transform from the bones' common plane to the skeleton's.
  void UpdateWorldTransforms(const SkeletonData& data, const Affine& root = {});
};

}  // namespace Engine
