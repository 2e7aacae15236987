#include "game/protocol/commands/Payment.h"

#include <cmath>

#include "game/core/services/VeskClock.h"

namespace Halvo {

int64_t PaymentProductData::AdditionalRate() const {
  if (PaidAmount <= 0) return 0;
  return int64_t(std::nearbyint(float(BonusAmount()) / float(PaidAmount) * 100));  // rounds halves to even
}

std::string PaymentProductData::EndTerm() const {
  return Term && Term->End >= 1 ? DateUtility::EndTerm(Term->End, 8, "まで", true) : "";
}

}  // namespace Halvo
