#pragma once
#include <set>

#include "game/core/records/SharedData.h"
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// The rules by which a player gets something, whoever has it: a shop, a gacha, an exchange, a slot, a day in the past.
/// They stand here alone; what a client says about them doesn't count.
///
///   Buy(deed, {.Kind = "archive.open", .Code = "event_starboat", .Name = "...", .Price = {{"tesselCoin", 5}}});
///   ... and then whatever was paid for, in the same deed: it happens with the payment or not at all.
struct Offer {
  std::string Kind;                // of the purchase, as the player's history calls it
  std::string Code, Name;          // the code counts what went, so it holds the shop's if several have the same thing
  Amounts Price;                   // of one: money, or things from the bag or the stock
  const ThingRow* Lock = nullptr;  // says which level and quest must be reached first
  std::optional<int32_t> Limit;    // for each player
  std::optional<int32_t> Stock;    // for all players together
  int64_t Period = 0;              // limit and stock begin anew in another one: a day, a fair, a visit
  int64_t Start = 0;               // of what has an end
  std::optional<int64_t> End;      // when it is over
};

/// Pays for so many, and counts them. Refuses who may not have them or can't pay.
void Buy(Transaction& transaction, const Offer& offer, int32_t pieces = 1);
/// Only pays: for what everybody may always have. The price is that of one piece.
void Pay(Transaction& transaction, const Amounts& price, int32_t pieces = 1);

/// How many the player may still have, money aside.
int32_t RemainingOf(Transaction& transaction, const Offer& offer);
constexpr int32_t UNLIMITED = -1;  // as clients read it
/// When it began and ends, as clients show it. Null if it is always there.
std::shared_ptr<TermData> TermOf(const Offer& offer);
/// 0: it has no such end.
std::shared_ptr<TermData> TermFrom(int64_t start, int64_t end);
inline std::shared_ptr<TermData> TermOf(const Season& season) { return TermFrom(season.Start, season.End); }

/// What one has only once: frames, and furniture of which a garden takes no second piece.
bool IsUnique(std::string_view code);
/// How many the player has of anything that can be had.
int32_t Owned(Transaction& transaction, std::string_view code);
/// How many of them could go: not those that stand in the garden or lie in the storage.
int32_t AtHand(Transaction& transaction, std::string_view code);

/// Why the player can't have it yet. Null: he can.
const std::string* LockOf(Transaction& transaction, const ThingRow& thing);
/// Says the same in a list.
template <class Item> void ShowLock(Transaction& transaction, const ThingRow& thing, Item& item) {
  const std::string* const lock = LockOf(transaction, thing);
  if (!lock) return;
  item.IsLocked = true;
  auto& reason = item.Conditions.emplace_back();
  reason = std::make_shared<std::remove_reference_t<decltype(*reason)>>();
  reason->Type = thing.LockQuest.empty() ? "garden" : "quest";
  reason->Description = *lock;
  reason->Quest = thing.LockQuest;
}

/// What running quests still ask the player to do, of one type of task.
class QuestDemand {
 public:
  QuestDemand(Transaction& transaction, std::string_view type);
  /// How often with this thing.
  int32_t For(std::string_view code) const;
  /// Whether there is a task for it, also one that is done by now.
  bool Know(std::string_view code) const { return IsSame(code, code); }
  /// Whether both would do for the same task.
  bool IsSame(std::string_view code, std::string_view other) const;

 private:
  std::vector<std::pair<std::string_view, int32_t>> _missing;  // by the pattern of codes
};

/// What goes into the dishes and the furniture that running quests still ask for.
std::set<std::string_view> MaterialsForQuests(Transaction& transaction);

}  // namespace Sandbox
