#include "sandbox/Prizes.h"

#include "engine/base/Random.h"
#include "sandbox/Tables.h"

namespace Sandbox {
namespace {

struct PrizeRow {
  std::string Gacha, Rarity;
  std::vector<std::string> Codes;

  void Describe(auto& field) { FIELDS(field, Gacha, Rarity, Codes); }
};
struct PrizesRows {
  Amounts GachaRates;  // by rarity, the best one first
  std::vector<PrizeRow> GachaPrizes;

  void Describe(auto& field) { FIELDS(field, GachaRates, GachaPrizes); }
};

}  // namespace

Prizes::Prizes(std::string_view gacha, std::string_view ensured) {
  const PrizesRows& rows = ReadTables<PrizesRows>();
  const auto rank = [&](std::string_view rarity) {
    return std::ranges::find(rows.GachaRates, rarity, &Amounts::value_type::first) - rows.GachaRates.begin();
  };
  double all = 0, good = 0;  // a rarity that the gacha doesn't have leaves its part to the others
  for (const PrizeRow& row : rows.GachaPrizes) {
    if (row.Gacha != gacha) continue;
    const double rate = *rows.GachaRates.Find(row.Rarity);
    const bool isGood = !ensured.empty() && rank(row.Rarity) <= rank(ensured);
    all += rate;
    good += isGood ? rate : 0;
    for (const std::string& code : row.Codes) {
      const double part = rate / double(row.Codes.size());
      _prizes.push_back({code, row.Rarity, part, isGood ? part : 0});
    }
  }
  for (Prize& prize : _prizes) {
    prize.Chance /= all;
    if (good > 0) prize.Ensured /= good;
  }
  // It is the first of two, or comes after another one, which won't come again.
  const auto odds = [](const Prize& prize) { return prize.Chance < 1 ? prize.Chance / (1 - prize.Chance) : 0; };
  double sum = 0;
  for (const Prize& prize : _prizes) sum += odds(prize);
  for (Prize& prize : _prizes) prize.Offered = prize.Chance * (1 + sum - odds(prize));
}

const Prizes::Prize& Prizes::Draw(bool isEnsured) const {
  constexpr int64_t STEPS = 1'000'000'000;
  double at = double(Engine::Random::Between(0, STEPS - 1)) / double(STEPS);
  const Prize* last = nullptr;
  for (const Prize& prize : _prizes) {
    const double chance = isEnsured ? prize.Ensured : prize.Chance;
    if (chance <= 0) continue;
    last = &prize;
    if (at < chance) break;
    at -= chance;
  }
  return *last;
}

std::pair<const Prizes::Prize*, const Prizes::Prize*> Prizes::DrawTwo() const {
  const Prize *const left = &Draw(), *right = &Draw();
  while (right == left && _prizes.size() > 1) right = &Draw();
  return {left, right};
}

}  // namespace Sandbox
