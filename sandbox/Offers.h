#pragma once
#include <set>

#include "game/core/records/SharedData.h"
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Price and limits of anything that players can buy: in a shop, a gacha or an exchange, a slot, or days of a past
/// event. Only these rules count, whatever price or limit the client has sent.
///
///   Buy(transaction, {.Kind = "archive.open", .Code = "event_starboat", .Name = "...", .Price = {{"tesselCoin", 5}}});
///
/// Give the bought thing in the same transaction, so that payment and purchase are saved together or not at all.
struct Offer {
  std::string Kind;        // kind of purchase in the player's payment history
  std::string Code, Name;  // purchases are counted by `Code`, so it includes the shop if several shops sell the item
  Amounts Price;           // price of one piece, in currencies or items
  const ThingRow* Lock = nullptr;  // thing whose LockLevel and LockQuest must be reached first; null: never locked
  std::optional<int32_t> Limit;    // maximum number for each player in a period
  std::optional<int32_t> Stock;    // maximum number for all players together in a period
  int64_t Period = 0;              // number of the day, fair or visit; purchases of other periods don't count
  int64_t Start = 0;               // start of the offer, if it has an end
  std::optional<int64_t> End;      // end of the offer
};

/// Takes the price of `pieces` pieces from the player and counts the purchase. Refuses the command if the offer is
/// over, locked or sold out, or the player can't pay.
void Buy(Transaction& transaction, const Offer& offer, int32_t pieces = 1);
/// Takes only the price, for purchases without conditions. `price` is that of one piece.
void Pay(Transaction& transaction, const Amounts& price, int32_t pieces = 1);

/// Returns how many pieces the player may still buy, or UNLIMITED. Doesn't check whether the player can pay.
int32_t RemainingOf(Transaction& transaction, const Offer& offer);
constexpr int32_t UNLIMITED = -1;  // value that clients expect
/// Returns start and end of an offer for clients, or null if it has no end.
std::shared_ptr<TermData> TermOf(const Offer& offer);
/// Returns a term for clients. 0 stands for no start or no end.
std::shared_ptr<TermData> TermFrom(int64_t start, int64_t end);
inline std::shared_ptr<TermData> TermOf(const Season& season) { return TermFrom(season.Start, season.End); }

/// Returns whether players can own this only once, like frames and some furniture.
bool IsUnique(std::string_view code);
/// Returns how many the player owns: items, sets or currency.
int32_t Owned(Transaction& transaction, std::string_view code);
/// Returns how many the player can sell or place. Pieces in the garden or the storage don't count.
int32_t AtHand(Transaction& transaction, std::string_view code);

/// Returns the text that explains why the thing is still locked for this player, or null if it isn't.
const std::string* LockOf(Transaction& transaction, const ThingRow& thing);
/// Adds the lock, if there is one, to the thing's entry in a list.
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

/// Tasks of one type in the player's running quests.
class QuestDemand {
 public:
  QuestDemand(Transaction& transaction, std::string_view type);
  /// Returns how many of this thing are still missing for a task.
  int32_t For(std::string_view code) const;
  /// Returns whether an incomplete task asks for this very thing, not just for one of its kind.
  bool IsNamed(std::string_view code) const;
  /// Returns whether any task asks for this thing, even if the task is complete.
  bool Know(std::string_view code) const { return IsSame(code, code); }
  /// Returns whether one task accepts both things.
  bool IsSame(std::string_view code, std::string_view other) const;

 private:
  std::vector<std::pair<std::string_view, int32_t>> _missing;  // missing numbers by code pattern
};

/// Returns the materials of all dishes and furniture that running quests still ask for.
std::set<std::string_view> MaterialsForQuests(Transaction& transaction);

}  // namespace Sandbox
