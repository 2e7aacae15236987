// Gachas. A single draw lets the player choose between two items; a draw of ten gives all of them.
#include "game/protocol/commands/Gacha.h"

#include "engine/base/Format.h"
#include "sandbox/Fair.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Prizes.h"
#include "sandbox/Rewards.h"
#include "sandbox/Shops.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/GachaState.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

struct PaymentRow {
  int32_t Times = 1, Gems = 0, OriginalGems = 0, Runes = 0;
  bool IsChoice = false;
  std::string Ensure;  // rarity that is guaranteed for the last draw

  void Describe(auto& field) { FIELDS(field, Times, Gems, OriginalGems, Runes, IsChoice, Ensure); }
};
struct GachaRow {
  std::string Code, Name, Label, Sample, Crystal;
  std::vector<PaymentRow> Payments;
  std::vector<int32_t> StepGems;    // prices of the first single draws
  OrderedMap<std::string> Bonuses;  // prizes by number of draws: an item, or a rarity that is guaranteed for that draw
  int32_t Days = 0;                 // length of the period after which the gacha starts again; 0: permanent
  int32_t TargetMinutes = 0;        // how long the gacha remains for a player after the first draw; 0: always

  void Describe(auto& field) {
    FIELDS(field, Code, Name, Label, Sample, Crystal, Payments, StepGems, Bonuses, Days, TargetMinutes);
  }
};
struct GachasRows {
  std::vector<GachaRow> Gachas;

  void Describe(auto& field) { FIELDS(field, Gachas); }
};

const Prizes& PrizesOf(const GachaRow& gacha) {
  static const OrderedMap<Prizes> all = [] {
    OrderedMap<Prizes> all;
    for (const GachaRow& row : ReadTables<GachasRows>().Gachas) all[row.Code] = Prizes(row.Code);
    return all;
  }();
  return *all.Find(gacha.Code);
}

// ---- State for the player

int64_t PeriodOf(const GachaRow& gacha, int64_t now) { return gacha.Days > 0 ? SeasonAt(now, gacha.Days).Number : 0; }
int32_t PlayedOf(Transaction& transaction, const GachaRow& gacha) {
  return transaction.Read<GachaState>().In(PeriodOf(gacha, transaction.Now), gacha.Code);
}

/// Returns the length of an offer for a single player.
int64_t LengthOf(const Game& game, const GachaRow& gacha) { return game.ScaledDuration(gacha.TargetMinutes * MINUTE); }

/// Returns the end of the gacha, or nothing if it is permanent. Offers for beginners end soon after the first draw,
/// unless the world offers them to all players.
std::optional<int64_t> EndOf(Transaction& transaction, const GachaRow& gacha) {
  if (gacha.Days > 0) return SeasonAt(transaction.Now, gacha.Days).End;
  if (gacha.TargetMinutes == 0) return {};
  const int64_t* const own = transaction.Read<GachaState>().Offers.Find(gacha.Code);
  // Later ends were set while the clock was ahead.
  const bool isNear = own && *own - transaction.Now <= LengthOf(transaction.World, gacha);
  const int64_t end = std::max(isNear ? *own : 0, transaction.World.State.OfferEnd);
  return own || transaction.Now < end ? std::optional(end) : std::nullopt;
}
bool IsThere(Transaction& transaction, const GachaRow& gacha) {
  const auto& open = transaction.Read<GachaState>().Open;
  if (open && open->Gacha == gacha.Code) return true;  // keeps the open choice
  if (gacha.Label == "event" && !IsFairOpen(transaction.World)) return false;
  const auto end = EndOf(transaction, gacha);
  return !end || transaction.Now < *end;
}
std::string LabelOf(Transaction& transaction, const GachaRow& gacha) {
  return gacha.TargetMinutes > 0 && PlayedOf(transaction, gacha) > 0 ? "target" : gacha.Label;
}

