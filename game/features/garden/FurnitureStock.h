#pragma once
#include <map>

#include "game/area/objects/FurnitureMetadata.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Furniture.h"

namespace Halvo {

/// The furniture that the player owns, as far as it was asked for, and how much of it can still be put.
class FurnitureStock {
 public:
  using Item = std::shared_ptr<FurnitureData>;

  static constexpr int MAX_FURNITURE = 500;
  int FurnitureCapacity = 0;                           // how many pieces the garden can still take
  std::shared_ptr<AreaSoilMixCheckData> SoilCapacity;  // none: the server hasn't said yet
  bool HasOtherPortal = false;                         // there can be only one
  std::map<std::string, FurnitureDescription> Descriptions;

  /// The player begins to change the garden, or has ended it.
  void StartEditing(int furniture, bool hasOtherPortal);
  void StopEditing() { _put.clear(); }

  /// A page of the list.
  void Add(const DataList<FurnitureData>& page);
  /// One that stands in the garden.
  void Add(const Item& item) { _items[item->Code] = item; }
  /// What was asked for so far. How much was put still counts.
  void ClearItems() { _items.clear(); }
  /// Null if nobody has asked for it.
  Item Find(const std::string& code) const;

  /// The garden has it now.
  bool IsSceneryInUse(const FurnitureData& scenery) const;
  /// How many of them can still be put.
  int UsableCount(const std::string& code) const;
  /// Before the server has said how much soil there may be, one can try.
  int RemainingCapacity(bool isSoil) const {
    return isSoil ? SoilCapacity ? SoilCapacity->Value : 1 : FurnitureCapacity;
  }
  /// So many more of them stand in the garden.
  void AddPlaced(const std::string& code, int count);
  /// The garden takes it instead of what it had. What it has, chosen again, counts as unused. Returns the one before.
  Item ToggleScenery(const Item& scenery);
  /// Brings the numbers of the record up to date.
  void UpdateCounts(FurnitureData& item) const;

 private:
  std::map<std::string, Item> _items;
  std::map<std::string, int> _put;              // since the player began, less what was taken away
  std::map<std::string, std::string> _scenery;  // what the garden has, by category
};

}  // namespace Halvo
