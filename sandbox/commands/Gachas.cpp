// Gachas: one draw lets the player choose between two things, several at once bring as many.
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
  std::string Ensure;  // of the last draw

  void Describe(auto& field) { FIELDS(field, Times, Gems, OriginalGems, Runes, IsChoice, Ensure); }
};
struct GachaRow {
  std::string Code, Name, Label, Sample, Crystal;
  std::vector<PaymentRow> Payments;
  std::vector<int32_t> StepGems;    // what the first single draws cost
  OrderedMap<std::string> Bonuses;  // what comes with so many draws: a thing, or a rarity of which that one is sure
  int32_t Days = 0;                 // it is there for so long, then anew
  int32_t TargetMinutes = 0;        // after the first draw it stays for so long, for this player alone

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

// ---- how it is for this player now

int64_t PeriodOf(const GachaRow& gacha, int64_t now) { return gacha.Days > 0 ? SeasonAt(now, gacha.Days).Number : 0; }
int32_t PlayedOf(Transaction& deed, const GachaRow& gacha) {
  return deed.Read<GachaState>().In(PeriodOf(gacha, deed.Now), gacha.Code);
}

/// Of an offer for one player alone.
int64_t LengthOf(const Game& game, const GachaRow& gacha) { return game.Span(gacha.TargetMinutes * MINUTE); }

/// None: always. What began as an offer to beginners ends soon after their first draw, unless all get it again.
std::optional<int64_t> EndOf(Transaction& deed, const GachaRow& gacha) {
  if (gacha.Days > 0) return SeasonAt(deed.Now, gacha.Days).End;
  if (gacha.TargetMinutes == 0) return {};
  const int64_t* const own = deed.Read<GachaState>().Offers.Find(gacha.Code);
  const bool isNear = own && *own - deed.Now <= LengthOf(deed.World, gacha);  // else the clock was ahead
  const int64_t end = std::max(isNear ? *own : 0, deed.World.State.OfferEnd);
  return own || deed.Now < end ? std::optional(end) : std::nullopt;
}
bool IsThere(Transaction& deed, const GachaRow& gacha) {
  const auto& open = deed.Read<GachaState>().Open;
  if (open && open->Gacha == gacha.Code) return true;  // nobody loses the choice
  if (gacha.Label == "event" && !IsFairOpen(deed.World)) return false;
  const auto end = EndOf(deed, gacha);
  return !end || deed.Now < *end;
}
std::string LabelOf(Transaction& deed, const GachaRow& gacha) {
  return gacha.TargetMinutes > 0 && PlayedOf(deed, gacha) > 0 ? "target" : gacha.Label;
}

const GachaRow& FindGacha(Transaction& deed, const std::optional<std::string>& code) {
  const GachaRow* const gacha = Tables::Find(ReadTables<GachasRows>().Gachas, code.value_or(""));
  if (!gacha) throw Refused("gacha.notExist");
  if (!IsThere(deed, *gacha)) throw Refused("shop.termEnd");
  return *gacha;
}

int32_t PriceOf(Transaction& deed, const GachaRow& gacha, const PaymentRow& payment) {
  const auto played = size_t(PlayedOf(deed, gacha));
  return payment.Times == 1 && played < gacha.StepGems.size() ? gacha.StepGems[played] : payment.Gems;
}

// ---- records

int32_t NumberOf(const std::string& count) { return *ParseNumber<int32_t>(count); }

/// How clients call a rarity that is guaranteed.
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

/// The rarity of which the draw with this number is sure, or nothing.
std::string_view SureOf(const GachaRow& gacha, int32_t number) {
  const std::string* const bonus = gacha.Bonuses.Find(std::to_string(number));
  return bonus && Prizes::IsRarity(*bonus) ? *bonus : std::string_view();
}

/// For draws of one kind, by what some of them are sure of.
std::shared_ptr<GachaItemRateData> RateOf(const GachaRow& gacha, const Prizes::Prize& prize, std::string_view sure,
                                          bool isChoice) {
  const auto percent = [&](std::string_view sure) {
    const double chance = PrizesOf(gacha).ChanceOf(prize, sure);
    return Percent(isChoice ? chance * (2 - chance) : chance);  // on either side
  };
  auto rate = std::make_shared<GachaItemRateData>();
  rate->Normal = percent({});
  if (!sure.empty() && PrizesOf(gacha).ChanceOf(prize, sure) > 0) rate->Ensure = percent(sure);
  return rate;
}

void Fill(Transaction& deed, const GachaRow& gacha, const Prizes::Prize& prize, GachaItemData& item) {
  static_cast<BaseItemData&>(item) = *Gained(prize.Code, 1);
  item.Rarity = prize.Rarity;
  item.HasItem = Owned(deed, prize.Code) > 0;
  std::string_view sureAtOnce, sureStep;
  for (const PaymentRow& payment : gacha.Payments) sureAtOnce = Prizes::Better(sureAtOnce, payment.Ensure);
  for (auto& [count, bonus] : gacha.Bonuses) sureStep = Prizes::Better(sureStep, SureOf(gacha, NumberOf(count)));
  item.Single = RateOf(gacha, prize, sureAtOnce, false);
  item.Double = RateOf(gacha, prize, sureStep, true);
  item.CrystalCode = gacha.Crystal;
}

std::shared_ptr<GachaItemData> ToItem(Transaction& deed, const GachaRow& gacha, const Prizes::Prize& prize) {
  auto item = std::make_shared<GachaItemData>();
  Fill(deed, gacha, prize, *item);
  return item;
}

DataList<GachaItemData> AllItems(Transaction& deed, const GachaRow& gacha) {
  DataList<GachaItemData> items;
  for (const Prizes::Prize& prize : PrizesOf(gacha).List()) items.push_back(ToItem(deed, gacha, prize));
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
    bonus.BonusItem = Gained(code, 1);
  }
  return bonuses;
}

