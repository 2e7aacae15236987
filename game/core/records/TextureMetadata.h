#pragma once
// What sheets of parts say about themselves: where each part lies, where it goes, and what the item does to its wearer.
// It comes as JSON with the picture or as a FlatBuffers table, which is verified before it gets here. Both ways throw
// if it is not as it should be; then the sheet cannot be used.
#include <optional>
#include <vector>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"
#include "game/core/records/AnimalAvatarMetaTextureFBS_generated.h"
#include "game/core/records/AvatarMetaTextureFBS_generated.h"

namespace Halvo {

/// A part on a sheet.
struct TextureCoordinate {
  std::string Name;         // "f_head": facing and layer. A leading "r" marks what lies in the reverse layer.
  std::string Skin;         // which colour of the avatar paints it; empty: its own colours
  float Left = 0, Top = 0;  // where its upper left corner goes, in the sheet's pixels, upwards from its node
  int32_t X = 0, Y = 0;     // the same corner on the sheet, from the upper left
  float Width = 0, Height = 0;
  int32_t FrameNum = 0;  // of an animation, from 1 on
  std::string Label;     // of that animation; empty: it stands still

  void Rename(std::string name) { Name = std::move(name); }
  void AdjustLeft(float pixels) { Left += pixels; }
  void AdjustTop(float pixels) { Top -= pixels; }

  void Parse(const Json& data);
  void ImportFBS(const FbsData::TextureCoordinateFBS& table);
  flatbuffers::Offset<FbsData::TextureCoordinateFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// What an item does to the avatar that wears it.
struct AvatarFlag {
  bool RemoveTops = false, RemoveBottoms = false, RemoveFrontHairs = false, RemoveBackHairs = false, RemoveLeg = false;
  bool RunSuriashi = false, RunMaxi = false, RunSkip = false, RunKakeashi = false;
  bool RunRideAir = false, RunRideBalloon = false, RunRideWitch = false, SitSeiza = false;
  bool RemoveHandsItems = false, FixHandsItem = false, BackHandFix = false, FrontHandFix = false;
  bool Kuwae = false;            // it is held with the mouth
  std::optional<int32_t> Scale;  // in percent

  void Parse(const Json& data);
  /// Adds those of another item. The smaller scale counts, from then on for both.
  void Merge(AvatarFlag& flags);
  void ImportFBS(const FbsData::AvatarFlagFBS& table);
  flatbuffers::Offset<FbsData::AvatarFlagFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Which parts of a farm animal lie before or behind its body, other than usual, seen from the front and the back.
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

/// Each kind of sheet has a class of its own.
struct ITextureMetadata {
  virtual ~ITextureMetadata() = default;
  /// The data is none if the sheet says nothing. Then only the name is known.
  virtual void Parse(const std::string& code, const Json& data) = 0;
};

/// A sheet of a human avatar or of what it wears.
struct AvatarTextureMetadata : ITextureMetadata {
  std::string Name;
  std::optional<std::vector<TextureCoordinate>> TextureCoords;  // none if the sheet does not tell
  AvatarFlag Flag;
  bool HasFrontReverse = false, HasBackReverse = false;  // parts in the reverse layer

  void Parse(const std::string& code, const Json& data) override;
  void ImportFBS(const FbsData::AvatarTextureMetadataFBS* table);
  flatbuffers::Offset<FbsData::AvatarTextureMetadataFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// A sheet of a farm animal or of what it wears.
struct AnimalAvatarTextureMetadata : ITextureMetadata {
  std::string Name;
  std::optional<std::vector<TextureCoordinate>> TextureCoords;  // none if the sheet does not tell
  AnimalAvatarFlag Flag;

  void Parse(const std::string& code, const Json& data) override;
  void ImportFBS(const FbsData::AnimalAvatarTextureMetadataFBS* table);
  flatbuffers::Offset<FbsData::AnimalAvatarTextureMetadataFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

}  // namespace Halvo
