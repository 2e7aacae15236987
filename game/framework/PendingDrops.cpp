#include "game/framework/PendingDrops.h"

namespace Halvo {

void PendingDrops::Add(const DataList<DropData>& drops) {
  constexpr std::string_view COUNTED[]{"coin", "tesselCoin", "garden", "stamina"};
  std::erase_if(_drops, [](auto& drop) { return drop.expired(); });
  for (auto& drop : drops) {
    if (drop && std::ranges::find(COUNTED, drop->Type) != std::end(COUNTED)) _drops.push_back(drop);
  }
}

void PendingDrops::Remove(const DataList<DropData>& drops) {
  std::erase_if(_drops, [&](auto& drop) { return std::ranges::find(drops, drop.lock()) != drops.end(); });
}

int32_t PendingDrops::AmountOf(std::string_view type) const {
  int32_t sum = 0;
  for (auto& held : _drops) {
    const auto drop = held.lock();
    if (drop && drop->Type == type) sum += drop->Value;
  }
  return sum;
}

}  // namespace Halvo
