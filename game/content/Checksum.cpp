#include "game/content/Checksum.h"

#include "game/content/ResourceListLoader.h"

namespace Halvo {

static constexpr size_t SIZE = sizeof(uint32_t);

static Bytes HashOf(std::string_view content) {
  const auto hash = uint32_t(Fnv1::Hash32(content));
  Bytes bytes;
  for (size_t i = 0; i < SIZE; ++i) bytes += char(hash >> 8 * i);
  return bytes;
}

Bytes AddChecksum(Bytes content) {
  const Bytes hash = HashOf(content);
  return std::move(content.append(hash));
}

std::optional<Bytes> RemoveChecksum(Bytes file) {
  if (file.size() < SIZE) return std::nullopt;
  const Bytes hash = file.substr(file.size() - SIZE);
  file.resize(file.size() - SIZE);
  if (HashOf(file) != hash) return std::nullopt;
  return file;
}

}  // namespace Halvo