const GachaRow& FindGacha(Transaction& transaction, const std::optional<std::string>& code) {
  const GachaRow* const gacha = Tables::Find(ReadTables<GachasRows>().Gachas, code.value_or(""));
  if (!gacha) throw Refused("gacha.notExist");
  if (!IsThere(transaction, *gacha)) throw Refused("shop.termEnd");
  return *gacha;
}

int32_t PriceOf(Transaction& transaction, const GachaRow& gacha, const PaymentRow& payment) {
  const auto played = size_t(PlayedOf(transaction, gacha));
  return payment.Times == 1 && played < gacha.StepGems.size() ? gacha.StepGems[played] : payment.Gems;
}

// ---- Replies

int32_t NumberOf(const std::string& count) { return *ParseNumber<int32_t>(count); }

/// Converts a rarity to the spelling that clients expect for guarantees.
std::string AsGuarantee(std::string rarity) {
  for (char& letter : rarity) letter = char(std::tolower(letter));
  return rarity;
}

std::string Percent(double chance) {
  std::string text = Format::Fixed(100 * chance, 3);
  while (text.back() == '0') text.pop_back();
  if (text.back() == '.') text.pop_back();
  return text;
}

/// Returns the rarity that is guaranteed for this draw, or an empty string.
std::string_view SureOf(const GachaRow& gacha, int32_t number) {
  const std::string* const bonus = gacha.Bonuses.Find(std::to_string(number));
  return bonus && Prizes::IsRarity(*bonus) ? *bonus : std::string_view();
}

/// Returns an item's probability. `sure`: rarity of the guaranteed draws. `isChoice`: the player chooses from two
/// items.
std::shared_ptr<GachaItemRateData> RateOf(const GachaRow& gacha, const Prizes::Prize& prize, std::string_view sure,
                                          bool isChoice) {
  const auto percent = [&](std::string_view sure) {
    const double chance = PrizesOf(gacha).ChanceOf(prize, sure);
    return Percent(isChoice ? chance * (2 - chance) : chance);  // chance that at least one of two items is this one
  };
  auto rate = std::make_shared<GachaItemRateData>();
  rate->Normal = percent({});
  if (!sure.empty() && PrizesOf(gacha).ChanceOf(prize, sure) > 0) rate->Ensure = percent(sure);
  return rate;
}

void Fill(Transaction& transaction, const GachaRow& gacha, const Prizes::Prize& prize, GachaItemData& item) {
  static_cast<BaseItemData&>(item) = *MakeReward(prize.Code, 1);
  item.Rarity = prize.Rarity;
  item.HasItem = Owned(transaction, prize.Code) > 0;
  std::string_view sureAtOnce, sureStep;
  for (const PaymentRow& payment : gacha.Payments) sureAtOnce = Prizes::BetterRarity(sureAtOnce, payment.Ensure);
  for (auto& [count, bonus] : gacha.Bonuses) sureStep = Prizes::BetterRarity(sureStep, SureOf(gacha, NumberOf(count)));
  item.Single = RateOf(gacha, prize, sureAtOnce, false);
  item.Double = RateOf(gacha, prize, sureStep, true);
  item.CrystalCode = gacha.Crystal;
}

std::shared_ptr<GachaItemData> ToItem(Transaction& transaction, const GachaRow& gacha, const Prizes::Prize& prize) {
  auto item = std::make_shared<GachaItemData>();
  Fill(transaction, gacha, prize, *item);
  return item;
}

DataList<GachaItemData> AllItems(Transaction& transaction, const GachaRow& gacha) {
  DataList<GachaItemData> items;
  for (const Prizes::Prize& prize : PrizesOf(gacha).List()) items.push_back(ToItem(transaction, gacha, prize));
  return items;
}

