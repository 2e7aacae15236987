#pragma once
#include "engine/render/Texture.h"
#include "game/core/records/TextureMetadata.h"
#include "game/core/services/ColorUtility.h"

namespace Halvo {

/// Texture sheet with its metadata.
struct MetaTexture {
  std::shared_ptr<ITextureMetadata> Metadata;
  TextureRef Texture;

  /// Reads a verified table. Throws if the table has no metadata; a damaged picture becomes an empty one.
  void ImportFBS(const FbsData::AvatarMetaTextureFBS& record);
  void ImportFBSToAnimalAvatar(const FbsData::AnimalAvatarMetaTextureFBS& record);
  /// Throws std::invalid_argument if the picture is missing or the metadata is for the other kind of avatar.
  flatbuffers::Offset<FbsData::AvatarMetaTextureFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
  flatbuffers::Offset<FbsData::AnimalAvatarMetaTextureFBS> ExportFBSFromAnimalAvatar(
      flatbuffers::FlatBufferBuilder& builder) const;
};

/// Part that was cut out of its sheet and will be drawn into the picture of a layer.
struct TextureInformation {
  std::string Name;                      // name of the sheet
  std::shared_ptr<const Picture> Sheet;  // contains the part's pixels
  std::optional<SimpleColor> Paint;      // replaces the colour of the pixels; unset: no change
  TextureCoordinate Coord;
  bool HasFrontReverseLayer = false, HasBackReverseLayer = false;  // whether the sheet has parts in these layers
  bool RemoveHandsItems = false;                                   // not drawn for hands that hold a tool
};

}  // namespace Halvo
