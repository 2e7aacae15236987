// Fishing: spots, fish, catches and items.
#include "game/protocol/commands/Fishing.h"

#include "engine/base/Random.h"
#include "sandbox/Fishing.h"
#include "sandbox/Identity.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Shops.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Bag.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/FishingState.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

struct SpotRow : PlaceRow {
  int32_t ClosedDays = 0;  // number of days at the end of the period on which the spot is closed
  std::string ClosedText;

  void Describe(auto& field) {
    PlaceRow::Describe(field);
    FIELDS(field, ClosedDays, ClosedText);
  }
};
struct FishRow : ThingRow {
  std::string Rarity, Section, Type = "fish", Unit;
  double Min = 0, Max = 0, KingSize = 0;
  std::vector<std::string> Spots, Flags;
  Amounts Gives;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Rarity, Section, Type, Unit, Min, Max, KingSize, Spots, Flags, Gives);
  }
  bool LivesIn(std::string_view spot) const { return std::ranges::find(Spots, spot) != Spots.end(); }
};
struct FishingRows {
  std::vector<SpotRow> Spots;
  std::vector<FishRow> Fish;
  Amounts Chances;  // probabilities by rarity, in per cent
  Amounts Surprises;

  void Describe(auto& field) { FIELDS(field, Spots, Fish, Chances, Surprises); }
};

constexpr const char *BAIT = "fishing_bait_2010", *CHUM = "fishing_chum_2010", *SHELL = "fishing_box_2010",
                     *SHOP = "shop_fishing";
constexpr std::string_view RAREST = "ultraRare";
constexpr const char* FISHED = "fished";  // badge type for new spots in which the player has fished

/// Returns the request that makes clients update the fish. `reason` keeps pushes for different reasons apart, since a
/// later push replaces an equal one.
std::string LookAgain(const char* reason) {
  return std::string(R"({"command":"fishing.area.status","param":{"reason":")") + reason + "\"}}";
}

const SpotRow* FindSpot(std::string_view code) { return Tables::Find(ReadTables<FishingRows>().Spots, code); }
const FishRow& FishOf(const std::string& code) { return *Tables::Find(ReadTables<FishingRows>().Fish, code); }

/// Returns the area of a player at a spot. Everybody fishes alone, so it includes the player's code.
std::string AreaOf(const Transaction& transaction, const std::string& spot) { return spot + " " + transaction.Code; }
const SpotRow& Here(const Transaction& transaction) {
  const SpotRow* const spot =
      FindSpot(std::string_view(transaction.Client.Area).substr(0, transaction.Client.Area.find(' ')));
  if (!spot) throw Refused("request.invalid");
  return *spot;
}

/// Returns the opening time of a limited spot. Null if the spot is permanent or closed.
std::shared_ptr<TermData> TermOf(const SpotRow& spot, int64_t now) {
  auto term = Sandbox::TermOf(static_cast<const PlaceRow&>(spot), now);
  if (term) term->End -= double(spot.ClosedDays * DAY);
  return term && double(now) < term->End ? term : nullptr;
}
bool IsClosed(const SpotRow& spot, int64_t now) { return spot.Days > 0 && !TermOf(spot, now); }

// ---- Fish in the water

/// Draws a rarity, at least `from`, and returns all fish of the spot that have it.
std::vector<const FishRow*> Choose(std::string_view spot, std::string_view from) {
  const FishingRows& rows = ReadTables<FishingRows>();
  std::vector<std::pair<std::string_view, int32_t>> there;
  bool isRareEnough = false;
  int32_t sum = 0;
  for (auto& [rarity, chance] : rows.Chances) {
    isRareEnough |= rarity == from;
    const bool isThere =
        std::ranges::any_of(rows.Fish, [&](auto& fish) { return fish.Rarity == rarity && fish.LivesIn(spot); });
    if (isRareEnough && isThere) there.emplace_back(rarity, sum += chance);
  }
  const auto drawn = Engine::Random::Between(1, sum);
  const std::string_view rarity = std::ranges::find_if(there, [&](auto& one) { return drawn <= one.second; })->first;
  std::vector<const FishRow*> fish;
  for (const FishRow& row : rows.Fish) {
    if (row.Rarity == rarity && row.LivesIn(spot)) fish.push_back(&row);
  }
  return fish;
}

