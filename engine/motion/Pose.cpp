#include "engine/motion/Pose.h"

namespace Engine {

void Pose::Rest(const SkeletonData& data) {
  Bones.resize(data.Bones.size());
  Slots.resize(data.Slots.size());
  for (size_t i = 0; i < Bones.size(); ++i) {
    const auto& bone = data.Bones[i];
    Bones[i].At = bone.At;
    Bones[i].Scale = bone.Scale;
    Bones[i].Turn = bone.Turn;
  }
  for (size_t i = 0; i < Slots.size(); ++i) Slots[i] = {data.Slots[i].Image, data.Slots[i].Tint};
  Order = nullptr;
}

void Pose::Apply(const SkeletonData& data, const SkeletonData::Animation& animation, float time, float weight,
                 const SkeletonData::Animation* next, float rest) {
  using Timeline = SkeletonData::Timeline;
  for (const Timeline& line : animation.Timelines) {
    const bool fades =
        rest < 1 && !(next && std::ranges::any_of(next->Timelines, [&](auto& one) { return one.Same(line); }));
    const float part = fades ? weight * rest : weight;
    const SkeletonData::Moment values(line, time);
    const auto blend = [part](float& now, float to) { now = part == 1 ? to : now + (to - now) * part; };
    const auto target = size_t(line.Target);
    switch (line.What) {
      case Timeline::Turn: {
        float& turn = Bones[target].Turn;
        const float to = data.Bones[target].Turn + values[0];
        turn = part == 1 ? to : turn + std::remainder(to - turn, 360.f) * part;  // the shorter way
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
        // There is nothing between two pictures, and the one at rest stays until the first key.
        if (part >= 0.5f && time >= line.Keys.front().Time) Slots[target].Image = int(values[0]);
        break;
    }
  }
  if (weight * rest < 0.5f) return;
  for (auto& [from, order] : animation.Orders) {
    if (from <= time) Order = &order;
  }
}

void Pose::Place(const SkeletonData& data) {
  for (size_t i = 0; i < Bones.size(); ++i) {
    Bone& bone = Bones[i];
    const int parent = data.Bones[i].Parent;
    const Affine local = Affine::From(bone.At, bone.Scale, bone.Turn);
    bone.World = parent == SkeletonData::NONE ? local : Bones[size_t(parent)].World * local;
  }
}

}  // namespace Engine
