#include "game/protocol/commands/ArchivedEvents.h"

#include "game/core/services/VeskClock.h"

namespace Halvo {

bool ArchiveConditionSaleData::ExistSale() const {
  return std::ranges::any_of(
      List, [](auto& offer) { return offer->Price && offer->Price->TesselCoin < offer->Price->OriginalPrice; });
}

bool ArchiveConditionSaleData::ExpireSale() const {
  return Term && Term->End > 0 && Term->End < double(Time::ToMilliseconds(VeskClock::UtcNow()));
}

std::string ArchiveConditionGetData::DisplayTitle() const {
  std::string title = Title;
  std::erase_if(title, [](char c) { return c == '\r' || c == '\n'; });
  return "【 " + title + " 】";
}

}  // namespace Halvo
