#include "game/ui/windows/Prices.h"

#include "engine/data/Resources.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

int Prices::Affordable(const UserStatusData& status, const PriceData& price, int limit) {
  const int cost = Cost(price);
  const int count = cost > 0 ? std::max(0, Balance(status, price)) / cost : 0;
  return limit < 0 ? count : std::min(count, limit);
}

void Prices::ShowSale(YRImage& badge, YRText& text, const PriceData& price) {
  constexpr int HIGH = 50;
  if (price.Rate < 1) return badge.Hide();
  badge.SetImage(Resources::Get<Sprite>(price.Rate >= HIGH ? "shop/sale-high" : "shop/sale-low"));
  badge.Show();
  text.SetText(StringUtility::join(price.Rate, "%\nOFF"));
}

void Prices::ShowSale(YRImage& badge, YRText& text, YRText& originalPrice, const PriceData& price) {
  ShowSale(badge, text, price);
  SetVisible(originalPrice, price.Rate >= 1);
  originalPrice.SetText(StringUtility::Digit3Separator(price.OriginalPrice));
  originalPrice.SetSize(originalPrice.TextPreferredWidth(),
                        originalPrice.Height());  // the line that strikes out the price is as wide as the text
}

void Prices::ShowTotal(YRText& text, YRBaseButton& buy, int cost, int count, int affordable) {
  text.SetText(StringUtility::Digit3Separator(count * cost));
  count >= 1 && count <= affordable ? buy.Enable() : buy.Disable();
}

void Prices::ShowPrice(YRText& text, const PriceData& price) {
  text.SetYRColor(price.Rate < 1 ? YRColor::Brown99784C : YRColor::PinkFF7C79);
  text.SetText(StringUtility::Digit3Separator(Cost(price)));
}

std::string Prices::LimitText(int limit) { return limit < 0 ? "" : StringUtility::join("あと", limit, "個購入可能"); }

std::string Prices::TermText(const std::shared_ptr<TermData>& term) {
  return term && term->End > 0 ? DateUtility::EndTerm(term->End, 8, "まで", true) : "";
}

}  // namespace Halvo
