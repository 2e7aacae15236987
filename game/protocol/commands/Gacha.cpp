#include "game/protocol/commands/Gacha.h"

namespace Halvo {
namespace {

std::shared_ptr<GachaListPaymentData> First(const DataList<GachaListPaymentData>& payments, auto fits) {
  const auto found = std::ranges::find_if(payments, [&](auto& payment) { return fits(payment->Times); });
  return found == payments.end() ? nullptr : *found;
}

}  // namespace

std::shared_ptr<GachaListPaymentData> GachaListData::SinglePayment() const {
  return First(Payment, [](int32_t times) { return times == 1; });
}

std::shared_ptr<GachaListPaymentData> GachaListData::ConsecutivePayment() const {
  return First(Payment, [](int32_t times) { return times > 1; });
}

GachaExchangeCommand GachaExchangeCommand::Of(const GachaListData& gacha, bool isConsecutive, bool useLune) {
  const auto payment = isConsecutive ? gacha.ConsecutivePayment() : gacha.SinglePayment();
  return {.GachaCode = gacha.GachaCode,
          .UseLune = useLune,
          .Time = payment ? payment->Times : 0,
          .Type = isConsecutive ? "normal" : "choice"};
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::GachaListData)
COMPILE_RECORD(Halvo::GachaItemData)
