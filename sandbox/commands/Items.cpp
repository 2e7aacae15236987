// Commands for the bag.
#include "game/protocol/commands/Items.h"

#include "sandbox/Count.h"
#include "sandbox/Events.h"
#include "sandbox/News.h"
#include "sandbox/Paginate.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

std::shared_ptr<UserItemData> ToItem(const Bag::Stack& stack, int64_t now) {
  auto item = MakeItem<UserItemData>(stack.Code);
  item->Category = CategoryOf(stack.Code);
  item->Quantity = stack.Count;
  item->Time = stack.Time;
  item->End = stack.End;
  if (stack.IsExpired(now)) {
    item->Code += Bag::EXPIRED;
    const ThingRow* const spoiled = Tables::Get().Find(item->Code);
    if (spoiled) item->RawDescription = spoiled->Description;
  }
  const std::string& kind = item->Category;
  if (kind == "boost" || kind == "luck" || kind == "shizukusan") item->Target = "plant";
  return item;
}

/// Adds a stack to the list. Stacks of the same thing that expire at different times are shown as one with the earliest
/// end.
void Put(DataList<UserItemData>& items, const std::shared_ptr<UserItemData>& item) {
  const auto same = std::ranges::find(items, item->Code, [](auto& other) { return other->Code; });
  if (same == items.end()) return items.push_back(item);
  UserItemData& all = **same;
  AddClamped(all.Quantity, item->Quantity);
  all.Time = std::min(all.Time, item->Time);
  if (item->End) all.End = std::min(*item->End, all.End.value_or(*item->End));
}

}  // namespace

COMMANDS(Items) {
  game.Add([](Transaction& transaction, const UserItemListCommand& command) {
    if (command.Size > 0)
      MarkItemsSeen(transaction, "item");  // only the bag's list is paged; other requests come from the client itself
    UserItemListData reply;
    reply.Type = command.Type.value_or("all");
    reply.Category = command.Category.value_or("");
    DataList<UserItemData> items;
    for (const Bag::Stack& stack : transaction.Read<Bag>().Stacks) {
      const bool isType = reply.Type == "all" || reply.Type == TypeOf(stack.Code);
      const bool isCategory = reply.Category.empty() || reply.Category == CategoryOf(stack.Code);
      if (isType && isCategory) Put(items, ToItem(stack, transaction.Now));
    }
    std::ranges::stable_sort(items, {}, [](auto& item) { return item->Code; });
    Paginate(reply, std::move(items), command.Page, command.Size);
    return reply;
  });

  game.Add([&](Transaction& transaction, const UserItemUseCommand& command) {
    const std::string code = command.Code.value_or("");
    const ItemRow* const item = Tables::Find(Tables::Get().Items, code);
    if (!item) throw Refused("item.noItem");
    const std::string_view kind = CategoryOf(code);
    Purse& purse = transaction.Change<Purse>();
    if (kind == "heal") {
      const StaminaValueData stamina = purse.StaminaAt(transaction.Now, game.StaminaInterval());
      if (stamina.Value >= stamina.Max) throw Refused("item.alreadyFullStamina");
      purse.AddStamina(item->Power, transaction.Now, game.StaminaInterval());
    } else if (kind == "abundance") {
      Diary& diary = transaction.Change<Diary>();
      if (transaction.Now < diary.BoostEnd) throw Refused("abundance.alreadyActive");
      if (diary.Apples >= Diary::FULL_GAUGE) throw Refused("abundance.alreadyMax");
      diary.Apples = std::min(diary.Apples + item->Power, Diary::FULL_GAUGE);
      transaction.Lists.Abundance = std::make_shared<AbundanceData>(GaugeOf(transaction));
    } else if (kind == "unlimitedstamina") {
      if (!purse.HasUnlimitedStamina(transaction.Now)) purse.TirelessFrom = purse.TirelessUntil = transaction.Now;
      purse.TirelessUntil += game.ScaledDuration(item->Power * MINUTE);
    } else {
      throw Refused("item.notUsable");
    }
    transaction.Change<Bag>().Take(code, 1, transaction.Now);

    UserItemUseData reply;
    reply.Code = transaction.Code;
    reply.Item = code;
    reply.Motion = item->Motion;
    reply.Effects.push_back(std::make_shared<ItemEffectData>());
    reply.Effects.back()->Type = kind;
    reply.Effects.back()->Power = item->Power;
    transaction.PushToOthers(command.CommandName, reply);
    if (kind != "abundance") ShowStamina(transaction, "useItem");
    AddTaskProgress(transaction, "use", code);
    return reply;
  });

  game.Add([](Transaction& transaction, const UserItemRemoveCommand& command) {
    transaction.Change<Bag>().ThrowAway(command.Code.value_or(""), command.Quantity, transaction.Now);
  });
}

}  // namespace Sandbox
