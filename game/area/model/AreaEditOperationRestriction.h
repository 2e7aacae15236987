#pragma once
#include <string>

#include "game/core/Halvo.h"

namespace Halvo {

/// What the player may do next with the piece that is being moved. The buttons around it follow.
struct AreaEditOperationRestriction {
  bool PositiveX = true, NegativeX = true, PositiveY = true, NegativeY = true;  // steps on the ground
  bool PositiveZ = true, NegativeZ = true;                                      // up and down
  bool VerticalMove = true, ContinuousPut = true, Rotation = true, Remove = true;

  bool operator==(const AreaEditOperationRestriction&) const = default;
  std::string ToString() const;
};

}  // namespace Halvo
