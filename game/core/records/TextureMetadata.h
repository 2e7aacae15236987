#pragma once
// Metadata of texture sheets for avatars: where each part lies on the sheet, where it belongs on the body, and how an
// item changes its wearer.
//
// The metadata comes as JSON inside the picture, or as a FlatBuffers table that has been verified already. Reading it
// throws if it is invalid; the sheet can't be used then.
#include <optional>
#include <vector>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"
#include "game/core/records/AnimalAvatarMetaTextureFBS_generated.h"
#include "game/core/records/AvatarMetaTextureFBS_generated.h"

namespace Halvo {

/// Part of an avatar on a sheet.
struct TextureCoordinate {
  std::string Name;         // facing and layer, such as "f_head"; a leading "r" stands for the reverse layer
  std::string Skin;         // colour of the avatar that tints the part; empty: none
  float Left = 0, Top = 0;  // offset of the part's upper left corner from its node, in sheet pixels, y upwards
  int32_t X = 0, Y = 0;     // upper left corner on the sheet, from the sheet's upper left corner
  float Width = 0, Height = 0;
  int32_t FrameNum = 0;  // frame of an animation, from 1 on; 0: not animated
  std::string Label;     // name of the animation; empty: not animated

  void Rename(std::string name) { Name = std::move(name); }
  void AdjustLeft(float pixels) { Left += pixels; }
  void AdjustTop(float pixels) { Top -= pixels; }

  void Parse(const Json& data);
  void ImportFBS(const FbsData::TextureCoordinateFBS& table);
  flatbuffers::Offset<FbsData::TextureCoordinateFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Changes that an item makes to the avatar that wears it.
struct AvatarFlag {
  bool RemoveTops = false, RemoveBottoms = false, RemoveFrontHairs = false, RemoveBackHairs = false, RemoveLeg = false;
  bool RunSuriashi = false, RunMaxi = false, RunSkip = false, RunKakeashi = false;
  bool RunRideAir = false, RunRideBalloon = false, RunRideWitch = false, SitSeiza = false;
  bool RemoveHandsItems = false, FixHandsItem = false, BackHandFix = false, FrontHandFix = false;
  bool Kuwae = false;            // the item is held in the mouth
  std::optional<int32_t> Scale;  // size of the avatar in percent

  void Parse(const Json& data);
  /// Adds the flags of another item. Afterwards both have the smaller of the two scales.
  void Merge(AvatarFlag& flags);
  void ImportFBS(const FbsData::AvatarFlagFBS& table);
  flatbuffers::Offset<FbsData::AvatarFlagFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Parts of a farm animal that are drawn in front of its body instead of behind it, or the reverse. F_ applies to the
/// front view, B_ to the back view.
struct AnimalAvatarFlag {
  bool F_RightEarToFront = false, F_LeftEarToBack = false, F_TailToFront = false;
  bool F_RightArmToFront = false, F_LeftArmToFront = false, F_RightLegToFront = false, F_LeftLegToFront = false;
  bool F_NeckToFront = false;
  bool B_LeftEarToFront = false, B_RightEarToBack = false, B_TailToBack = false;
  bool B_RightArmToFront = false, B_LeftArmToFront = false, B_RightLegToFront = false, B_LeftLegToFront = false;
  bool B_NeckToFront = false;

  void Parse(const Json& data);
  void Merge(const AnimalAvatarFlag& flags);
  void ImportFBS(const FbsData::AnimalAvatarFlagFBS& table);
  flatbuffers::Offset<FbsData::AnimalAvatarFlagFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Base of the metadata of all kinds of sheets.
struct ITextureMetadata {
  virtual ~ITextureMetadata() = default;
  /// Reads the metadata of the sheet `code`. `data` is JSON null if the sheet has none.
  virtual void Parse(const std::string& code, const Json& data) = 0;
};

/// Metadata for a human avatar or an item that it wears.
struct AvatarTextureMetadata : ITextureMetadata {
  std::string Name;
  std::optional<std::vector<TextureCoordinate>> TextureCoords;  // unset if the metadata lists no parts
  AvatarFlag Flag;
  bool HasFrontReverse = false, HasBackReverse = false;  // whether there are parts in the reverse layers

  void Parse(const std::string& code, const Json& data) override;
  void ImportFBS(const FbsData::AvatarTextureMetadataFBS* table);
  flatbuffers::Offset<FbsData::AvatarTextureMetadataFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Metadata for a farm animal or an item that it wears.
struct AnimalAvatarTextureMetadata : ITextureMetadata {
  std::string Name;
  std::optional<std::vector<TextureCoordinate>> TextureCoords;  // unset if the metadata lists no parts
  AnimalAvatarFlag Flag;

  void Parse(const std::string& code, const Json& data) override;
  void ImportFBS(const FbsData::AnimalAvatarTextureMetadataFBS* table);
  flatbuffers::Offset<FbsData::AnimalAvatarTextureMetadataFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

}  // namespace Halvo
