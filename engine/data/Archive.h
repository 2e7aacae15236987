#pragma once
#include <stdexcept>
#include <string_view>

#include "engine/base/Values.h"

namespace Engine {

struct ArchiveError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Packs and unpacks ZIP archives in memory. Thread-safe.
namespace Archive {

/// Returns the files by name. Throws an ArchiveError if the archive is damaged, a path would lead out of the target
/// folder, or the files together have more than `limit` bytes.
OrderedMap<Bytes> Unpack(std::string_view archive, size_t limit = 256 << 20);

/// Equal files always give equal bytes.
Bytes Pack(const OrderedMap<Bytes>& files);

}  // namespace Archive
}  // namespace Engine