void ShowBalances(Transaction& deed, auto& reply) {
  reply.TesselCoin = std::make_shared<GachaListTesselCoinData>();
  reply.TesselCoin->Balance = deed.Read<Purse>().GemBalance();
  reply.Lune = deed.Read<Purse>().ShowRunes<GachaListLuneData>(deed.Now);
}

void Fill(Transaction& deed, const GachaRow& gacha, GachaListData& data) {
  constexpr std::string_view PICTURE = "gacha_listbanner";
  const int32_t played = PlayedOf(deed, gacha);
  data.Code = data.GachaCode = gacha.Code;
  data.Name = gacha.Name;
  data.BannerCode = std::string(PICTURE) + gacha.Code.substr(gacha.Code.find('_'));
  data.SampleCode = gacha.Sample;
  data.CrystalCode = gacha.Crystal;
  data.Label = LabelOf(deed, gacha);
  if (const auto end = EndOf(deed, gacha)) {
    data.Term = std::make_shared<TermData>();
    data.Term->End = double(*end);
  }
  for (const PaymentRow& row : gacha.Payments) {
    auto& payment = *data.Payment.emplace_back(std::make_shared<GachaListPaymentData>());
    payment.Price = PriceOf(deed, gacha, row);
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
  const auto& open = deed.Read<GachaState>().Open;
  data.HasSelectList = open && open->Gacha == gacha.Code;
  ShowBalances(deed, data);
}

std::shared_ptr<GachaListData> ToList(Transaction& deed, const GachaRow& gacha) {
  auto data = std::make_shared<GachaListData>();
  Fill(deed, gacha, *data);
  data->Items = AllItems(deed, gacha);
  return data;
}

GachaExchangeData ToDraw(Transaction& deed, const GachaRow& gacha, DataList<GachaItemData> drawn, bool usedRune) {
  GachaExchangeData reply;
  Fill(deed, gacha, reply);
  reply.Items = std::move(drawn);
  reply.NextItems = AllItems(deed, gacha);
  reply.UseLune = usedRune;
  return reply;
}

// ---- draws

/// What the player takes home. The best things bring a crystal too, if the gacha has one.
std::shared_ptr<GachaItemData> TakeHome(Transaction& deed, const GachaRow& gacha, const Prizes::Prize& prize) {
  Give(deed, prize.Code, 1);
  if (gacha.Crystal.empty() || (prize.Rarity != "highRare" && prize.Rarity != "superRare")) return nullptr;
  Give(deed, gacha.Crystal, 1);
  return Gained<GachaItemData>(gacha.Crystal, 1);
}

/// The last thing that comes on top between these counts of draws.
std::shared_ptr<GachaItemData> GiveBonuses(Transaction& deed, const GachaRow& gacha, int32_t before, int32_t played) {
  std::shared_ptr<GachaItemData> last;
  for (const auto& bonus : BonusesAfter(gacha, before)) {
    if (bonus->Count > played || bonus->Type != "item") continue;
    Give(deed, bonus->Code, bonus->Value);
    last = Gained<GachaItemData>(bonus->Code, bonus->Value);
  }
  return last;
}

/// What the player may still choose from. It stays when its gacha is over; without a gacha there is none.
struct OpenChoice {
  const GachaRow* Gacha = nullptr;
  std::vector<const Prizes::Prize*> Candidates;

  explicit OpenChoice(Transaction& deed) {
    const auto& open = deed.Read<GachaState>().Open;
    if (!open) return;
    Gacha = Tables::Find(ReadTables<GachasRows>().Gachas, open->Gacha);
    for (const std::string& code : open->Codes) {
      const Prizes::Prize* const prize = Gacha ? Tables::Find(PrizesOf(*Gacha).List(), code) : nullptr;
      if (!prize) Gacha = nullptr;
      Candidates.push_back(prize);
    }
  }
};

}  // namespace

