#include "game/area/objects/DaylightBehaviour.h"

#include "game/core/services/LocalPreferences.h"

namespace Halvo {
namespace {

/// Colours at heights, from below upwards, over the whole width of the scenery.
Mesh Band(std::initializer_list<std::pair<float, Colour>> stops) {
  Mesh mesh;
  for (const auto& [y, colour] : stops) {
    const int next = int(mesh.Points.size());
    for (const float x : {AreaConstant::SkyLeftEdgeVector.x, AreaConstant::SkyRightEdgeVector.x}) {
      mesh.Points.emplace_back(x, y);
      mesh.Colours.push_back(colour);
    }
    if (next == 0) continue;
    for (const int corner : {-2, -1, 1, 1, 0, -2}) mesh.Triangles.push_back(next + corner);
  }
  return mesh;
}

MeshRenderer& AddBand(const char* name, Node& parent, const LayerName& layer, int order) {
  auto& band = Node::Create(name, &parent).Add<MeshRenderer>();
  band.SortingLayer = layer;
  band.Order = order;
  return band;
}

}  // namespace

DaylightBehaviour& DaylightBehaviour::Create(SkyBehaviour& sky) {
  constexpr int OVER_ALL = 30000;
  Node& node = Node::Create("Daylight");
  auto& light = node.Add<DaylightBehaviour>();
  light._glow = &AddBand("glow", node, SortingLayerDefine::Sky, 1);
  light._veil = &AddBand("veil", node, SortingLayerDefine::Foreground, OVER_ALL);
  sky.OnTimeSlotShown.Subscribe(light, [&light](TimeSlot slot) {
    light._slot = slot;
    light.Update();
  });
  constexpr double MINUTE = 60;
  Every(light, MINUTE, [&light] { light.Update(); });
  return light;
}

float DaylightBehaviour::HourNow() {
  const auto now = Time::Split(Time::ToLocal(VeskClock::UtcNow()));
  return float(now.Hour) + float(now.Minute) / 60;
}

void DaylightBehaviour::Show(TimeSlot slot, float hour) {
  if (LocalPreferences::StopEffect.Get()) return _glow->Set({}), _veil->Set({});
  constexpr float DAWN = 5, NOON = 12, SUNSET = 18, BOTTOM = -3400, HORIZON = 100, TOP = 1960;
  constexpr Colour LOW = Colour::Rgb(0xFFB46E), MIDDLE = Colour::Rgb(0xFF9F87), HIGH = Colour::Rgb(0xF2A3B5),
                   SUN = Colour::Rgb(0xFF9A4A), DUSK = Colour::Rgb(0x5C4FB4);
  const bool isEvening = slot == TimeSlot::Pm;
  if (hour < DAWN) hour += 24;  // who stays up keeps the sky of the day before
  const float warmth = isEvening ? 0 : std::clamp((hour - NOON) / (SUNSET - NOON), 0.f, 1.f);
  const auto lit = [&](Colour colour, float alpha) { return colour.WithAlpha(alpha * warmth); };
  _glow->Set(warmth == 0 ? Mesh()
                         : Band({{BOTTOM, lit(LOW, 0.6f)},
                                 {HORIZON, lit(LOW, 0.6f)},
                                 {(HORIZON + TOP) / 2, lit(MIDDLE, 0.4f)},
                                 {TOP, lit(HIGH, 0.25f)}}));
  const Colour veil = isEvening ? DUSK.WithAlpha(0.08f) : lit(SUN, 0.09f);
  _veil->Set(veil.a == 0 ? Mesh() : Band({{BOTTOM, veil}, {TOP, veil}}));
}

}  // namespace Halvo
