#pragma once
#include "game/area/objects/SceneryBehaviour.h"

namespace Halvo {

/// The ground that the garden stands on, and blades or puffs before its lower edges.
class FoundationBehaviour final : public SceneryBehaviour {
 public:
  static constexpr const char* DEFAULT_CODE = "furniture_foundation_1908_standard";

  // Each comes once for each update, unless a newer one overtakes it.
  Callback<void()> OnBaseSetupComplete, OnFrontSetupComplete;

  static FoundationBehaviour& Create(WeakRef<ContentLoader> loader);
  /// Ends when it is known what to show. Without a code it is the usual ground.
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
