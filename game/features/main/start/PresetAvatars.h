#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Clothes of new avatars.
inline const std::vector<std::string> FIRST_CLOTHES{
    "cloth_other_top-_-1908_standard", "cloth_body_standard-overall_bg_1711", "cloth_foot_standard-boots_kh_1711",
    "cloth_other_standard-scarf_kh_1711"};

/// Avatars for new players: "avatar1" to "avatar3". "female0" to "male2" belong to the former start scene.
struct PresetAvatars {
  static std::shared_ptr<AvatarData> ReadSelfUserData(const std::string& code);
  /// Throws std::invalid_argument for an unknown code.
  static std::shared_ptr<BodyData> GetBodyParts(std::string_view code);
};

}  // namespace Halvo
