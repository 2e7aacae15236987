#pragma once
#include "game/protocol/records/AreaData.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Size, sceneries and furniture of an area.
struct Garden {
  static constexpr std::string_view KIND = "land", MISSING = "area.noArea";
  static constexpr std::string_view PORTAL = "furniture_portal_garden";
  static constexpr size_t MAX_PIECES = 500;  // maximum number of pieces besides the entrance

  struct Piece {
    std::string Code;
    Halvo::Direction Direction = Halvo::Direction::FrontLeft;
    int32_t Sequence = 0;

    void Describe(auto& field) { FIELDS(field, Code, Direction, Sequence); }
  };
  int32_t Width = 0, Depth = 0;
  std::string Sky, Background, Foreground, Foundation;
  OrderedMap<Piece> Pieces;  // pieces by cell
  int32_t LastSequence = 0;

  Garden() = default;
  explicit Garden(const PlaceRow& row);
  void Describe(auto& field) {
    FIELDS(field, Width, Depth, Sky, Background, Foreground, Foundation, Pieces, LastSequence);
  }

  /// Places a new piece. Refuses the command if another one has this cell as its origin.
  void Put(Coordinate at, std::string code, Direction direction);
  /// Refuses gardens in which pieces overlap, lie outside or block the entrance, and those with too many pieces.
  void Check(const OrderedMap<std::shared_ptr<AreaEnterSoilData>>& soils) const;
  int32_t CountOf(std::string_view code) const;
  bool HasScenery(std::string_view scenery) const {
    return scenery == Sky || scenery == Background || scenery == Foreground || scenery == Foundation;
  }
  AreaPortalData Entry() const;
};

/// Soils of a garden, with their plants.
struct GardenSoils {
  static constexpr std::string_view KIND = "field";
  OrderedMap<std::shared_ptr<AreaEnterSoilData>> Soils;  // soils by cell

  GardenSoils() = default;
  GardenSoils(const PlaceRow& row, int64_t now, double hurry);
  void Describe(auto& field) { FIELDS(field, Soils); }

  bool SetBack(int64_t now);
  PlantData* PlantAt(std::string_view cell) const;
  int32_t CountOf(std::string_view code) const;
  static constexpr int32_t MaxSoils(int32_t level) { return 10 + 2 * level; }
};

/// Returns a plant that is sown now.
std::shared_ptr<PlantData> MakePlant(const PlantRow& row, int64_t now, double hurry);

constexpr int32_t FULL_WATER = 3;

/// Returns null if the helper may water the plant, or the key of the error.
const char* HelpRefusal(const PlantData* plant, const std::string& helper, int64_t now);

std::shared_ptr<AreaEnterAreaData> ToRecord(const Garden& garden, const GardenSoils& field);

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Garden)
COMPILED_JSON(Sandbox::GardenSoils)
