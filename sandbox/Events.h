#pragma once
#include "game/protocol/commands/Abundance.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Writes down the player's harvest boost, and how far its gauge is filled.
void FillGauge(Transaction& transaction, AbundanceData& gauge);
template <class T = AbundanceData> T GaugeOf(Transaction& transaction) {
  T gauge;
  FillGauge(transaction, gauge);
  return gauge;
}

/// Events that the world has now.
std::shared_ptr<AbundanceEventMagnificationData> DoubleHarvest(const Game& game);
std::shared_ptr<AbundanceDetailEventData> LongerBoosts(const Game& game);

}  // namespace Sandbox
