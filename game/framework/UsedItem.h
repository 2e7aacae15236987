#pragma once
#include "game/framework/SceneCalls.h"
#include "game/protocol/commands/Items.h"

namespace Halvo {

/// Uses an item of the player and shows the effect in the garden. Belongs to no scene, since the bag may be closed
/// before the server answers.
class UsedItem final : SceneCalls {
 public:
  explicit UsedItem(IMainPresenter& main) : _main(main) {}

  static bool IsUsedAtOnce(std::string_view category);
  void Use(const UserItemData& item) const;

 private:
  using Reply = std::shared_ptr<UserItemUseData>;

  IMainPresenter& Main() const override { return *_main; }
  void Heal(const Reply& reply) const;
  void FillGauge(const Reply& reply) const;
  void RefuseGauge(const VeskClientException& why) const;

  WeakRef<IMainPresenter> _main;
};

}  // namespace Halvo
