#pragma once
#include "game/protocol/commands/Abundance.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Fills in the state of the player's harvest boost and its gauge.
void FillGauge(Transaction& transaction, AbundanceData& gauge);
template <class T = AbundanceData> T GaugeOf(Transaction& transaction) {
  T gauge;
  FillGauge(transaction, gauge);
  return gauge;
}

// Return the data of an event: doubled harvests, or longer harvest boosts.
std::shared_ptr<AbundanceEventMagnificationData> DoubleHarvest(const Game& game);
std::shared_ptr<AbundanceDetailEventData> LongerBoosts(const Game& game);

}  // namespace Sandbox
