#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/model/GrowthTimestamps.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

/// An area as the server describes it, by cell.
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

  /// Throws an invalid_argument if its times are missing.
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
  /// Throws an invalid_argument if size, portal or a plant's times are missing, or a cell is none or comes twice.
  explicit AreaResponse(const AreaEnterAreaData& area);
};

}  // namespace Halvo
