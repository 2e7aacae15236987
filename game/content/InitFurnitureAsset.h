#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

/// Bundles that the first start downloads, by their names below "furniture/". They stay on the device.
const std::vector<std::string>& InitFurnitureAsset();
bool IsInitFurnitureAsset(std::string_view file);

}  // namespace Halvo
