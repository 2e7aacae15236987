#pragma once
#include "game/area/objects/SkyBehaviour.h"

namespace Halvo {

/// The light over an area. Mornings are clear, from noon on the sky turns warm, and evenings are a little dusky.
class DaylightBehaviour final : public Component {
 public:
  /// Follows the clock, and the sky that is shown.
  static DaylightBehaviour& Create(SkyBehaviour& sky);
  /// The hour with its fraction.
  void Show(TimeSlot slot, float hour);

 private:
  void Update() { Show(_slot, HourNow()); }
  static float HourNow();

  MeshRenderer *_glow = nullptr, *_veil = nullptr;  // on nodes below: behind the hills, and over all that is there
  TimeSlot _slot = TimeSlot::Am;
};

}  // namespace Halvo