DataList<GachaBonusRewardData> BonusesAfter(const GachaRow& gacha, int32_t played) {
  DataList<GachaBonusRewardData> bonuses;
  for (auto& [count, code] : gacha.Bonuses) {
    if (NumberOf(count) <= played) continue;
    auto& bonus = *bonuses.emplace_back(std::make_shared<GachaBonusRewardData>());
    bonus.Count = NumberOf(count);
    if (Prizes::IsRarity(code)) {
      bonus.Type = "ensure";
      bonus.Code = AsGuarantee(code);
      continue;
    }
    bonus.Type = "item";
    bonus.Code = code;
    bonus.Value = 1;
    bonus.BonusItem = MakeReward(code, 1);
  }
  return bonuses;
}

void ShowBalances(Transaction& transaction, auto& reply) {
  reply.TesselCoin = std::make_shared<GachaListTesselCoinData>();
  reply.TesselCoin->Balance = transaction.Read<Purse>().GemBalance();
  reply.Lune = transaction.Read<Purse>().ShowRunes<GachaListLuneData>(transaction.Now);
}

void Fill(Transaction& transaction, const GachaRow& gacha, GachaListData& data) {
  constexpr std::string_view PICTURE = "gacha_listbanner";
  const int32_t played = PlayedOf(transaction, gacha);
  data.Code = data.GachaCode = gacha.Code;
  data.Name = gacha.Name;
  data.BannerCode = std::string(PICTURE) + gacha.Code.substr(gacha.Code.find('_'));
  data.SampleCode = gacha.Sample;
  data.CrystalCode = gacha.Crystal;
  data.Label = LabelOf(transaction, gacha);
  if (const auto end = EndOf(transaction, gacha)) {
    data.Term = std::make_shared<TermData>();
    data.Term->End = double(*end);
  }
  for (const PaymentRow& row : gacha.Payments) {
    auto& payment = *data.Payment.emplace_back(std::make_shared<GachaListPaymentData>());
    payment.Price = PriceOf(transaction, gacha, row);
    payment.OriginalPrice = std::max(row.OriginalGems, row.Gems);
    payment.IsEnableLune = row.Runes > 0;
    payment.IsChoice = row.IsChoice;
    payment.Times = row.Times;
    if (row.Ensure.empty()) continue;
    payment.BonusType = "ensure";
    payment.BonusCode = AsGuarantee(row.Ensure);
  }
  data.PlayedCount = played;
  data.NextBonus = BonusesAfter(gacha, played);
  data.BonusList = BonusesAfter(gacha, 0);
  for (const int32_t price : gacha.StepGems) {
    auto& step = *data.PriceList.emplace_back(std::make_shared<GachaBonusPriceData>());
    step.Price = price;
    step.Count = int32_t(data.PriceList.size());
  }
  const auto& open = transaction.Read<GachaState>().Open;
  data.HasSelectList = open && open->Gacha == gacha.Code;
  ShowBalances(transaction, data);
}

std::shared_ptr<GachaListData> ToList(Transaction& transaction, const GachaRow& gacha) {
  auto data = std::make_shared<GachaListData>();
  Fill(transaction, gacha, *data);
  data->Items = AllItems(transaction, gacha);
  return data;
}

GachaExchangeData ToDraw(Transaction& transaction, const GachaRow& gacha, DataList<GachaItemData> drawn,
                         bool usedRune) {
  GachaExchangeData reply;
  Fill(transaction, gacha, reply);
  reply.Items = std::move(drawn);
  reply.NextItems = AllItems(transaction, gacha);
  reply.UseLune = usedRune;
  return reply;
}

// ---- Draws

/// Gives the player an item. The best rarities also bring the gacha's crystal, which is returned; otherwise returns
/// null.
std::shared_ptr<GachaItemData> TakeHome(Transaction& transaction, const GachaRow& gacha, const Prizes::Prize& prize) {
  Give(transaction, prize.Code, 1);
  if (gacha.Crystal.empty() || (prize.Rarity != "highRare" && prize.Rarity != "superRare")) return nullptr;
  Give(transaction, gacha.Crystal, 1);
  return MakeReward<GachaItemData>(gacha.Crystal, 1);
}

