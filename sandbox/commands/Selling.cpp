// Commands for selling to people in the story's areas.
#include "game/protocol/commands/Selling.h"

#include "sandbox/Fair.h"
#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

struct CounterRow {
  std::string Code;
  std::vector<std::string> Takes;
  Amounts Points;  // points for the fair's ranking, by code

  void Describe(auto& field) { FIELDS(field, Code, Takes, Points); }
};
struct SellingRows {
  std::vector<CounterRow> Counters;

  void Describe(auto& field) { FIELDS(field, Counters); }
};

const CounterRow& FindCounter(const std::optional<std::string>& code) {
  const CounterRow* const counter = Tables::Find(ReadTables<SellingRows>().Counters, code.value_or(""));
  if (!counter) throw Refused("sell.noShop");
  return *counter;
}

bool Takes(const CounterRow& counter, const ThingRow& thing) {
  return thing.SellZoru > 0 && std::ranges::any_of(counter.Takes, [&](const std::string& pattern) {
           return MatchesPattern(pattern, thing.Code);
         });
}

std::shared_ptr<SellListItemData> ToItem(Transaction& transaction, const QuestDemand& demand, const ThingRow& thing) {
  auto item = MakeItem<SellListItemData>(thing.Code);
  item->Quantity = AtHand(transaction, thing.Code);
  item->QuestTaskCount = demand.For(thing.Code);
  auto& reward = *item->Reward.emplace_back(std::make_shared<SellListItemRewardData>());
  reward.Type = "coin";
  reward.Name = MakeItem("coin")->Name;
  reward.Value = thing.SellZoru;
  reward.Divide = 1;
  ShowLock(transaction, thing, *item);
  return item;
}

}  // namespace

COMMANDS(Selling) {
  game.Add([](Transaction& transaction, const SellListCommand& command) {
    const CounterRow& counter = FindCounter(command.Sell);
    const QuestDemand demand(transaction, "sell");
    DataList<SellListItemData> items;
    const auto add = [&](const auto& things) {
      for (const ThingRow& thing : things) {
        if (Takes(counter, thing)) items.push_back(ToItem(transaction, demand, thing));
      }
    };
    add(Tables::Get().Items);
    add(Tables::Get().Furniture);
    // Things that the player has come first, beginning with those that a quest asks for.
    std::ranges::stable_partition(items, [](auto& item) { return item->Quantity > 0 || item->QuestTaskCount > 0; });
    SellListData reply;
    Paginate(reply, std::move(items), command.Page, command.Size);
    return reply;
  });

  game.Add([](Transaction& transaction, const SellItemCommand& command) {
    const ThingRow* const thing = Tables::Get().Find(command.Code.value_or(""));
    if (!thing) throw Refused("sell.noItem");
    const CounterRow& counter = FindCounter(command.Sell);
    if (!Takes(counter, *thing)) throw Refused("sell.noShopItem");
    if (LockOf(transaction, *thing)) throw Refused("sell.locked");
    Pay(transaction, {{thing->Code, 1}}, command.Quantity);

    SellItemData reply;
    reply.Coin = std::make_shared<SellItemCoinData>();
    reply.Coin->Before = transaction.Read<Purse>().Coin;
    reply.Coin->Add = thing->SellZoru * command.Quantity;
    reply.Drops.push_back(Give(transaction, "coin", reply.Coin->Add));
    AddTaskProgress(transaction, "sell", thing->Code, command.Quantity);
    AddTaskProgress(transaction, "sellCoin", thing->Code, reply.Coin->Add);
    if (const int32_t* const points = counter.Points.Find(thing->Code)) {
      GivePoints(transaction, *points * command.Quantity, reply.Drops);
    }
    reply.Coin->After = transaction.Read<Purse>().Coin;
    return reply;
  });
}

}  // namespace Sandbox