FishingState::Sign Draw(std::string_view spot, std::string_view from) {
  const auto fish = Choose(spot, from);
  const FishRow& row = *fish[size_t(Engine::Random::Between(0, std::ssize(fish) - 1))];
  // Large fish are rarer. Rounds the size to a tenth, or to a whole number for things that are counted.
  const double share = double(Engine::Random::Fraction()) * double(Engine::Random::Fraction());
  const double size = row.Min + share * (row.Max - row.Min);
  return {RandomSecret(6), row.Code, row.Unit.empty() ? std::round(size * 10) / 10 : std::round(size)};
}

/// Adds fish until the player sees enough of them. Removes those of another spot, and all if the spot has closed.
void Fill(Transaction& transaction, std::string_view spot) {
  constexpr size_t USUAL = 3, WITH_CHUM = 5;
  FishingState& state = transaction.Change<FishingState>();
  if (state.Spot != spot) state.Signs.clear();
  std::erase_if(state.Signs, [](const FishingState::Sign& sign) {  // fish that the tables no longer contain
    return !Tables::Find(ReadTables<FishingRows>().Fish, sign.Code);
  });
  state.Spot = spot;
  if (IsClosed(*FindSpot(spot), transaction.Now)) return state.Signs.clear();
  const size_t count = state.IsChummed(spot, transaction.Now) ? WITH_CHUM : USUAL;
  while (state.Signs.size() < count) state.Signs.push_back(Draw(spot, "normal"));
}

/// Returns the fish with this hash. Refuses unknown hashes, so that each fish can be caught only once.
std::vector<FishingState::Sign>::iterator Find(FishingState& state, const std::optional<std::string>& hash) {
  const auto sign = std::ranges::find(state.Signs, hash.value_or(""), &FishingState::Sign::Hash);
  if (sign == state.Signs.end()) throw Refused("request.invalid");
  return sign;
}

// ---- Replies

void Describe(Transaction& transaction, FishingFishData& fish, const std::string& code) {
  const FishRow& row = FishOf(code);
  const FishingState::Catches* const caught = transaction.Read<FishingState>().Book.Find(code);
  fish.Code = fish.Thumbnail = code;
  fish.Type = row.Type;
  fish.Category = row.Section;
  fish.Value = 1;
  fish.Name = row.Name;
  fish.Description = row.Description;
  fish.Rarity = row.Rarity;
  fish.Flags = row.Flags;
  fish.Unit = row.Unit;
  fish.IsNew = !caught;
  if (!caught) return;
  fish.Count = caught->Count;
  fish.MaxSize = caught->Largest;
}

void Measure(FishingFishData& fish, double size) {
  const double king = FishOf(fish.Code).KingSize;
  fish.Size = size;
  fish.IsKingSize = king > 0 && size >= king;
  fish.IsOverSize = fish.Type == "fish" && fish.Count > 0 && size > fish.MaxSize;  // only fish have a record size
}

DataList<FishingSignData> ShowSigns(Transaction& transaction) {
  DataList<FishingSignData> signs;
  for (const FishingState::Sign& sign : transaction.Read<FishingState>().Signs) {
    auto& data = *signs.emplace_back(std::make_shared<FishingSignData>());
    Describe(transaction, data, sign.Code);
    Measure(data, sign.Size);
    data.Hash = sign.Hash;
  }
  return signs;
}

