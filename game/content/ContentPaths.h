#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

/// Where downloads lie on the device.
namespace ContentPaths {

std::string TemporaryCache();  // the system may clear it; without a slash at the end

/// The name of a download below its cache: its address without the root and without what follows a "?". None if it
/// would lead out of the cache.
std::optional<std::string> FileName(std::string_view url, std::string_view root);

/// Whether the address lets its file be kept: it does not if it ends in "?" and a bare number, which asks for a new
/// one.
bool EnableCacheLoad(std::string_view url);

}  // namespace ContentPaths
}  // namespace Halvo
