#pragma once
#include "game/core/records/SharedData.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

/// Returns whether a bonus with an end time ends within ten minutes or has already ended.
inline bool EndsSoon(const PresentchanceData& chance) {
  constexpr auto SOON = std::chrono::minutes(10);
  if (!chance.Term) return true;
  return VeskClock::TimeSpanFromNow(VeskClock::At(chance.Term->End)) <= SOON;
}
inline bool IsStockLow(const PresentchanceData& chance) { return chance.Stock < 100; }

inline std::string EndText(const PresentchanceData& chance, int fontSize) {
  return DateUtility::EndTerm(chance.Term ? chance.Term->End : 0, fontSize, "まで", false);
}

}  // namespace Halvo
