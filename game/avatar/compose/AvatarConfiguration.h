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

/// The colours that people choose from, and what sheets call the nodes of a rig.
class AvatarConfiguration {
 public:
  enum class TexLayer : int32_t { None, Sit, Back, Front, BackSit, FrontSit };
  /// The ends of names of parts, by place.
  static constexpr std::array<std::string_view, 6> LayerNameDic{"",       "-sit",      "_back",
                                                                "_front", "_back-sit", "_front-sit"};

  template <size_t COUNT> using Shades = std::array<SimpleColor, COUNT>;
  static const std::vector<Shades<3>> BodySkinList, LipList;
  static const std::vector<Shades<3>> HairList;  // also of eyebrows and beards
  static const std::vector<Shades<2>> EyeList;
  static const std::vector<SimpleColor> EyeShadowList, CheekList;

  /// What each kind of farm animal can do. None until it is loaded.
  static inline std::optional<OrderedMap<std::shared_ptr<FarmAnimalConfigData>>> FarmAnimalConfigurationList;

  /// The node for a part of a tool.
  static std::string RenameLayer(std::string name);
  /// The name that a part of something worn has in the rig.
  static std::string RenameItemPart(std::string name);
};

}  // namespace Halvo
