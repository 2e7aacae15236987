// People in story places who buy what players have grown and made.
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
  Amounts Points;  // that a thing is worth at the fair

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

bool Takes(const CounterRow& counter, const Thing& thing) {
  return thing.SellZoru > 0 && std::ranges::any_of(counter.Takes, [&](const std::string& pattern) {
           return MatchesPattern(pattern, thing.Code);
         });
}

std::shared_ptr<SellListItemData> ToItem(Transaction& deed, const Wishes& wishes, const Thing& thing) {
  auto item = MakeItem<SellListItemData>(thing.Code);
  item->Quantity = AtHand(deed, thing.Code);
  item->QuestTaskCount = wishes.For(thing.Code);
  auto& reward = *item->Reward.emplace_back(std::make_shared<SellListItemRewardData>());
  reward.Type = "coin";
  reward.Name = MakeItem("coin")->Name;
  reward.Value = thing.SellZoru;
  reward.Divide = 1;
  ShowLock(deed, thing, *item);
  return item;
}

}  // namespace

COMMANDS(Selling) {
  game.Add([](Transaction& deed, const SellListCommand& asked) {
    const CounterRow& counter = FindCounter(asked.Sell);
    const Wishes wishes(deed, "sell");
    DataList<SellListItemData> items;
    const auto add = [&](const auto& things) {
      for (const Thing& thing : things) {
        if (Takes(counter, thing)) items.push_back(ToItem(deed, wishes, thing));
      }
    };
    add(Tables::Get().Items);
    add(Tables::Get().Furniture);
    // What one can give comes first, and what a quest asks for.
    std::ranges::stable_partition(items, [](auto& item) { return item->Quantity > 0 || item->QuestTaskCount > 0; });
    SellListData reply;
    Paginate(reply, std::move(items), asked.Page, asked.Size);
    return reply;
  });

  game.Add([](Transaction& deed, const SellItemCommand& asked) {
    const Thing* const thing = Tables::Get().Find(asked.Code.value_or(""));
    if (!thing) throw Refused("sell.noItem");
    const CounterRow& counter = FindCounter(asked.Sell);
    if (!Takes(counter, *thing)) throw Refused("sell.noShopItem");
    if (LockOf(deed, *thing)) throw Refused("sell.locked");
    Pay(deed, {{thing->Code, 1}}, asked.Quantity);

    SellItemData reply;
    reply.Coin = std::make_shared<SellItemCoinData>();
    reply.Coin->Before = deed.Read<Purse>().Coin;
    reply.Coin->Add = thing->SellZoru * asked.Quantity;
    reply.Drops.push_back(Give(deed, "coin", reply.Coin->Add));
    AddTaskProgress(deed, "sell", thing->Code, asked.Quantity);
    AddTaskProgress(deed, "sellCoin", thing->Code, reply.Coin->Add);
    if (const int32_t* const points = counter.Points.Find(thing->Code)) {
      GivePoints(deed, *points * asked.Quantity, reply.Drops);
    }
    reply.Coin->After = deed.Read<Purse>().Coin;
    return reply;
  });
}

}  // namespace Sandbox
