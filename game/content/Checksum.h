#pragma once
#include <optional>

#include "engine/base/Values.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Appends a hash of the content, for files whose hash is on no list.
Bytes AddChecksum(Bytes content);
/// Returns the content without its hash. None if the file is damaged or incomplete.
std::optional<Bytes> RemoveChecksum(Bytes file);

}  // namespace Halvo
