#pragma once
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Drops that are part of the player's status, but not of the displayed counters yet: they wait, lie in the garden or
/// fly to their counter. A drop that is destroyed no longer counts.
class PendingDrops {
 public:
  void Add(const DataList<DropData>& drops);
  void Remove(const DataList<DropData>& drops);
  /// Returns the sum of the pending drops of a type: "coin", "tesselCoin", "garden" or "stamina".
  int32_t AmountOf(std::string_view type) const;

 private:
  std::vector<std::weak_ptr<const DropData>> _drops;
};

}  // namespace Halvo
