#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {

/// Where things fly to: the counters and icons that screens register. And a matcher for item codes.
class UIUtility {
 public:
  static constexpr std::string_view HeaderTypeStamina = "stamina", HeaderTypeGarden = "garden",
                                    HeaderTypeBasket = "basket", HeaderTypeFurnitureBasket = "furnitureBasket",
                                    HeaderTypeChip = "chip", HeaderTypeGem = "gem", HeaderTypeHelp = "help",
                                    HeaderTypeFurniture = "furniture", HeaderTypeItem = "item",
                                    HeaderTypeDress = "dress", HeaderTypeEventIcon = "eventIcon",
                                    HeaderTypeFishing = "fishing";

  static const WeakRef<Camera>& UICamera() { return Halvo::UICamera::Get(); }
  static void SetCamera(WeakRef<Camera> camera) { Halvo::UICamera::Set(std::move(camera)); }

  static void SetHeaderObject(std::string_view type, BaseUIComponent& component);
  static void ResetHeaderObject();
  /// Null if there is none, or no more.
  static BaseUIComponent* GetHeaderObject(std::string_view type);
  static Node* GetHeaderObjectTransform(std::string_view type);
  // 0 without one.
  static Vec2 GetHeaderObjectAnchoredPosition(std::string_view type);
  static Vec2 GetHeaderObjectUIPosition(std::string_view type) { return GetHeaderObjectPosition(type).Flat(); }
  static Vec3 GetHeaderObjectPosition(std::string_view type);

  /// Whether a code fits a pattern with at most one asterisk: "plant_*".
  static bool IsTargetWithAsterisk(std::string_view asteriskCode, std::string_view code);
};

}  // namespace Halvo
