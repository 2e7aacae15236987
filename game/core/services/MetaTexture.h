#pragma once
#include "engine/render/Texture.h"
#include "game/core/records/TextureMetadata.h"
#include "game/core/services/ColorUtility.h"

namespace Halvo {

/// A sheet of parts with what it says about itself.
struct MetaTexture {
  std::shared_ptr<ITextureMetadata> Metadata;
  TextureRef Texture;

  /// From a file that was verified. Throws if it lacks a description; a damaged picture becomes an empty one.
  void ImportFBS(const FbsData::AvatarMetaTextureFBS& record);
  void ImportFBSToAnimalAvatar(const FbsData::AnimalAvatarMetaTextureFBS& record);
  /// Throws if something is missing or the sheet is of the other kind.
  flatbuffers::Offset<FbsData::AvatarMetaTextureFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
  flatbuffers::Offset<FbsData::AnimalAvatarMetaTextureFBS> ExportFBSFromAnimalAvatar(
      flatbuffers::FlatBufferBuilder& builder) const;
};

/// A part that was cut out of its sheet, on its way into the picture of a layer.
struct TextureInformation {
  std::string Name;                      // of the sheet
  std::shared_ptr<const Picture> Sheet;  // where its pixels are
  std::optional<SimpleColor> Paint;      // instead of their colours
  TextureCoordinate Coord;
  bool HasFrontReverseLayer = false, HasBackReverseLayer = false;  // the sheet has parts there
  bool RemoveHandsItems = false;                                   // held in the hands
};

}  // namespace Halvo
