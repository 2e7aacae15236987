#pragma once
#include "game/area/objects/SceneryBehaviour.h"

namespace Halvo {

/// Ground below the garden, with an optional second picture in front of its lower edges.
class FoundationBehaviour final : public SceneryBehaviour {
 public:
  static constexpr const char* DEFAULT_CODE = "furniture_foundation_1908_standard";

  // Called once per update, even if there is no picture. A newer update replaces pending calls.
  Callback<void()> OnBaseSetupComplete, OnFrontSetupComplete;

  static FoundationBehaviour& Create(WeakRef<ContentLoader> loader);
  /// Returns when the pictures are known; they may still be loading. An empty code shows the default ground.
  Task<> UpdateFoundationTexture(std::string code, bool useUpdateAddByte) {
    return Update(code.empty() ? DEFAULT_CODE : std::move(code), useUpdateAddByte);
  }
  void Reset() override;

 private:
  void Show(const Json& description) override;
  void Complete() override;

  Picture _base{"foundation", SortingLayerDefine::OuterAreaGround, 0, GROUND_TOP, "土台", OnBaseSetupComplete};
  Picture _front{"foundation_front", SortingLayerDefine::Foreground, 1, GROUND_TOP, "土台", OnFrontSetupComplete};
};

}  // namespace Halvo
