#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Recipes.h"

namespace Halvo {

/// Furniture for cooking and crafting: the way there and the animations of all players.
class AreaProduction final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);
  /// Returns the cell from which the own avatar can use this furniture, or nullopt if it can't get there.
  std::optional<Vec3> GetReachableProductionFurnitureFrontCoord(Coordinate coord) const;

 private:
  void OnSelectProductionFurniture(const ProductionType* wanted, const std::string& questType, const std::string& type,
                                   const std::string& code);
  void OnAreaMake(const std::shared_ptr<AreaMakeData>& made, uint64_t furnitureId);
  void ShowRarity(const AreaMakeData& made, const WeakRef<AreaAvatarView>& avatar);
};

}  // namespace Halvo
