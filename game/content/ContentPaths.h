#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

/// Paths of downloads on the device.
namespace ContentPaths {

std::string TemporaryCache();  // Folder that the system may clear. Without a slash at the end.

/// Returns the path of a download below its cache folder: its address without `root` and without the query. None if the
/// path would lead out of the cache folder.
std::optional<std::string> FileName(std::string_view url, std::string_view root);

/// Returns whether a file from this address may be cached. False if the query is a bare number, which requests a new
/// file each time.
bool EnableCacheLoad(std::string_view url);

}  // namespace ContentPaths
}  // namespace Halvo
