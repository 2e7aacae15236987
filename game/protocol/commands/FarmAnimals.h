#pragma once
// Commands for animals that players have brought from the older service for computers.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/PcFarmAnimalData.h"

namespace Halvo {

struct PcFarmAnimalListData : ResponseData {
  DataList<PcFarmAnimalData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct PcFarmAnimalListCommand : Command<"pcfarmanimal.list", PcFarmAnimalListData> {};

/// Chooses the animal that lives in the garden.
struct PcFarmAnimalSaveCommand : Command<"pcfarmanimal.save", PcFarmAnimalData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- push: everything from the older service has been transferred

struct PcMigrateCompleteItemDetailData : Record {
  std::string Name;
  int32_t Quantity = 0;

  void Describe(auto& field) { FIELDS(field, Name, Quantity); }
};
struct PcMigrateCompleteItemData : Record {
  int32_t Total = 0;
  DataList<PcMigrateCompleteItemDetailData> List;

  void Describe(auto& field) { FIELDS(field, Total, List); }
};
struct PcMigrateCompleteData : ResponseData {
  std::shared_ptr<PcMigrateCompleteItemData> Item;
  double Coin = 0;

  void Describe(auto& field) { FIELDS(field, Item, Coin); }
};

}  // namespace Halvo
