#pragma once
#include <string>

#include "game/core/Halvo.h"

namespace Halvo {

/// Which edits are possible for the object being moved. The buttons around that object are enabled accordingly.
struct AreaEditOperationRestriction {
  bool PositiveX = true, NegativeX = true, PositiveY = true, NegativeY = true;  // moves by one cell on the ground
  bool PositiveZ = true, NegativeZ = true;                                      // moves up and down
  bool VerticalMove = true, ContinuousPut = true, Rotation = true, Remove = true;

  bool operator==(const AreaEditOperationRestriction&) const = default;
  std::string ToString() const;
};

}  // namespace Halvo
