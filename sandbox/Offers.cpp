#include "sandbox/Offers.h"

#include "game/core/names/Amounts.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Purchases.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr const char* GEMS = "tesselCoin";

int32_t CountIn(const Belongings& belongings, std::string_view code) {
  const Belongings::Entry* const entry = belongings.List.Find(code);
  return entry ? entry->Count : 0;
}

bool IsPlaceable(std::string_view code) { return TypeOf(code) == "furniture" || TypeOf(code) == "soil"; }

void Take(Transaction& transaction, std::string_view code, int64_t count) {
  if (count == 0) return;
  if (code == "coin") return transaction.Change<Purse>().PayCoin(count);
  if (code == GEMS) return transaction.Change<Purse>().PayGems(count);
  if (code == "lune") return transaction.Change<Purse>().PayRunes(count, transaction.Now);
  if (count > AtHand(transaction, code)) throw Refused("item.noStock");
  if (code == "lunepart") transaction.Change<Purse>().RuneParts -= int32_t(count);
  else if (IsPlaceable(code)) transaction.Change<Stock>().List[code].Count -= int32_t(count);
  else transaction.Change<Bag>().Take(code, int32_t(count), transaction.Now);
}

}  // namespace

bool IsUnique(std::string_view code) {
  const FurnitureRow* const furniture = Tables::Find(Tables::Get().Furniture, code);
  return TypeOf(code) == "skinset" || (furniture && furniture->Unique);
}

int32_t Owned(Transaction& transaction, std::string_view code) {
  const std::string_view type = TypeOf(code);
  if (const SetRow* const set = Tables::Find(Tables::Get().Sets, code)) {
    int32_t whole = INT32_MAX;
    for (auto& [part, count] : set->Gives) whole = std::min(whole, Owned(transaction, part) / count);
    return whole;
  }
  if (IsPlaceable(code)) return CountIn(transaction.Read<Stock>(), code);
  if (type == "cloth" || type == "faceparts") return CountIn(transaction.Read<Wardrobe>(), code);
  if (type == "skinset") return int32_t(std::ranges::count(transaction.Read<Player>().Skinsets, code));
  const Purse& purse = transaction.Read<Purse>();
  if (code == "coin") return purse.Coin;
  if (code == GEMS) return purse.GemBalance();
  if (code == "lune") return purse.RuneBalance(transaction.Now);
  if (code == "lunepart") return purse.RuneParts;
  return transaction.Read<Bag>().Count(code, transaction.Now);
}

int32_t AtHand(Transaction& transaction, std::string_view code) {
  if (!IsPlaceable(code)) return Owned(transaction, code);
  const Garden& garden = transaction.Read<Garden>();
  const int32_t used = garden.CountOf(code) + transaction.Read<GardenSoils>().CountOf(code) + garden.HasScenery(code);
  return std::max(transaction.Read<Stock>().AtHand(code) - used, 0);
}

int32_t RemainingOf(Transaction& transaction, const Offer& offer) {
  int32_t left = INT32_MAX;
  if (offer.Limit) left = *offer.Limit - transaction.Read<Purchases>().In(offer.Period, offer.Code);
  if (offer.Stock) {
    left = std::min(
        left, *offer.Stock - transaction.Read<PurchaseCounts>(PurchaseCounts::EVERYBODY).In(offer.Period, offer.Code));
  }
  return left == INT32_MAX ? UNLIMITED : std::max(left, 0);
}

std::shared_ptr<TermData> TermOf(const Offer& offer) { return offer.End ? TermFrom(offer.Start, *offer.End) : nullptr; }

std::shared_ptr<TermData> TermFrom(int64_t start, int64_t end) {
  auto term = std::make_shared<TermData>();
  term->Start = double(start);
  term->End = double(end);
  return term;
}

void Pay(Transaction& transaction, const Amounts& price, int32_t pieces) {
  if (pieces < 1 || pieces > MAX_QUANTITY) throw Refused("badRequest");
  for (auto& [code, count] : price) Take(transaction, code, int64_t(count) * pieces);
}

void Buy(Transaction& transaction, const Offer& offer, int32_t pieces) {
  if (offer.End && *offer.End <= transaction.Now) throw Refused("shop.termEnd");
  if (offer.Lock && LockOf(transaction, *offer.Lock)) throw Refused("shop.locked");
  const int32_t left = RemainingOf(transaction, offer);
  if (left != UNLIMITED && left < pieces) throw Refused(left == 0 ? "shop.noStock" : "shop.limitOver");

  Pay(transaction, offer.Price, pieces);
  if (offer.Limit) transaction.Change<Purchases>().Add(offer.Period, offer.Code, pieces);
  if (offer.Stock) transaction.Change<PurchaseCounts>(PurchaseCounts::EVERYBODY).Add(offer.Period, offer.Code, pieces);
  if (const int32_t* const gems = offer.Price.Find(GEMS); gems && *gems > 0) {
    auto& payments = transaction.Change<Purchases>().Payments;
    if (payments.size() == Purchases::REMEMBERED) payments.erase(payments.begin());
    payments.push_back({offer.Kind, offer.Code, offer.Name, *gems, pieces, transaction.Now});
  }
}

const std::string* LockOf(Transaction& transaction, const ThingRow& thing) {
  // Players who skipped the tutorial have not cleared its quests.
  const bool isSkipped = thing.LockQuest.starts_with("story00_") && !transaction.Read<Player>().IsTutorial;
  const bool needsQuest =
      !thing.LockQuest.empty() && !isSkipped && !transaction.Read<Progress>().HasCleared(thing.LockQuest);
  const bool isLocked = needsQuest || thing.LockLevel > transaction.Read<Purse>().Level();
  return isLocked ? &thing.LockText : nullptr;
}

QuestDemand::QuestDemand(Transaction& transaction, std::string_view type) {
  for (const QuestRow* const quest : RunningQuests(transaction)) {
    if (std::ranges::find(quest->Tasks, type, &TaskRow::Type) == quest->Tasks.end()) continue;
    const Progress::Quest state = StateOf(transaction, *quest);
    for (size_t i = 0; i < quest->Tasks.size(); ++i) {
      const TaskRow& task = quest->Tasks[i];
      if (task.Type == type) _missing.emplace_back(task.Code, task.Count - state.Counts[i]);
    }
  }
}

int32_t QuestDemand::For(std::string_view code) const {
  int32_t most = 0;
  for (auto& [pattern, missing] : _missing) {
    if (MatchesPattern(pattern, code)) most = std::max(most, missing);
  }
  return most;
}

bool QuestDemand::IsNamed(std::string_view code) const {
  return std::ranges::any_of(_missing, [&](auto& one) { return one.first == code && one.second > 0; });
}

bool QuestDemand::IsSame(std::string_view code, std::string_view other) const {
  return std::ranges::any_of(
      _missing, [&](auto& one) { return MatchesPattern(one.first, code) && MatchesPattern(one.first, other); });
}

}  // namespace Sandbox
