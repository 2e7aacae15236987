#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Edit mode of the player's own garden. Changes only affect the view; the model keeps the state of the server until
/// they are saved.
class AreaEdit final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  void StartEdit();
  void EndEdit();
  void CancelAllAvatarMove(bool isStartAreaEdit);
  void SelectFurniture(AreaObjectManipulator::SelectType type, const WeakRef<IFurniture>& furniture);
  bool IsEnabledOtherPortal() const { return View().OtherPortal.has_value(); }

  static std::vector<std::string> GetFurnitureHistory();
  static void AddFurnitureHistory(const std::string& code);

 private:
  using Item = std::shared_ptr<FurnitureData>;
  void Put(const Item& item, FurnitureDescription description);
  void PutScenery(const FurnitureData& item);
  void Prepare(const std::string& code, Direction direction, FurnitureDescription description);
  void ContinuousPutFurniture(int diffX, int diffY);
  bool AnyRemovePlant(bool isBulk) const;

  void StartBulkRemove();
  void DecideBulkRemove();
};

}  // namespace Halvo
