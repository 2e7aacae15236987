#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Values.h"
#include "game/core/services/ColorUtility.h"

namespace Halvo {

struct FarmAnimalConfigData;

/// Colour palettes of avatars, and the names of parts in sheets.
class AvatarConfiguration {
 public:
  enum class TexLayer : int32_t { None, Sit, Back, Front, BackSit, FrontSit };
  /// Suffixes of part names, by TexLayer.
  static constexpr std::array<std::string_view, 6> LayerNameDic{"",       "-sit",      "_back",
                                                                "_front", "_back-sit", "_front-sit"};

  template <size_t COUNT> using Shades = std::array<SimpleColor, COUNT>;
  static const std::vector<Shades<3>> BodySkinList, LipList;
  static const std::vector<Shades<3>> HairList;  // colours of hair, eyebrows and beards
  static const std::vector<Shades<2>> EyeList;
  static const std::vector<SimpleColor> EyeShadowList, CheekList;

  /// Actions of each kind of farm animal. nullopt until they are loaded.
  static inline std::optional<OrderedMap<std::shared_ptr<FarmAnimalConfigData>>> FarmAnimalConfigurationList;

  /// Returns the layer for a part of a tool.
  static std::string RenameLayer(std::string name);
  /// Converts the name of a part of a worn item to that in the rig.
  static std::string RenameItemPart(std::string name);
};

}  // namespace Halvo
