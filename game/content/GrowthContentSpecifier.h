#pragma once
#include <string>

namespace Halvo {

/// Identifies a picture of a plant.
struct GrowthContentSpecifier {
  const std::string Code;
  const int Level;  // growth level from 1 to 4
};

}  // namespace Halvo