void RemindOfChoice(Transaction& deed) {
  if (const OpenChoice open(deed); open.Gacha) CallForGacha(deed.World, open.Gacha->Code, deed.Code);
}

void CallForGacha(Game& game, const std::string& gacha, std::string_view player) {
  game.Push("call.request", R"({"command":"gacha.list","param":{"gachaCode":")" + gacha + "\"}}", player);
}

std::string NewestGachas(Transaction& deed) {
  std::string newest;
  for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
    if (gacha.Days == 0 || !IsThere(deed, gacha)) continue;
    newest += gacha.Code + "_" + std::to_string(PeriodOf(gacha, deed.Now)) + " ";
  }
  return newest;
}

COMMANDS(Gachas) {
  game.Add([](Transaction& deed, const GachaTopCommand&) {
    See(deed, "gacha", NewestGachas(deed));
    GachaTopData reply;
    for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
      if (IsThere(deed, gacha)) reply.List.push_back(ToList(deed, gacha));
    }
    ShowBalances(deed, reply);
    return reply;
  });
  game.Add(
      [](Transaction& deed, const GachaListCommand& asked) { return *ToList(deed, FindGacha(deed, asked.GachaCode)); });

  game.Add([](Transaction& deed, const TargetGachaCheckCommand&) {
    TargetGachaCheckData reply;
    for (const GachaRow& gacha : ReadTables<GachasRows>().Gachas) {
      const auto end = gacha.TargetMinutes > 0 ? EndOf(deed, gacha) : std::nullopt;
      if (!end || *end <= deed.Now) continue;
      auto& offer = *reply.List.emplace_back(std::make_shared<TargetGachaData>());
      offer.Code = gacha.Code;
      offer.Label = LabelOf(deed, gacha);
      offer.Expire = double(*end);
    }
    return reply;
  });

  game.Add([&](Transaction& deed, const GachaExchangeCommand& asked) {
    const GachaRow& gacha = FindGacha(deed, asked.GachaCode);
    const auto payment = std::ranges::find(gacha.Payments, asked.Time, &PaymentRow::Times);
    if (payment == gacha.Payments.end()) throw Refused("gacha.invalidParams");
    if (payment->IsChoice == asked.IsConsecutive()) throw Refused("gacha.invalidGachaType");
    if (asked.UseLune && payment->Runes == 0) throw Refused("gacha.disableLune");
    if (OpenChoice(deed).Gacha) throw Refused("gacha.existChoiceItems");

    Offer offer{.Kind = "gacha.buy", .Code = gacha.Code, .Name = gacha.Name, .End = EndOf(deed, gacha)};
    if (asked.UseLune) offer.Price["lune"] = payment->Runes;
    else offer.Price["tesselCoin"] = PriceOf(deed, gacha, *payment);
    Buy(deed, offer);

    GachaState& draws = deed.Change<GachaState>();
    const int32_t before = PlayedOf(deed, gacha), played = before + payment->Times;
    draws.Add(PeriodOf(gacha, deed.Now), gacha.Code, payment->Times);
    if (gacha.TargetMinutes > 0 && !draws.Offers.Has(gacha.Code)) {
      draws.Offers[gacha.Code] = deed.Now + LengthOf(game, gacha);
    }
    AddTaskProgress(deed, "gacha", gacha.Code, payment->Times);

    DataList<GachaItemData> drawn;
    std::vector<const Prizes::Prize*> prizes;
    for (int32_t number = before + 1; number <= played; ++number) {
      const std::string_view step = SureOf(gacha, number);
      const auto sure = number == played ? Prizes::Better(step, payment->Ensure) : step;
      for (int32_t side = payment->IsChoice ? 2 : 1; side > 0; --side) prizes.push_back(&PrizesOf(gacha).Draw(sure));
    }
    for (const Prizes::Prize* const prize : prizes) {
      drawn.push_back(ToItem(deed, gacha, *prize));
      if (!payment->IsChoice) TakeHome(deed, gacha, *prize);  // at once: who gets another one owns it already
    }
    if (payment->IsChoice) draws.Open = {gacha.Code, {prizes[0]->Code, prizes[1]->Code}, played, asked.UseLune};
    else GiveBonuses(deed, gacha, before, played);
    return ToDraw(deed, gacha, std::move(drawn), asked.UseLune);
  });

  game.Add([](Transaction& deed, const GachaSelectListCommand&) {
    const OpenChoice open(deed);
    if (!open.Gacha) throw Refused("gacha.noStatus");
    DataList<GachaItemData> drawn;
    for (const Prizes::Prize* const prize : open.Candidates) drawn.push_back(ToItem(deed, *open.Gacha, *prize));
    return ToDraw(deed, *open.Gacha, std::move(drawn), deed.Read<GachaState>().Open->UsedRune);
  });
  game.Add([](Transaction& deed, const GachaSelectCommand& asked) {
    const OpenChoice open(deed);
    if (!open.Gacha) throw Refused("gacha.noStatus");
    if (asked.Index < 0 || size_t(asked.Index) >= open.Candidates.size()) throw Refused("gacha.invalidParams");
    const Prizes::Prize& prize = *open.Candidates[size_t(asked.Index)];
    GachaSelectData reply;
    Fill(deed, *open.Gacha, prize, reply);
    reply.GachaCode = open.Gacha->Code;
    reply.IsNew = !reply.HasItem;
    const int32_t played = deed.Read<GachaState>().Open->Played;
    deed.Change<GachaState>().Open.reset();
    const auto crystal = TakeHome(deed, *open.Gacha, prize);
    const auto bonus = GiveBonuses(deed, *open.Gacha, played - 1, played);
    reply.CurrentBonus = bonus ? bonus : crystal;
    return reply;
  });
}

}  // namespace Sandbox