std::shared_ptr<FishingTodayData> Today(Transaction& transaction) {
  const FishingState& state = transaction.Read<FishingState>();
  auto today = std::make_shared<FishingTodayData>();
  today->Count = state.Day == DayOf(transaction.Now) ? state.Today : 0;
  return today;
}

void DescribeSigns(Transaction& transaction, FishingSignsGetData& fishing) {
  const SpotRow* const chummed = FindSpot(transaction.Read<FishingState>().ChumSpot);
  fishing.Signs = ShowSigns(transaction);
  fishing.Today = Today(transaction);
  const auto sell = [&]<class T>(std::shared_ptr<T>& thing, const char* code) {
    thing = std::make_shared<T>();
    thing->Shop = SHOP;
    thing->Item = FindShopItem(transaction, SHOP, code);
  };
  sell(fishing.Bait, BAIT);
  sell(fishing.Chum, CHUM);
  sell(fishing.FishingBox, SHELL);
  fishing.Bait->Current = Owned(transaction, BAIT);
  fishing.Bait->Item->Quantity = 0;  // bait isn't sold by the pack here, since packs are opened at once
  if (!chummed || transaction.Now >= transaction.Read<FishingState>().ChumEnd) return;
  fishing.Chum->IsActive = true;  // the chum may be active at another spot
  fishing.Chum->Expire = double(transaction.Read<FishingState>().ChumEnd);
  fishing.Chum->Area = std::make_shared<FishingChumAreaData>();
  fishing.Chum->Area->Code = chummed->Code;
  fishing.Chum->Area->Name = chummed->Name;
}

// ---- Catches

std::shared_ptr<FishingFishData> Land(Transaction& transaction, const FishingState::Sign& sign,
                                      FishingCatchSuccessData& reply) {
  constexpr int32_t A_SURPRISE = 5;  // every catch with a multiple of this number brings a surprise
  auto fish = std::make_shared<FishingFishData>();
  Describe(transaction, *fish, sign.Code);
  Measure(*fish, sign.Size);
  if (fish->IsOverSize) reply.NewRecord.push_back(fish);

  FishingState& state = transaction.Change<FishingState>();
  if (state.Day != DayOf(transaction.Now)) state.Today = 0;
  state.Day = DayOf(transaction.Now);
  ++state.Today;
  FishingState::Catches& caught = state.Book[sign.Code];
  fish->Count = ++caught.Count;
  fish->MaxSize = caught.Largest = std::max(caught.Largest, sign.Size);
  ++transaction.Change<Diary>().Harvested[sign.Code];
  const auto add = [&](const auto& drops) { reply.Drops.insert(reply.Drops.end(), drops.begin(), drops.end()); };
  add(Give(transaction, FishOf(sign.Code).Gives));
  if (++state.Ever % A_SURPRISE == 0) {
    const Amounts& things = ReadTables<FishingRows>().Surprises;
    add(Give(transaction, {*std::next(things.begin(), Engine::Random::Between(0, int64_t(things.size()) - 1))}));
  }
  AddTaskProgress(transaction, "catch", sign.Code);
  return fish;
}

// ---- Rewards for certain fish

std::shared_ptr<FishingRewardData> ToReward(Transaction& transaction, const QuestRow& quest) {
  const Progress::Quest state = StateOf(transaction, quest);
  auto reward = std::make_shared<FishingRewardData>();
  reward->QuestId = quest.Code;
  reward->Label = quest.Label;
  reward->Type = quest.Type;
  reward->Title = quest.Name;
  reward->Limit = quest.Limit;
  reward->IsCleared = IsOver(quest, state);
  for (size_t i = 0; i < quest.Tasks.size(); ++i) {
    auto& task = *reward->Tasks.emplace_back(std::make_shared<FishingRewardTaskData>());
    task.Title = quest.Tasks[i].Title;
    task.Type = quest.Tasks[i].Type;
    task.Code = quest.Tasks[i].Code;
    task.Info = quest.Tasks[i].Info;
    task.Quantity = quest.Tasks[i].Count;
    task.Progress = reward->IsCleared ? task.Quantity : state.Counts[i];
  }
  reward->Rewards = MakeReward(quest.Gives);
  return reward;
}