/// Gives the bonus items for the draws from `before` to `played`. Returns the last one, or null.
std::shared_ptr<GachaItemData> GiveBonuses(Transaction& transaction, const GachaRow& gacha, int32_t before,
                                           int32_t played) {
  std::shared_ptr<GachaItemData> last;
  for (const auto& bonus : BonusesAfter(gacha, before)) {
    if (bonus->Count > played || bonus->Type != "item") continue;
    Give(transaction, bonus->Code, bonus->Value);
    last = MakeReward<GachaItemData>(bonus->Code, bonus->Value);
  }
  return last;
}

/// Draws one prize. The guarantee of the payment adds to that of the draw's number.
const Prizes::Prize& DrawPrize(const GachaRow& gacha, int32_t number, std::string_view ensure) {
  return PrizesOf(gacha).Draw(Prizes::BetterRarity(SureOf(gacha, number), ensure));
}

/// The prizes from which the player still has to choose one. The choice stays open after its gacha has ended. Prizes
/// that the gacha no longer contains are left out; if none remains, two new ones are drawn.
struct OpenChoice {
  const GachaRow* Gacha = nullptr;  // null: there is nothing to choose
  std::vector<const Prizes::Prize*> Candidates;

  explicit OpenChoice(Transaction& transaction) {
    const auto& open = transaction.Read<GachaState>().Open;
    if (!open) return;
    Gacha = Tables::Find(ReadTables<GachasRows>().Gachas, open->Gacha);
    if (!Gacha) return;
    for (const std::string& code : open->Codes) {
      if (const Prizes::Prize* const prize = Tables::Find(PrizesOf(*Gacha).List(), code)) Candidates.push_back(prize);
    }
    if (!Candidates.empty()) return;
    const auto payment = std::ranges::find(Gacha->Payments, true, &PaymentRow::IsChoice);
    const std::string_view ensure = payment == Gacha->Payments.end() ? std::string_view() : payment->Ensure;
    for (int32_t i = 0; i < 2; ++i) Candidates.push_back(&DrawPrize(*Gacha, open->Played, ensure));
    transaction.Change<GachaState>().Open->Codes = {Candidates[0]->Code, Candidates[1]->Code};
  }
};

}  // namespace

void PushOpenChoice(Transaction& transaction) {
  if (const OpenChoice open(transaction); open.Gacha)
    PushGachaOffer(transaction.World, open.Gacha->Code, transaction.Code);
}

void PushGachaOffer(Game& game, const std::string& gacha, std::string_view player) {
  game.Push("call.request", R"({"command":"gacha.list","param":{"gachaCode":")" + gacha + "\"}}", player);
}

std::string NewestGachas(Transaction& transaction) {
  std::string newest;
  for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
    if (gacha.Days == 0 || !IsThere(transaction, gacha)) continue;
    newest += gacha.Code + "_" + std::to_string(PeriodOf(gacha, transaction.Now)) + " ";
  }
  return newest;
}

