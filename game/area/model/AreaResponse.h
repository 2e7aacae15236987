#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/model/GrowthTimestamps.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// Parsed form of the server's description of an area, with soils and furniture by cell.
struct AreaResponse {
  struct AreaSizeData {
    int32_t Width = 0, Depth = 0;
  };
  struct PlantData {
    std::string Code, Name;
    GrowthTimestamps Time;
    std::optional<int32_t> Water, Precious;
    bool Luck = false;
    std::optional<int64_t> LastWaterTime;
    OrderedMap<int64_t> Help;
  };
  struct SoilData {
    std::string Code;
    std::optional<PlantData> Plant;
    bool HasPlant() const { return Plant.has_value(); }
  };
  struct FurnitureData {
    std::string Code;
    Halvo::Direction Direction = Halvo::Direction::FrontLeft;
    int32_t Sequence = 0;
  };

  /// Throws std::invalid_argument if the plant has no times.
  static PlantData ReadPlant(const Halvo::PlantData& plant);

  AreaSizeData Size;
  Halvo::Portal Portal;
  std::shared_ptr<SkyData> Sky;
  std::shared_ptr<BackgroundData> Background;
  std::shared_ptr<ForegroundData> Foreground;
  std::shared_ptr<FoundationData> Foundation;
  OrderedMap<SoilData, Coordinate> Soils;
  OrderedMap<FurnitureData, Coordinate> Furnitures;

  AreaResponse() = default;
  /// Throws std::invalid_argument if the size, the portal or the times of a plant are missing, or if a cell's key is
  /// malformed or occurs twice.
  explicit AreaResponse(const AreaEnterAreaData& area);
};

}  // namespace Halvo
