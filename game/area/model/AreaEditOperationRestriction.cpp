#include "game/area/model/AreaEditOperationRestriction.h"

#include "game/core/services/StringUtility.h"

namespace Halvo {

std::string AreaEditOperationRestriction::ToString() const {
  const auto word = [](bool may) { return may ? "allowed" : "restricted"; };
  const auto sign = [](bool may) { return may ? "o" : "x"; };
  return StringUtility::join("MoveType:\n[ Vertical:\t", word(VerticalMove), " ],\n[ ContinuousPut:\t",
                             word(ContinuousPut), " ],\n[ Rotation:\t", word(Rotation), " ],\n[ Remove:\t",
                             word(Remove), " ],\nMoveDirection - Horizontal:\n[ ", sign(NegativeX), " ] [ ",
                             sign(NegativeY), " ]\n[ ", sign(PositiveY), " ] [ ", sign(PositiveX),
                             " ]\nMoveDirection - Vertical:\n[ ", sign(PositiveZ), " ]\n[ ", sign(NegativeZ), " ]");
}

}  // namespace Halvo
