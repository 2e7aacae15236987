#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

/// Returns the files below "furniture/" that the first start downloads. They are never deleted from the device.
const std::vector<std::string>& InitFurnitureAsset();
bool IsInitFurnitureAsset(std::string_view file);

}  // namespace Halvo