/// Returns the rewards that a spot shows. Hidden quests are left out.
DataList<FishingRewardData> RewardsAt(Transaction& transaction, std::string_view spot) {
  DataList<FishingRewardData> rewards;
  for (const QuestRow& quest : Tables::Get().Quests) {
    if (quest.Label == "fishing" && quest.Place == spot) rewards.push_back(ToReward(transaction, quest));
  }
  return rewards;
}

std::string SpotAsked(const std::optional<std::string>& code) {
  if (!FindSpot(code.value_or(""))) throw Refused("area.noArea");
  return *code;
}

}  // namespace

bool IsFishingSpot(std::string_view area) { return FindSpot(area) != nullptr; }

void EnterFishingSpot(Transaction& transaction, const std::string& code, AreaEnterData& reply) {
  const SpotRow& spot = *FindSpot(code);
  const bool isLocked = LockOf(transaction, spot) || IsClosed(spot, transaction.Now);
  if (isLocked || transaction.Read<Player>().IsTutorial) throw Refused("area.locked");
  MarkBadgeSeen(transaction, code, FISHED);
  ConnectedClient& me = transaction.ChangeClient();
  transaction.TakeOut(me);
  me.Area = AreaOf(transaction, code);
  Fill(transaction, code);

  reply.Term = TermOf(spot, transaction.Now);
  if (reply.Term) transaction.PushAt(int64_t(reply.Term->End), "call.request", LookAgain("closed"));
  reply.Fishing = std::make_shared<FishingSignsGetData>();
  DescribeSigns(transaction, *reply.Fishing);
  reply.Area = std::make_shared<AreaEnterAreaData>();
  reply.Area->AreaId = code;
  reply.Area->Name = spot.Name;
  reply.Area->Description = spot.Description;
  reply.Area->Type = "fishing";
  auto& scenery = *(reply.Area->FishingSkelData = std::make_shared<AreaFishingSkelData>());
  scenery.Background = code + "_background";
  scenery.OverBackground = code + "_over";
  scenery.OverAvatar = code + "_front";
  scenery.Buoy = "fishing_buoy";
  scenery.Sign = "fishing_sign";
  reply.Area->FishingFishData = std::make_shared<AreaFishingFishData>();
  auto& size = *(reply.Area->FishingFishData->Size = std::make_shared<AreaFishingFishSizeData>());
  size.Min = std::numeric_limits<double>::max();
  for (const FishRow& fish : ReadTables<FishingRows>().Fish) {
    if (fish.Type != "fish" || !fish.LivesIn(code)) continue;
    size.Min = std::min(size.Min, fish.Min);
    size.Max = std::max(size.Max, fish.Max);
  }
}

DataList<NotificationFishingData> FishingBadges(Transaction& transaction) {
  DataList<NotificationFishingData> badges;
  const auto add = [&](const std::string& code, const char* kind) -> NotificationFishingData& {
    badges.push_back(std::make_shared<NotificationFishingData>());
    badges.back()->Type = "fishing";
    badges.back()->Code = code;
    badges.back()->BadgeType = kind;
    return *badges.back();
  };
  for (const SpotRow& spot : ReadTables<FishingRows>().Spots) {
    if (spot.IsNew && !IsBadgeSeen(transaction, "fishing", spot.Code)) add(spot.Code, "new").Text = "あたらしい つりば";
    if (const auto term = TermOf(spot, transaction.Now)) add(spot.Code, "limited").Term = term;
  }
  const FishingState& state = transaction.Read<FishingState>();
  if (transaction.Now < state.ChumEnd) add(state.ChumSpot, "inUseChum");
  if (const WorldState& world = transaction.World.State; transaction.Now < world.BumperEnd) {
    add("bumper", "abundance").Term = TermFrom(world.BumperStart, world.BumperEnd);
  }
  return badges;
}