COMMANDS(Gachas) {
  game.Add([](Transaction& transaction, const GachaTopCommand&) {
    MarkBadgeSeen(transaction, "gacha", NewestGachas(transaction));
    GachaTopData reply;
    for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
      if (IsThere(transaction, gacha)) reply.List.push_back(ToList(transaction, gacha));
    }
    ShowBalances(transaction, reply);
    return reply;
  });
  game.Add([](Transaction& transaction, const GachaListCommand& command) {
    return *ToList(transaction, FindGacha(transaction, command.GachaCode));
  });

  game.Add([](Transaction& transaction, const TargetGachaCheckCommand&) {
    TargetGachaCheckData reply;
    for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
      const auto end = gacha.TargetMinutes > 0 ? EndOf(transaction, gacha) : std::nullopt;
      if (!end || *end <= transaction.Now) continue;
      auto& offer = *reply.List.emplace_back(std::make_shared<TargetGachaData>());
      offer.Code = gacha.Code;
      offer.Label = LabelOf(transaction, gacha);
      offer.Expire = double(*end);
    }
    return reply;
  });

  game.Add([&](Transaction& transaction, const GachaExchangeCommand& command) {
    const GachaRow& gacha = FindGacha(transaction, command.GachaCode);
    const auto payment = std::ranges::find(gacha.Payments, command.Time, &PaymentRow::Times);
    if (payment == gacha.Payments.end()) throw Refused("gacha.invalidParams");
    if (payment->IsChoice == command.IsConsecutive()) throw Refused("gacha.invalidGachaType");
    if (command.UseLune && payment->Runes == 0) throw Refused("gacha.disableLune");
    if (OpenChoice(transaction).Gacha) throw Refused("gacha.existChoiceItems");

    Offer offer{.Kind = "gacha.buy", .Code = gacha.Code, .Name = gacha.Name, .End = EndOf(transaction, gacha)};
    if (command.UseLune) offer.Price["lune"] = payment->Runes;
    else offer.Price["tesselCoin"] = PriceOf(transaction, gacha, *payment);
    Buy(transaction, offer);

    GachaState& draws = transaction.Change<GachaState>();
    const int32_t before = PlayedOf(transaction, gacha), played = before + payment->Times;
    draws.Add(PeriodOf(gacha, transaction.Now), gacha.Code, payment->Times);
    if (gacha.TargetMinutes > 0 && !draws.Offers.Has(gacha.Code)) {
      draws.Offers[gacha.Code] = transaction.Now + LengthOf(game, gacha);
    }
    AddTaskProgress(transaction, "gacha", gacha.Code, payment->Times);

    DataList<GachaItemData> drawn;
    std::vector<const Prizes::Prize*> prizes;
    for (int32_t number = before + 1; number <= played; ++number) {
      const std::string_view ensure = number == played ? payment->Ensure : std::string_view();
      for (int32_t i = 0; i < (payment->IsChoice ? 2 : 1); ++i) prizes.push_back(&DrawPrize(gacha, number, ensure));
    }
    for (const Prizes::Prize* const prize : prizes) {
      drawn.push_back(ToItem(transaction, gacha, *prize));
      // Gives the prize at once, so that a second one of the same kind counts as owned.
      if (!payment->IsChoice) TakeHome(transaction, gacha, *prize);
    }
    if (payment->IsChoice) draws.Open = {gacha.Code, {prizes[0]->Code, prizes[1]->Code}, played, command.UseLune};
    else GiveBonuses(transaction, gacha, before, played);
    return ToDraw(transaction, gacha, std::move(drawn), command.UseLune);
  });

  game.Add([](Transaction& transaction, const GachaSelectListCommand&) {
    const OpenChoice open(transaction);
    if (!open.Gacha) throw Refused("gacha.noStatus");
    DataList<GachaItemData> drawn;
    for (const Prizes::Prize* const prize : open.Candidates) drawn.push_back(ToItem(transaction, *open.Gacha, *prize));
    return ToDraw(transaction, *open.Gacha, std::move(drawn), transaction.Read<GachaState>().Open->UsedRune);
  });
  game.Add([](Transaction& transaction, const GachaSelectCommand& command) {
    const OpenChoice open(transaction);
    if (!open.Gacha) throw Refused("gacha.noStatus");
    if (command.Index < 0 || size_t(command.Index) >= open.Candidates.size()) throw Refused("gacha.invalidParams");
    const Prizes::Prize& prize = *open.Candidates[size_t(command.Index)];
    GachaSelectData reply;
    Fill(transaction, *open.Gacha, prize, reply);
    reply.GachaCode = open.Gacha->Code;
    reply.IsNew = !reply.HasItem;
    const int32_t played = transaction.Read<GachaState>().Open->Played;
    transaction.Change<GachaState>().Open.reset();
    const auto crystal = TakeHome(transaction, *open.Gacha, prize);
    const auto bonus = GiveBonuses(transaction, *open.Gacha, played - 1, played);
    reply.CurrentBonus = bonus ? bonus : crystal;
    return reply;
  });
}

}  // namespace Sandbox
