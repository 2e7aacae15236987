#pragma once
#include "engine/data/Picture.h"
#include "game/core/records/TextureMetadata.h"

namespace Halvo {

/// A sheet of parts on its way into an avatar. Unlike a texture it can be used on any thread.
struct PartSheet {
  AvatarTextureMetadata Metadata;
  std::shared_ptr<const Picture> Pixels;
  Bytes File;  // the picture as it came, if it did

  /// From a file of the content host, or of the store. Throws if it is damaged.
  static std::shared_ptr<PartSheet> Read(Bytes file);
  /// From the picture of something worn, which carries its description.
  static std::shared_ptr<PartSheet> FromPicture(const std::string& code, std::shared_ptr<const Picture> picture);
  /// For the store.
  Bytes Write() const;

  void Adjust(float x, float y);
  void RemoveParts(std::string_view nameContains);
};
using PartSheetRef = std::shared_ptr<PartSheet>;  // null: it has not arrived

}  // namespace Halvo
