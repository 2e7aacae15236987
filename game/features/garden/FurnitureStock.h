#pragma once
#include <map>

#include "game/area/objects/FurnitureMetadata.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Furniture.h"

namespace Halvo {

/// Records of the player's furniture, as far as loaded, and how many of each piece can still be placed.
class FurnitureStock {
 public:
  using Item = std::shared_ptr<FurnitureData>;

  static constexpr int MAX_FURNITURE = 500;
  int FurnitureCapacity = 0;  // how many more pieces of furniture the garden can take
  /// Number of soils that can still be placed; null until the server has answered.
  std::shared_ptr<AreaSoilMixCheckData> SoilCapacity;
  bool HasOtherPortal = false;  // whether the garden has its single portal to other gardens
  std::map<std::string, FurnitureDescription> Descriptions;

  /// Resets all counts. `furniture`: number of pieces in the garden.
  void StartEditing(int furniture, bool hasOtherPortal);
  /// Sets how many soils the saved garden can still take. Soils that were placed since then are subtracted.
  void SetSoilCapacity(std::shared_ptr<AreaSoilMixCheckData> saved);

  /// Adds a page of the furniture list.
  void Add(const DataList<FurnitureData>& page);
  /// Adds a piece that was selected in the garden.
  void Add(const Item& item) { _items[item->Code] = item; }
  /// Removes all records. The counts of placed pieces stay.
  void ClearItems() { _items.clear(); }
  /// Returns null if the record wasn't loaded.
  Item Find(const std::string& code) const;

  /// Returns whether the garden uses this scenery now.
  bool IsSceneryInUse(const FurnitureData& scenery) const;
  /// Returns how many pieces of this kind can still be placed; 0 if the record wasn't loaded.
  int UsableCount(const std::string& code) const;
  /// Returns how many more soils, or pieces of furniture, the garden can take; 1 for soil while the limit is unknown.
  int RemainingCapacity(bool isSoil) const {
    return isSoil ? SoilCapacity ? SoilCapacity->Value : 1 : FurnitureCapacity;
  }
  /// Counts `count` more pieces of this kind as placed. `count` is negative if they were removed.
  void AddPlaced(const std::string& code, int count);
  /// Replaces the scenery in use by `scenery`, or removes `scenery` if the garden uses it. Returns the record of the
  /// scenery that was in use, or null.
  Item ToggleScenery(const Item& scenery);
  /// Updates the counts in the record.
  void UpdateCounts(FurnitureData& item) const;

 private:
  std::map<std::string, Item> _items;
  std::map<std::string, int> _put;              // placed minus removed since editing started, by code
  std::map<std::string, std::string> _scenery;  // scenery in use, by category
};

}  // namespace Halvo
