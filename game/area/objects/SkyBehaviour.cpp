#include "game/area/objects/SkyBehaviour.h"

#include "game/core/services/Logger.h"

namespace Halvo {

SkyBehaviour& SkyBehaviour::Create(WeakRef<ContentLoader> loader) {
  Node& node = Node::Create("Sky");
  auto& sky = node.Add<SkyBehaviour>();
  sky.SetLoader(std::move(loader));
  sky._band = &node.Add<MeshRenderer>();
  sky._band->SortingLayer = SortingLayerDefine::Sky;
  sky._band->Order = -1;  // the gradient lies behind the picture
  return sky;
}

void SkyBehaviour::Show(const Json& description) {
  _meta.emplace(description);
  UpdateTimeSlot(VeskClock::GetTimeSlotNow());
}

void SkyBehaviour::UpdateTimeSlot(TimeSlot timeSlot) {
  if (!_meta) return;
  const bool isNight = timeSlot == TimeSlot::Pm;
  const auto& slot = isNight ? _meta->Pm : _meta->Am;
  if (!slot) return Log::Error(_code, " has no such time of day");
  std::string picture = _code + (isNight ? "_pm" : "_am");
  if (_shown != picture) Clear(_picture);
  Load(_picture, _shown = std::move(picture), *slot);
  UpdateColor(slot->ColorList);
}

/// Draws the gradient between up to three colours, stretched to the full height.
void SkyBehaviour::UpdateColor(const std::vector<SkyMetadata::SkyColor>& colors) {
  if (colors.empty()) return;
  auto stops = colors;
  std::ranges::stable_sort(stops, std::greater(), &SkyMetadata::SkyColor::RampPoint);
  stops.resize(3, SkyMetadata::SkyColor(stops.back()));
  stops.front().RampPoint = 100;
  stops.back().RampPoint = 0;
  const Vec3 left = AreaConstant::SkyLeftEdgeVector, right = AreaConstant::SkyRightEdgeVector;
  const float height = AreaConstant::SkyHeightVector.y, bottom = -710 - height / 2;
  Mesh mesh;
  for (const auto& stop : stops) {
    const float y = bottom + height * stop.RampPoint / 100;
    for (const float x : {left.x, right.x}) {
      mesh.Points.emplace_back(x, y);
      mesh.Colours.push_back({stop.R / 255, stop.G / 255, stop.B / 255, 1});
    }
    const int next = int(mesh.Points.size());
    if (next < 4) continue;
    for (const int corner : {-4, -3, -1, -1, -2, -4}) mesh.Triangles.push_back(next + corner);
  }
  _band->Set(std::move(mesh));
}

}  // namespace Halvo