COMMANDS(Fishing) {
  game.Add([](Transaction& transaction, const FishingAreaListCommand&) {
    FishingAreaListData reply;
    for (const SpotRow& spot : ReadTables<FishingRows>().Spots) {
      auto& item = *reply.List.emplace_back(std::make_shared<FishingAreaData>());
      item.Code = spot.Code;
      item.Name = spot.Name;
      item.Description = spot.Description;
      item.Term = TermOf(spot, transaction.Now);
      item.IsLimitedFish = std::ranges::any_of(ReadTables<FishingRows>().Fish, [&](auto& fish) {
        return fish.Section == "limited" && fish.LivesIn(spot.Code);
      });
      item.IsNew =
          // Marks spots where the player has never fished as new, even after the menu's badge was seen.
          spot.IsNew && !IsBadgeSeen(transaction, spot.Code.c_str(), FISHED);
      item.IsInUseChum = transaction.Read<FishingState>().IsChummed(spot.Code, transaction.Now);
      ShowLock(transaction, spot, item);
      if (!item.IsLocked && IsClosed(spot, transaction.Now)) {
        item.IsLocked = true;
        item.Conditions.push_back(std::make_shared<LockData>());
        item.Conditions.back()->Description = spot.ClosedText;
      }
      const auto rewards = RewardsAt(transaction, spot.Code);
      if (rewards.empty()) continue;
      item.Rewards = rewards.front()->Rewards;
      item.IsLimitedReward = item.Term != nullptr;
    }
    return reply;
  });

  game.Add([](Transaction& transaction, const FishingFishListCommand& command) {
    const std::string spot = SpotAsked(command.Code);
    FishingFishListData reply;
    const auto fill = [&](std::string_view section, std::shared_ptr<FishingFishListListData>& list) {
      for (const FishRow& row : ReadTables<FishingRows>().Fish) {
        if (row.Section != section || !row.LivesIn(spot)) continue;
        if (!list) list = std::make_shared<FishingFishListListData>();
        auto& fish = *list->List.emplace_back(std::make_shared<FishingFishData>());
        Describe(transaction, fish, row.Code);
        if (row.Type == "fish") Measure(fish, fish.MaxSize);
        list->Count += fish.Count > 0;
        ++list->Total;
      }
      if (list && section == "limited") list->Term = TermOf(*FindSpot(spot), transaction.Now);
      if (!list || section != "popup") return;
      SpotRow week;
      week.Days = 7;
      list->Term = TermOf(week, transaction.Now);
    };
    reply.Describe(fill);
    return reply;
  });

  game.Add([](Transaction& transaction, const FishingRewardListCommand& command) {
    const SpotRow& spot = *FindSpot(SpotAsked(command.Code));
    FishingRewardListData reply;
    auto& list = spot.Days > 0 ? reply.Limited : reply.Base;
    list = std::make_shared<FishingRewardListListData>();
    list->List = RewardsAt(transaction, spot.Code);
    for (const auto& reward : list->List) reward->Term = TermOf(spot, transaction.Now);
    return reply;
  });

  // ---- Commands at the water

  const auto look = []<class Reply>(Transaction& transaction, Reply reply) {
    Fill(transaction, Here(transaction).Code);
    DescribeSigns(transaction, reply);
    return reply;
  };
  game.Add([=](Transaction& transaction, const FishingAreaStatusCommand&) {
    return look(transaction, FishingAreaStatusData());
  });
  game.Add([=](Transaction& transaction, const FishingSignsGetCommand&) {
    return look(transaction, FishingSignsGetData());
  });

  game.Add([](Transaction& transaction, const FishingFishNibbleCommand& command) {
    Here(transaction);
    FishingState::Sign& sign = *Find(transaction.Change<FishingState>(), command.Hash);
    if (!sign.HasBitten) Pay(transaction, {{BAIT, 1}});
    sign.HasBitten = true;
    FishingFishNibbleData reply;
    reply.Bait = std::make_shared<FishingFishNibbleBaitData>();
    reply.Bait->Current = Owned(transaction, BAIT);
    return reply;
  });

  game.Add([](Transaction& transaction, const FishingCatchSuccessCommand& command) {
    const std::string& spot = Here(transaction).Code;
    FishingState& state = transaction.Change<FishingState>();
    const auto sign = Find(state, command.Hash);
    if (!sign->HasBitten) throw Refused("request.invalid");
    const FishingState::Sign fish = *sign;
    state.Signs.erase(sign);
    FishingCatchSuccessData reply;
    reply.List.push_back(Land(transaction, fish, reply));
    if (transaction.Now < transaction.World.State.BumperEnd)
      reply.List.push_back(Land(transaction, Draw(spot, "normal"), reply));
    Fill(transaction, spot);
    reply.Today = Today(transaction);
    reply.Signs = ShowSigns(transaction);
    return reply;
  });

  game.Add([](Transaction& transaction, const FishingCatchFailureCommand& command) {
    const std::string& spot = Here(transaction).Code;
    FishingState& state = transaction.Change<FishingState>();
    state.Signs.erase(Find(state, command.Hash));
    Fill(transaction, spot);
    FishingCatchFailureData reply;
    reply.Signs = ShowSigns(transaction);
    return reply;
  });

  game.Add([&](Transaction& transaction, const FishingItemUseCommand& command) {
    constexpr size_t CALLED = 5;
    constexpr int64_t CHUM_LASTS = 10 * MINUTE;
    const std::string& spot = Here(transaction).Code;
    const ItemRow* const item = Tables::Find(Tables::Get().Items, command.Code.value_or(""));
    if (!item || CategoryOf(item->Code).empty() || TypeOf(item->Code) != "fishing") throw Refused("item.notUsable");
    Fill(transaction, spot);
    FishingState& state = transaction.Change<FishingState>();
    if (state.Signs.empty()) throw Refused("item.notUsable");
    if (item->Code == CHUM) {
      if (transaction.Now < state.ChumEnd) throw Refused("item.notUsable");
      Pay(transaction, {{CHUM, 1}});
      state.ChumSpot = spot;
      state.ChumFrom = transaction.Now;
      state.ChumEnd = transaction.Now + game.ScaledDuration(CHUM_LASTS);
      Fill(transaction, spot);
      transaction.PushAt(state.ChumEnd, "call.request", LookAgain("chum"));
      // Players who are elsewhere by then need this push: it makes clients update their badges.
      transaction.PushAt(state.ChumEnd, "fishing.abundance.event", "{}");
    } else if (item->Code == SHELL) {
      Pay(transaction, {{SHELL, 1}});
      state.Signs.clear();
      while (state.Signs.size() < CALLED) state.Signs.push_back(Draw(spot, "highRare"));
      const auto& fish = ReadTables<FishingRows>().Fish;
      const auto king =
          std::ranges::find_if(fish, [&](auto& row) { return row.Rarity == RAREST && row.LivesIn(spot); });
      if (!state.HasCalled && king != fish.end()) {
        // The first shell always brings the rarest fish of the spot.
        state.HasCalled = true;
        state.Signs.front() = Draw(spot, RAREST);
      }
    }
    FishingItemUseData reply;
    reply.Item = item->Code;
    reply.Motion = item->Motion;
    reply.Effects.push_back(std::make_shared<FishingItemEffectData>());
    reply.Effects.back()->Type = CategoryOf(item->Code);
    reply.Effects.back()->Power = int32_t(state.Signs.size());
    reply.Fishing = std::make_shared<FishingSignsGetData>();
    DescribeSigns(transaction, *reply.Fishing);
    return reply;
  });
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::FishingState)
