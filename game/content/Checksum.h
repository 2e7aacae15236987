#pragma once
#include <optional>

#include "engine/base/Values.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Files of which nobody else could tell whether they are still as they were written: a hash stands at their end.
Bytes AddChecksum(Bytes content);
/// None if the file was damaged or cut.
std::optional<Bytes> RemoveChecksum(Bytes file);

}  // namespace Halvo
