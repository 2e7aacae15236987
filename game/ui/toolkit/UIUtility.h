#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {

/// Counters and icons to which drops fly, as screens register them, and a matcher for item codes.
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
  /// Returns the counter of this type. Null if none is registered.
  static BaseUIComponent* GetHeaderObject(std::string_view type);
  static Node* GetHeaderObjectTransform(std::string_view type);
  // Return zero if no counter of this type is registered.
  static Vec2 GetHeaderObjectAnchoredPosition(std::string_view type);
  static Vec2 GetHeaderObjectUIPosition(std::string_view type) { return GetHeaderObjectPosition(type).Flat(); }
  static Vec3 GetHeaderObjectPosition(std::string_view type);

  /// Returns whether a code matches a pattern with at most one asterisk, such as "plant_*".
  static bool IsTargetWithAsterisk(std::string_view asteriskCode, std::string_view code);
};

}  // namespace Halvo
