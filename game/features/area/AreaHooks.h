#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/CutScenes.h"
#include "game/protocol/commands/Recipes.h"

namespace Halvo {

/// What the features over the garden ask of it: close-ups, locks, and the results of cooking and crafting.
class AreaHooks final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  /// Before the player has come so far.
  bool IsEventLock() const;
  void SymblZoomOutMotion(Vec3 addCameraPos, float addDuration);
  /// The cell from which one can work on a piece that makes things. None if the own avatar can't get there.
  std::optional<Vec3> GetReachableProductionFurnitureFrontCoord(Coordinate coord) const;

 private:
  void AbundanceUpdate(const std::string& areaId);
  void OnSelectProductionFurniture(const ProductionType* wanted, const std::string& questType, const std::string& type,
                                   const std::string& code);
  void OnAreaMake(const std::shared_ptr<AreaMakeData>& made, uint64_t furnitureId);
  void ShowRarity(const AreaMakeData& made, const WeakRef<AreaAvatarView>& avatar);
};

}  // namespace Halvo
