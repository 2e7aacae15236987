#pragma once
// Commands for entering an area and changing its furniture and soil.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

struct AreaEnterCommand : Command<"area.enter", AreaEnterData> {
  static constexpr int TIMEOUT_SECONDS = 20;

  std::optional<std::string> Code;  // for a player's garden "land-" and the owner's player code

  void Describe(auto& field) { FIELDS(field, Code); }
};

struct AreaHelpCheckData : AreaEnterHelpData {};
struct AreaHelpCheckCommand : Command<"area.help.check", AreaHelpCheckData> {};

// ---- changes by the player. Furniture has a direction and a sequence number; soil leaves both unset

struct AreaSaveCommandPlaceData {
  std::string Code;
  int32_t X = 0, Y = 0, Z = 0;
  std::optional<int32_t> Direction;

  void Describe(auto& field) {
    FIELDS(field, Code, X, Y, Z);
    field("direction", Direction, OmitEmpty);
  }
};

struct AreaSaveCommandMoveData {
  int32_t X = 0, Y = 0, Z = 0;
  int32_t FromX = 0, FromY = 0, FromZ = 0;  // position when the area was loaded
  std::optional<int32_t> Direction;
  std::optional<int64_t> Sequence;

  void Describe(auto& field) {
    FIELDS(field, X, Y, Z, FromX, FromY, FromZ);
    field("direction", Direction, OmitEmpty);
    field("sequence", Sequence, OmitEmpty);
  }
};

struct AreaSaveCommandRemoveData {
  int32_t X = 0, Y = 0, Z = 0;  // position when the area was loaded
  std::optional<int64_t> Sequence;
  // `Direction` and `Code` aren't sent. They show whether the same piece was put back.
  int32_t Direction = 0;
  std::string Code;

  void Describe(auto& field) {
    FIELDS(field, X, Y, Z);
    field("sequence", Sequence, OmitEmpty);
  }
};

struct AreaSaveCommandCategoryData {
  std::vector<AreaSaveCommandPlaceData> Place;
  std::vector<AreaSaveCommandMoveData> Move;
  std::vector<AreaSaveCommandRemoveData> Remove;

  bool empty() const { return Place.empty() && Move.empty() && Remove.empty(); }
  void Describe(auto& field) { FIELDS(field, Place, Move, Remove); }
};

/// Whole area after a change. Also sent as a push if another player has changed it.
struct AreaUpdateData : ResponseData {
  std::shared_ptr<AreaEnterAreaData> Area;
  std::shared_ptr<PcFarmAnimalData> PcFarmAnimal;

  void Describe(auto& field) { FIELDS(field, Area, PcFarmAnimal); }
};
struct AreaSaveCommand : Command<"area.save", AreaUpdateData> {
  static constexpr bool ALWAYS_NUMBERED = true;
  static constexpr int TIMEOUT_SECONDS = 40;

  AreaSaveCommandCategoryData Furniture, Soil;
  std::optional<std::string> Sky, Background, Foreground, Foundation;  // codes; unset if unchanged

  void Describe(auto& field) {
    field("furnitures", Furniture, OmitEmpty);
    field("soils", Soil, OmitEmpty);
    field("landsky", Sky, OmitEmpty);
    field("background", Background, OmitEmpty);
    field("foreground", Foreground, OmitEmpty);
    field("foundation", Foundation, OmitEmpty);
  }
  bool IsEmpty() const {
    return Furniture.empty() && Soil.empty() && !Sky && !Background && !Foreground && !Foundation;
  }
};

struct AreaSoilMixCheckData : ResponseData {
  int32_t Max = 0, Value = 0;  // maximum number of soil pieces, and how many can still be added

  void Describe(auto& field) { FIELDS(field, Max, Value); }
};
struct AreaSoilMixCheckCommand : Command<"area.soilmix.check", AreaSoilMixCheckData> {};

}  // namespace Halvo
