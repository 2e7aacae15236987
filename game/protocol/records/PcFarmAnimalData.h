#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

struct PcFarmAnimalColorData : ResponseData {
  std::string Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

struct PcFarmAnimalBuddyData : ResponseData {
  std::string AnimalCode, Name;
  std::shared_ptr<PcFarmAnimalColorData> Color;

  void Describe(auto& field) { FIELDS(field, AnimalCode, Name, Color); }
};

/// Animal that the player has brought from the older service for computers.
struct PcFarmAnimalData : ResponseData {
  std::string Code, AnimalCode, Name, AnimalName;
  std::shared_ptr<PcFarmAnimalColorData> Color;
  std::shared_ptr<PcFarmAnimalBuddyData> Buddy;
  bool IsChild = false;
  bool IsSetting = false;  // chosen to live in the garden

  void Describe(auto& field) { FIELDS(field, Code, AnimalCode, Name, AnimalName, Color, Buddy, IsChild, IsSetting); }
};

}  // namespace Halvo
