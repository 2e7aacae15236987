#pragma once
// Records of farm animals, which are a kind of avatar.
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/FarmAnimalColorFBSData_generated.h"

namespace Halvo {

struct ColorCodeData : Record {
  uint32_t Color = 0;  // 0xRRGGBB
  double Alpha = 0;

  void Describe(auto& field) { FIELDS(field, Color, Alpha); }
  void ImportFBS(const FbsData::ColorCodeFBSData& table);
  flatbuffers::Offset<FbsData::ColorCodeFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder,
                                                           const std::string& code) const;
};

struct FarmAnimalColorData : ResponseData {
  std::string Code;
  int32_t Rare = 0;
  OrderedMap<std::shared_ptr<ColorCodeData>> Color;  // by region of the body

  void Describe(auto& field) { FIELDS(field, Code, Rare, Color); }
  /// Throws std::invalid_argument if a region has no code, or the same code as another.
  void ImportFBS(const FbsData::FarmAnimalColorFBSData& table);
  /// Throws std::invalid_argument if Code is empty.
  flatbuffers::Offset<FbsData::FarmAnimalColorFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

struct FarmAnimalData : AvatarData {
  std::string AnimalCode;  // species
  OrderedMap<std::string> Chara;
  bool Deck = false;
  OrderedMap<int32_t> Full;
  std::string Gender;
  uint32_t Generation = 0;
  OrderedMap<int32_t> Grow;
  std::vector<std::string> Item;
  std::string Status;
  OrderedMap<int32_t> Time;
  uint32_t NextReward = 0;
  std::shared_ptr<FarmAnimalColorData> Color;

  void Describe(auto& field) {
    AvatarData::Describe(field);
    FIELDS(field, AnimalCode, Chara, Deck, Full, Gender, Generation, Grow, Item, Status, Time, NextReward, Color);
  }
};

/// Actions of one species.
struct FarmAnimalConfigData : Record {
  std::string AnimalName;
  std::vector<std::string> Actions;

  void Describe(auto& field) { FIELDS(field, AnimalName, Actions); }
};
struct FarmAnimalConfigListData : ResponseData {
  OrderedMap<std::shared_ptr<FarmAnimalConfigData>> List;  // by species

  void Describe(auto& field) { FIELDS(field, List); }
};

}  // namespace Halvo
