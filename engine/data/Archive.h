#pragma once
#include <stdexcept>
#include <string_view>

#include "engine/base/Values.h"

namespace Engine {

struct ArchiveError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// ZIP archives in memory, as files by name. All of it can be used on any thread.
namespace Archive {

/// Names that lead elsewhere and sizes beyond the limit are refused before anything is unpacked. Throws ArchiveErrors.
OrderedMap<Bytes> Unpack(std::string_view archive, size_t limit = 256 << 20);

/// The same files always give the same bytes.
Bytes Pack(const OrderedMap<Bytes>& files);

}  // namespace Archive
}  // namespace Engine
