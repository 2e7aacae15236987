#pragma once
#include "game/core/records/SharedData.h"

namespace Halvo {

/// What the player has got and the screen doesn't count yet: it waits for its screen, lies in the garden or flies to
/// its counter. What nobody holds any more has arrived, however its way has ended.
class PendingDrops {
 public:
  void Add(const DataList<DropData>& drops);
  void Remove(const DataList<DropData>& drops);
  /// How much of a type, which is "coin", "tesselCoin", "garden" or "stamina".
  int32_t AmountOf(std::string_view type) const;

 private:
  std::vector<std::weak_ptr<const DropData>> _drops;
};

}  // namespace Halvo
