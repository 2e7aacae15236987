// Parts of the gacha's detail window.
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/gacha/GachaDetailWindow.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Grid

void GachaLazyGrid::Begin(BaseUIComponent& box, size_t count, int columns, Vec2 step, Maker make) {
  box.RemoveAllChildren();
  box.SetSize(float(columns) * step.x, std::ceil(float(count) / float(columns)) * step.y);
  _box = box;
  _made.assign(count, {});
  _columns = columns;
  _step = step;
  _make = std::move(make);
}

int GachaLazyGrid::Fill(float from, float to, int max) {
  const auto first = size_t(std::max(0.f, from / _step.y)) * size_t(_columns);
  const size_t last = std::min(_made.size(), size_t(std::max(0.f, std::ceil(to / _step.y))) * size_t(_columns));
  for (size_t i = first; i < last && max > 0; ++i) {
    if (_made[i]) continue;
    BaseUIComponent& piece = _make(i);
    piece.AddTo(*_box);
    piece.SetPosition(float(i % size_t(_columns)) * _step.x, -float(i / size_t(_columns)) * _step.y);
    _made[i] = piece;
    --max;
  }
  return max;
}

// ---- Probabilities

void GachaItemRate::UpdateData(const GachaItemData& item, const GachaItemRateData* rate) {
  static const std::map<std::string, const char*, std::less<>> RARITIES{
      {"rare", "レア"}, {"highRare", "ハイレア"}, {"superRare", "激レア"}};
  const auto percent = [](const std::string& text) { return text.empty() ? "-" : text + "%"; };
  const auto rarity = RARITIES.find(item.Rarity);
  const std::string prefix =
      rarity == RARITIES.end() ? "" : StringUtility::join("<color=#FF7C79>", rarity->second, "</color>：");
  _itemName->SetText(prefix + item.Name);
  _normalItemRate->SetText(rate ? percent(rate->Normal) : "-");
  _ensureItemRate->SetText(rate ? percent(rate->Ensure) : "-");
}

namespace {

/// Sums of the probabilities by rarity, in percent. Empty until an item with that rarity is added.
struct Totals {
  std::optional<double> SuperRare, HighRare, Rare;

  void Add(std::string_view rarity, const std::string& rate) {
    auto* const total = rarity == "superRare"  ? &SuperRare
                        : rarity == "highRare" ? &HighRare
                        : rarity == "rare"     ? &Rare
                                               : nullptr;
    const auto percent = ParseNumber<double>(rate);
    if (total && percent) *total = total->value_or(0) + *percent;
  }
  /// Formats a percentage with at most three decimals.
  static std::string Text(double percent) {
    std::string text = Format::F(percent, 3);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text + "%";
  }
};

const char* WordOf(const Totals& sure, const GachaListPaymentData* payment) {
  if (!payment) return sure.Rare ? "レア" : sure.HighRare ? "ハイレア" : sure.SuperRare ? "激レア" : "";
  const std::string& code = payment->BonusCode;
  return code == "superrare" ? "激レア" : code == "highrare" ? "ハイレア" : code == "rare" ? "レア" : "";
}

}  // namespace

