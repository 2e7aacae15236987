#pragma once
#include "engine/data/Picture.h"
#include "game/core/records/TextureMetadata.h"

namespace Halvo {

/// Sheet of avatar parts. Unlike a texture it can be used on any thread.
struct PartSheet {
  AvatarTextureMetadata Metadata;
  std::shared_ptr<const Picture> Pixels;
  Bytes File;  // original picture file, if available

  /// Parses a file from the content host or the cache. Throws if it is invalid.
  static std::shared_ptr<PartSheet> Read(Bytes file);
  /// Uses the picture of a worn item, which contains its own metadata.
  static std::shared_ptr<PartSheet> FromPicture(const std::string& code, std::shared_ptr<const Picture> picture);
  /// Serialises the sheet for the cache.
  Bytes Write() const;

  void Adjust(float x, float y);
  void RemoveParts(std::string_view nameContains);
};
using PartSheetRef = std::shared_ptr<PartSheet>;  // null if the sheet could not be loaded

}  // namespace Halvo
