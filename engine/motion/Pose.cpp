#include "engine/motion/Pose.h"

namespace Engine {

using Timeline = SkeletonData::Timeline;

/// Value of a timeline at some time, interpolated between two keys.
class TimelineValue {
 public:
  TimelineValue(const Timeline& timeline, float time) : _from(timeline.Keys.data()) {
    const auto* const end = _from + timeline.Keys.size();
    for (_to = _from; _to != end && _to->Time <= time; ++_to) _from = _to;  // a linear search, since there are few keys
    if (_to == end || _to == _from || timeline.What == Timeline::Image) return;
    _part = (time - _from->Time) / (_to->Time - _from->Time);
    if (_from->ToNext != Ease::Linear) _part = At(_from->ToNext, _part);
  }
  float operator[](size_t value) const {
    const float from = _from->Values[value];
    return _part == 0 ? from : from + (_to->Values[value] - from) * _part;
  }

 private:
  const SkeletonData::Key *_from, *_to;
  float _part = 0;
};

Pose::Pose(const SkeletonData& data) {
  for (auto& bone : data.Bones) Bones.push_back({bone.At, bone.Scale, bone.Turn, {}});
  for (auto& slot : data.Slots) Slots.push_back({slot.Image, slot.Tint});
}

void Pose::Apply(const SkeletonData& data, const SkeletonData::Animation& animation, float time, float weight,
                 const SkeletonData::Animation* next, float rest) {
  for (const Timeline& timeline : animation.Timelines) {
    const bool fades =
        rest < 1 && !(next && std::ranges::any_of(next->Timelines, [&](auto& one) { return one.Same(timeline); }));
    const float part = fades ? weight * rest : weight;
    const TimelineValue values(timeline, time);
    const auto blend = [part](float& now, float to) { now = part == 1 ? to : now + (to - now) * part; };
    const auto target = size_t(timeline.Target);
    switch (timeline.What) {
      case Timeline::Turn: {
        float& turn = Bones[target].Turn;
        const float to = data.Bones[target].Turn + values[0];
        turn = part == 1 ? to : turn + std::remainder(to - turn, 360.f) * part;  // in the direction of the shorter way
        break;
      }
      case Timeline::At:
        blend(Bones[target].At.x, data.Bones[target].At.x + values[0]);
        blend(Bones[target].At.y, data.Bones[target].At.y + values[1]);
        break;
      case Timeline::Scale:
        blend(Bones[target].Scale.x, data.Bones[target].Scale.x * values[0]);
        blend(Bones[target].Scale.y, data.Bones[target].Scale.y * values[1]);
        break;
      case Timeline::Tint: {
        Colour& tint = Slots[target].Tint;
        blend(tint.r, values[0]), blend(tint.g, values[1]), blend(tint.b, values[2]), blend(tint.a, values[3]);
        break;
      }
      case Timeline::Image:
        // Pictures aren't blended. That of the setup pose stays until the first key.
        if (part >= 0.5f && time >= timeline.Keys.front().Time) Slots[target].Image = int(values[0]);
        break;
    }
  }
  if (weight * rest < 0.5f) return;
  for (auto& [from, order] : animation.Orders) {
    if (from <= time) Order = &order;
  }
}

void Pose::UpdateWorldTransforms(const SkeletonData& data, const Affine& root) {
  for (size_t i = 0; i < Bones.size(); ++i) {
    Bone& bone = Bones[i];
    const int parent = data.Bones[i].Parent;
    const Affine& outer = parent == SkeletonData::NONE ? root : Bones[size_t(parent)].World;
    bone.World = outer * Affine::From(bone.At, bone.Scale, bone.Turn);
  }
}

}  // namespace Engine
