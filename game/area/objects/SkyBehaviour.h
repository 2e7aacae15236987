#pragma once
#include "game/area/objects/SceneryBehaviour.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Sky: a picture for the day or the night in front of a colour gradient that extends far beyond the garden.
class SkyBehaviour final : public SceneryBehaviour {
 public:
  static constexpr const char* DEFAULT_CODE = "furniture_landsky_1908_standard";

  Callback<void()> OnSetupComplete;

  static SkyBehaviour& Create(WeakRef<ContentLoader> loader);
  /// Returns when the picture is known; it may still be loading. An empty code shows the default sky.
  Task<> UpdateSky(std::string code, bool useUpdateAddByte) {
    return Update(code.empty() ? DEFAULT_CODE : std::move(code), useUpdateAddByte);
  }
  void UpdateTimeSlot(TimeSlot timeSlot);
  void Reset() override {
    SceneryBehaviour::Reset();
    Clear(_picture);
  }

 private:
  void Show(const Json& description) override;
  void Complete() override { OnSetupComplete(); }
  void UpdateColor(const std::vector<SkyMetadata::SkyColor>& colors);

  std::optional<SkyMetadata> _meta;
  std::string _shown;  // id of the current picture
  Picture _picture{"sky", SortingLayerDefine::Sky, 0, SKY_TOP, "空", OnSetupComplete};
  MeshRenderer* _band = nullptr;  // colour gradient, a component on the same node
};

}  // namespace Halvo
