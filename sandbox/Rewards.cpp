#include "sandbox/Rewards.h"

#include "sandbox/Fair.h"
#include "sandbox/Offers.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Progress.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

void Learn(Transaction& transaction, int32_t exp) {
  Purse& purse = transaction.Change<Purse>();
  const int32_t before = purse.Level();
  AddClamped(purse.Exp, exp, Purse::MAX_EXP);
  if (purse.Level() == before) return;
  purse.AddStamina(purse.MaxStamina(), transaction.Now, transaction.World.StaminaInterval());
  if (int32_t& known = transaction.Change<Progress>().KnownLevel; known == 0) known = before;
  ShowLevel(transaction);
  ShowStamina(transaction, "level");
}

void MarkNew(Transaction& transaction, std::string_view type) {
  auto& things = transaction.Change<Diary>().NewThings;
  if (std::ranges::find(things, type) == things.end()) things.emplace_back(type);
}

}  // namespace

std::shared_ptr<DropData> Give(Transaction& transaction, std::string_view code, int32_t count,
                               const std::string& rare) {
  auto drop = MakeReward<DropData>(code, count);
  drop->Divide = 1;
  drop->Rare = rare;
  const std::string_view type = TypeOf(code);
  const int32_t added = IsUnique(code) ? Owned(transaction, code) == 0 : count;
  if (code == "coin") {
    AddClamped(transaction.Change<Purse>().Coin, count);
  } else if (code == "tesselCoin") {
    AddClamped(transaction.Change<Purse>().Gems.EarnedBalance, count);
  } else if (code == "lune") {
    transaction.Change<Purse>().AddRunes(count, transaction.Now);
  } else if (code == "lunepart") {
    AddClamped(transaction.Change<Purse>().RuneParts, count);
  } else if (code == "garden") {
    Learn(transaction, count);
  } else if (code == "rankingPoint") {
    AddPoints(transaction, count);
  } else if (type == "skinset") {
    if (added > 0) transaction.Change<Player>().Skinsets.emplace_back(code);
    MarkNew(transaction, "skinset");
  } else if (const SetRow* const set = Tables::Find(Tables::Get().Sets, code)) {
    for (auto& [part, pieces] : set->Gives) Give(transaction, part, pieces * count);
  } else if (type == "cloth" || type == "faceparts") {
    transaction.Change<Wardrobe>().Add(code, count, transaction.Now);
    MarkNew(transaction, "cloth");
  } else if (type == "furniture" || type == "soil") {
    transaction.Change<Stock>().Add(code, added, transaction.Now);
    MarkNew(transaction, "furniture");
  } else {
    transaction.Change<Bag>().Add(code, count, transaction.Now);
    if (type == "instant") MarkNew(transaction, "item");
  }
  if (code == "coin") AddTaskProgress(transaction, "coin", code, count);
  else if (code == "rankingPoint") AddTaskProgress(transaction, "point", code, count);
  else AddTaskProgress(transaction, "get", code, count);
  return drop;
}

DataList<DropData> Give(Transaction& transaction, const Amounts& things) {
  DataList<DropData> drops;
  for (auto& [code, count] : WithoutOwnedUniques(transaction, things)) drops.push_back(Give(transaction, code, count));
  return drops;
}

Amounts WithoutOwnedUniques(Transaction& transaction, const Amounts& things) {
  Amounts takeable;
  for (auto& [code, count] : things) {
    const bool isHad = IsUnique(code) && (Owned(transaction, code) > 0 || transaction.Read<Diary>().IsInParcel(code));
    if (!isHad) takeable[code] = count;
  }
  return takeable;
}

void ShowStamina(Transaction& transaction, const std::string& reason) {
  auto news = std::make_shared<UserStaminaUpdateData>();
  const Purse& purse = transaction.Read<Purse>();
  news->Stamina =
      std::make_shared<StaminaValueData>(purse.StaminaAt(transaction.Now, transaction.World.StaminaInterval()));
  news->Type = reason;
  news->StaminaInterval = transaction.World.StaminaInterval();
  news->UnlimitedStamina = purse.UnlimitedStamina(transaction.Now);
  transaction.Lists.UserStaminaUpdate.push_back(std::move(news));
}

void ShowLevel(Transaction& transaction) {
  const Purse& purse = transaction.Read<Purse>();
  auto news = std::make_shared<UserLevelupData>();
  news->Code = transaction.Code;
  news->Type = "garden";
  news->Level = purse.Level();
  news->Point = std::make_shared<PointData>();
  news->Point->Min = Purse::ExpFor(purse.Level());
  news->Point->Max = Purse::ExpFor(purse.Level() + 1);
  news->StaminaMax = std::make_shared<StaminaMax>();
  news->StaminaMax->From = Purse::MaxStamina(transaction.Read<Progress>().KnownLevel);
  news->StaminaMax->To = purse.MaxStamina();
  transaction.Lists.UserLevelup.push_back(std::move(news));
}

void ShowCoin(Transaction& transaction) {
  transaction.PushTo(transaction.Code, "area.updateCoin",
                     OrderedMap<int32_t>{{"coin", transaction.Read<Purse>().Coin}});
}

}  // namespace Sandbox
