#pragma once
#include <string>

namespace Halvo {

/// Tells which picture of a plant is needed.
struct GrowthContentSpecifier {
  const std::string Code;
  const int Level;  // 1 to 4
};

}  // namespace Halvo
