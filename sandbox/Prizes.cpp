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
  Amounts GachaRates;  // probabilities by rarity, the best rarity first
  std::vector<PrizeRow> GachaPrizes;

  void Describe(auto& field) { FIELDS(field, GachaRates, GachaPrizes); }
};

/// Returns the position of a rarity; 0 is the best one. Unknown rarities come last.
int64_t PlaceOf(std::string_view rarity) {
  const Amounts& rates = ReadTables<PrizesRows>().GachaRates;
  return std::ranges::find(rates, rarity, &Amounts::value_type::first) - rates.begin();
}

}  // namespace

Prizes::Prizes(std::string_view gacha) {
  const PrizesRows& rows = ReadTables<PrizesRows>();
  for (const PrizeRow& row : rows.GachaPrizes) {
    if (row.Gacha != gacha) continue;
    const double share = double(*rows.GachaRates.Find(row.Rarity)) / double(row.Codes.size());
    for (const std::string& code : row.Codes) _prizes.push_back({code, row.Rarity, share});
  }
}

bool Prizes::IsRarity(std::string_view word) { return ReadTables<PrizesRows>().GachaRates.Has(word); }

std::string_view Prizes::BetterRarity(std::string_view one, std::string_view other) {
  return PlaceOf(other) < PlaceOf(one) ? other : one;
}

double Prizes::ChanceOf(const Prize& prize, std::string_view sure) const {
  const int64_t worst = PlaceOf(sure);
  if (PlaceOf(prize.Rarity) > worst) return 0;
  double all = 0;  // missing rarities leave their share to the others
  for (const Prize& one : _prizes) all += PlaceOf(one.Rarity) <= worst ? one.Share : 0;
  return prize.Share / all;
}

const Prizes::Prize& Prizes::Draw(std::string_view sure) const {
  constexpr int64_t STEPS = 1'000'000'000;
  double at = double(Engine::Random::Between(0, STEPS - 1)) / double(STEPS);
  const Prize* last = nullptr;
  for (const Prize& prize : _prizes) {
    const double chance = ChanceOf(prize, sure);
    if (chance <= 0) continue;
    last = &prize;
    if (at < chance) break;
    at -= chance;
  }
  return *last;
}

}  // namespace Sandbox
