#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// What new avatars wear.
inline const std::vector<std::string> FIRST_CLOTHES{
    "cloth_other_top-_-1908_standard", "cloth_body_standard-overall_bg_1711", "cloth_foot_standard-boots_kh_1711",
    "cloth_other_standard-scarf_kh_1711"};

/// Those that a new player can begin as: "avatar1" to "avatar3", and the looks "female0" to "male2" of the older start.
struct PresetAvatars {
  static std::shared_ptr<AvatarData> ReadSelfUserData(const std::string& code);
  /// Throws if there is none of that code.
  static std::shared_ptr<BodyData> GetBodyParts(std::string_view code);
};

}  // namespace Halvo
