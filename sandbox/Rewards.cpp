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

void Learn(Transaction& deed, int32_t exp) {
  Purse& purse = deed.Change<Purse>();
  const int32_t before = purse.Level();
  AddClamped(purse.Exp, exp, Purse::MAX_EXP);
  if (purse.Level() == before) return;
  purse.Refresh(purse.MostStamina(), deed.Now, deed.World.StaminaInterval());
  if (int32_t& known = deed.Change<Progress>().KnownLevel; known == 0) known = before;
  ShowLevel(deed);
  ShowStamina(deed, "level");
}

void MarkNew(Transaction& deed, std::string_view type) {
  auto& things = deed.Change<Diary>().NewThings;
  if (std::ranges::find(things, type) == things.end()) things.emplace_back(type);
}

}  // namespace

std::shared_ptr<DropData> Give(Transaction& deed, std::string_view code, int32_t count, const std::string& rare) {
  auto drop = Gained<DropData>(code, count);
  drop->Divide = 1;
  drop->Rare = rare;
  const std::string_view type = TypeOf(code);
  const int32_t added = IsSingle(code) ? Owned(deed, code) == 0 : count;
  if (code == "coin") {
    AddClamped(deed.Change<Purse>().Coin, count);
  } else if (code == "tesselCoin") {
    AddClamped(deed.Change<Purse>().Gems.EarnedBalance, count);
  } else if (code == "lune") {
    deed.Change<Purse>().AddRunes(count, deed.Now);
  } else if (code == "lunepart") {
    AddClamped(deed.Change<Purse>().RuneParts, count);
  } else if (code == "garden") {
    Learn(deed, count);
  } else if (code == "rankingPoint") {
    AddPoints(deed, count);
  } else if (type == "skinset") {
    if (added > 0) deed.Change<Player>().Skinsets.emplace_back(code);
    MarkNew(deed, "skinset");
  } else if (const SetRow* const set = Tables::Find(Tables::Get().Sets, code)) {
    for (auto& [part, pieces] : set->Gives) Give(deed, part, pieces * count);
  } else if (type == "cloth" || type == "faceparts") {
    deed.Change<Wardrobe>().Add(code, count, deed.Now);
    MarkNew(deed, "cloth");
  } else if (type == "furniture" || type == "soil") {
    deed.Change<Stock>().Add(code, added, deed.Now);
    MarkNew(deed, "furniture");
  } else {
    deed.Change<Bag>().Add(code, count, deed.Now);
    if (type == "instant") MarkNew(deed, "item");
  }
  if (code == "coin") AddTaskProgress(deed, "coin", code, count);
  else if (code == "rankingPoint") AddTaskProgress(deed, "point", code, count);
  else AddTaskProgress(deed, "get", code, count);
  return drop;
}

DataList<DropData> Give(Transaction& deed, const Amounts& things) {
  DataList<DropData> drops;
  for (auto& [code, count] : Takeable(deed, things)) drops.push_back(Give(deed, code, count));
  return drops;
}

Amounts Takeable(Transaction& deed, const Amounts& things) {
  Amounts takeable;
  for (auto& [code, count] : things) {
    if (!IsSingle(code) || Owned(deed, code) == 0) takeable[code] = count;
  }
  return takeable;
}

void ShowStamina(Transaction& deed, const std::string& reason) {
  auto news = std::make_shared<UserStaminaUpdateData>();
  const Purse& purse = deed.Read<Purse>();
  news->Stamina = std::make_shared<StaminaValueData>(purse.StaminaAt(deed.Now, deed.World.StaminaInterval()));
  news->Type = reason;
  news->StaminaInterval = deed.World.StaminaInterval();
  news->UnlimitedStamina = purse.Tireless(deed.Now);
  deed.Lists.UserStaminaUpdate.push_back(std::move(news));
}

void ShowLevel(Transaction& deed) {
  const Purse& purse = deed.Read<Purse>();
  auto news = std::make_shared<UserLevelupData>();
  news->Code = deed.Code;
  news->Type = "garden";
  news->Level = purse.Level();
  news->Point = std::make_shared<PointData>();
  news->Point->Min = Purse::ExpFor(purse.Level());
  news->Point->Max = Purse::ExpFor(purse.Level() + 1);
  news->StaminaMax = std::make_shared<StaminaMax>();
  news->StaminaMax->From = Purse::MostStamina(deed.Read<Progress>().KnownLevel);
  news->StaminaMax->To = purse.MostStamina();
  deed.Lists.UserLevelup.push_back(std::move(news));
}

void ShowCoin(Transaction& deed) {
  deed.Tell(deed.Code, "area.updateCoin", OrderedMap<int32_t>{{"coin", deed.Read<Purse>().Coin}});
}

}  // namespace Sandbox