std::string GachaRateTable::UpdateData(const std::shared_ptr<GachaListData>& gacha, bool isConsecutive) {
  constexpr Vec2 ROW{350, 17};
  constexpr float EDGE = 7;
  const auto rateOf = [isConsecutive](const GachaItemData& item) {
    return isConsecutive ? item.Single.get() : item.Double.get();
  };
  Totals normal, sure;
  bool hasSure = false;
  for (auto& item : gacha->Items) {
    const auto* const rate = rateOf(*item);
    if (!rate) continue;
    normal.Add(item->Rarity, rate->Normal);
    sure.Add(item->Rarity, rate->Ensure);
    hasSure |= !rate->Ensure.empty();
  }
  Rows.Begin(*_rateContainer, gacha->Items.size(), 1, ROW, [gacha, rateOf](size_t i) -> BaseUIComponent& {
    auto& row = UIComponentFactory::Make<GachaItemRate>("gacha/ItemRate");
    row.UpdateData(*gacha->Items[i], rateOf(*gacha->Items[i]));
    row.Host().Find("line")->SetActive(i > 0);  // lines appear only between rows
    return row;
  });
  SetSize(ROW.x, Top() + _rateContainer->Height() + EDGE);

  std::string text =
      StringUtility::join("<color=#557777>【 通常 】</color> 激レア : ", Totals::Text(normal.SuperRare.value_or(0)),
                          "  　ハイレア : ", Totals::Text(normal.HighRare.value_or(0)),
                          "  　レア : ", Totals::Text(normal.Rare.value_or(0)));
  const char* const rarity = hasSure ? WordOf(sure, isConsecutive ? gacha->ConsecutivePayment().get() : nullptr) : "";
  const std::string word = rarity + std::string("確定");
  _rateEnsureLabel->SetText(word);
  if (!hasSure) return text;
  text += "\n<color=#557777>【 " + word + " 】</color>";
  if (sure.SuperRare) text += " 激レア : " + Totals::Text(*sure.SuperRare);
  if (sure.HighRare) text += "  　ハイレア : " + Totals::Text(*sure.HighRare);
  if (sure.Rare) text += "  　レア : " + Totals::Text(*sure.Rare);
  return text;
}

// ---- Bonuses and prices

void GachaDetailBonusView::UpdateData(const GachaListData& gacha, WeakRef<ITextureLoader> loader) {
  const bool hasBonuses = !gacha.BonusList.empty(), hasPrices = GachaUtility::CheckPriceList(gacha.PriceList);
  _onItemBackground->Host().SetActive(hasBonuses);
  _onItemContainer->Host().SetActive(hasBonuses);
  _noItemBackground->Host().SetActive(!hasBonuses && gacha.CrystalCode.empty());
  _noItemEventBackground->Host().SetActive(!hasBonuses && !gacha.CrystalCode.empty());
  _priceContainer->Host().SetActive(hasPrices);
  if (hasPrices) ShowPrices(gacha);
  if (!hasBonuses) return;
  const float room = Width() - _onItemContainer->Width();
  _onItemContainer->SetPosition(hasPrices ? room : room / 2, _onItemContainer->Y());
  ShowBonuses(gacha, std::move(loader));
}

void GachaDetailBonusView::ShowPrices(const GachaListData& gacha) {
  _priceTextList->ResetAll();
  for (auto& step : gacha.PriceList) {
    auto& line = UIComponentFactory::Make<GachaBonusPrice>("gacha/BonusPrice");
    line.UpdateText(step->Count, step->Price);
    _priceTextList->AddCenter(line);
  }
  _priceTextList->Refresh();
}

/// Reduces the gaps if there are many bonuses.
void GachaDetailBonusView::ShowBonuses(const GachaListData& gacha, WeakRef<ITextureLoader> loader) {
  constexpr float APART = 16;
  float width = 0;
  _bonusItemList->ResetAll();
  for (auto& bonus : gacha.BonusList) {
    auto& item = UIComponentFactory::Make<GachaBonusItem>("gacha/BonusItem");
    item.SetPivot({0, 1});
    item.Initialize(loader, false);
    item.UpdateData(*bonus, gacha.PlayedCount, bonus != gacha.BonusList.front());
    item.OnClick([this, thing = bonus->BonusItem] { OnItemThumbnail(thing); });
    _bonusItemList->AddMiddle(item);
    width += item.Width();
  }
  const float gaps = float(gacha.BonusList.size()) - 1, room = _onItemContainer->Width() - width;
  _bonusItemList->SetPadding({.Paddings = {gaps > 0 ? std::min(APART, room / gaps) : 0}});
  _bonusItemList->Refresh();
  LayoutUtility::AlignCenter(*_bonusItemList, _onItemContainer->Width());
}

REGISTER_COMPONENT(GachaItemRate);
REGISTER_COMPONENT(GachaRateTable);
REGISTER_COMPONENT(GachaDetailBonusView);

}  // namespace Halvo
