#pragma once
#include <string>

namespace Halvo {

/// What a plant shows.
struct GrowthContentSpecifier {
  const std::string Code;
  const int Level;  // 1 to 4
};

}  // namespace Halvo
