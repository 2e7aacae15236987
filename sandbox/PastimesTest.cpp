// Tests of quests, fairs, fishing and boards.
#include "engine/base/Random.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/CutScenes.h"
#include "game/protocol/commands/Designs.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Fishing.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Notifications.h"
#include "game/protocol/commands/Payment.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/commands/Ranking.h"
#include "game/protocol/commands/Shop.h"
#include "game/protocol/commands/UserSetting.h"
#include "sandbox/Fair.h"
#include "sandbox/GameTest.h"
#include "sandbox/News.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/FishingState.h"
#include "sandbox/records/Progress.h"

namespace {

class Pastimes : public Gardens {
 protected:
  void Change(const std::string& code) { game.ChangeWorld(*Json::Parse(code)); }
  /// Gives something to the player who logged in last.
  void Give(const std::string& code, int count) {
    Change(R"({"give":")" + code + R"(","count":)" + std::to_string(count) + "}");
  }
  /// Logs Taro in again on a new connection.
  void ComeAgain() {
    Sandbox::ConnectedClient client{.Link = &taro};
    client.Player = taro.Code;
    Sandbox::Transaction transaction(game, client);
    Sandbox::GiveLoginRewards(transaction);
    transaction.Commit();
  }
  /// Advances the clock to the start of a week, when limited spots and fairs begin.
  void PassUntilAWeekBegins() {
    constexpr int64_t WEEK = 7 * Sandbox::DAY;
    Pass((std::to_string((WEEK - game.Now() % WEEK) / Sandbox::HOUR + 1) + "h").c_str());
  }
  int32_t Gems(Client& player) { return player.Ask(UserInformationGetCommand())->TesselCoin->Balance; }
};

// ---- News

TEST_F(Pastimes, TheDailyNewsOpenOnceAndPresentsExpire) {
  const auto hasBonus = [&] {
    taro.Ask(InformationGetCommand());
    return taro.Last<InformationNewsData>("information.news")->Loginbonus != nullptr;
  };
  EXPECT_TRUE(hasBonus());
  EXPECT_FALSE(hasBonus());
  ComeAgain();
  EXPECT_TRUE(hasBonus()) << "shown again, since the panel was not closed before the connection broke";
  taro.Ask(SpotShopCheckCommand());
  ComeAgain();
  EXPECT_FALSE(hasBonus()) << "the panel was closed";
  const auto unseen = [&] { return taro.Last<InformationNewsData>("information.news")->Announce->Notification; };
  EXPECT_GT(unseen(), 0);
  taro.Ask(AnnounceListCommand());
  taro.Ask(InformationGetCommand());
  EXPECT_EQ(unseen(), 0);
  ComeAgain();
  EXPECT_FALSE(hasBonus());
  const auto gifts = [&] { return taro.Ask(GiftListCommand())->Notification; };
  const int32_t before = gifts();
  Pass("2h");
  EXPECT_EQ(gifts(), before - 1) << "one gift expires after an hour";
  const auto past = taro.Ask(GiftHistoryListCommand())->List;
  EXPECT_EQ(std::ranges::count(past, true, [](auto& gift) { return gift->Expired; }), 2);
  const auto now = double(game.Now());
  taro.Ask(GiftReceiveAllCommand());
  const auto received = taro.Ask(GiftHistoryListCommand())->List;
  EXPECT_EQ(std::ranges::count_if(received, [&](auto& gift) { return gift->Time >= now; }), before - 1)
      << "the time is that of receipt";
  EXPECT_GE(received.front()->Time, now) << "the latest gift comes first";

  const auto badge = taro.Ask(NotificationCheckCommand())->InformationUI->Spot;
  ASSERT_TRUE(badge);
  EXPECT_TRUE(taro.Ask(InformationSpotGetCommand())->Spot->IsNew);
  taro.Ask(NotificationUpdateCommand{.Type = badge->Type, .Code = badge->Code});
  EXPECT_FALSE(taro.Ask(NotificationCheckCommand())->InformationUI->Spot);
  EXPECT_FALSE(taro.Ask(InformationSpotGetCommand())->Spot->IsNew);
}

TEST_F(Pastimes, NothingIsMissedDuringTheTutorial) {
  const auto setTutorial = [&] {
    Sandbox::ConnectedClient client{.Link = &taro};
    client.Player = taro.Code;
    Sandbox::Transaction transaction(game, client);
    transaction.Change<Sandbox::Player>().IsTutorial = true;
    transaction.Commit();
  };
  const auto presents = [&] { return taro.Ask(GiftListCommand())->List.size(); };
  const auto isWritten = [&] {
    for (int i = 0; i < 20; ++i) game.Tick(1);
    return !taro.Ask(BbsPostListCommand{.TopicId = Sandbox::GardenCodeOf(taro.Code)})->List.empty();
  };
  const size_t before = presents();
  setTutorial();
  Pass("100h");
  EXPECT_EQ(presents(), before);
  EXPECT_FALSE(isWritten());
  taro.Ask(UserTutorialEndCommand());
  EXPECT_TRUE(isWritten()) << "a word of welcome";
  Pass("100h");
  EXPECT_LT(presents(), before);
}

TEST_F(Pastimes, PeriodsArePrintedWithTheirLastDay) {
  const auto end = [&]() -> double {
    const auto pickups = taro.Ask(AnnounceLpListCommand());
    for (auto& one : pickups->List) {
      if (one->Name == "かぶまつり" && one->Term) return one->Term->End;
    }
    return 0;
  };
  PassUntilAWeekBegins();
  const double last = end();
  game.State.Skipped += int64_t(last) - game.Now() + Sandbox::DAY - Sandbox::MINUTE;
  EXPECT_EQ(end(), last) << "it is still there on the evening of that day";
  game.State.Skipped += 2 * Sandbox::MINUTE;
  EXPECT_NE(end(), last);
}

TEST_F(Pastimes, OnlyALaterDayBringsABonus) {
  const int64_t real = game.State.Skipped;
  int64_t before = game.Saved.Find<Sandbox::Diary>(taro.Code)->Days;
  for (const auto& [day, isNew] : {std::pair(1, true),
                                   {0, false},
                                   {1, false},
                                   {2, true},
                                   {1, false},
                                   // After the clock was a year ahead, bonuses must not wait until that later date.
                                   {400, true},
                                   {3, false},
                                   {4, true}}) {
    game.State.Skipped = real + day * Sandbox::DAY;
    ComeAgain();
    const int64_t days = game.Saved.Find<Sandbox::Diary>(taro.Code)->Days;
    EXPECT_EQ(days - before, isNew) << day;
    before = days;
  }
}

TEST_F(Pastimes, BadgesDisappearOnceSeen) {
  const auto marks = [&] {
    const auto all = taro.Ask(NotificationCheckCommand());
    std::string marks;
    const auto add = [&](bool isThere, const char* mark) { marks += isThere ? mark : ""; };
    add(all->Menu && all->Menu->Shop, "shop ");
    add(all->Menu && all->Menu->Gacha, "gacha ");
    add(all->TesselCoinShop != nullptr, "gems ");
    add(all->GardenMenu && all->GardenMenu->Animal, "animals ");
    add(all->GardenMenu && all->GardenMenu->Gardenbook, "designs ");
    return marks;
  };
  EXPECT_EQ(marks(), "shop gacha gems animals designs ");
  taro.Ask(ShopDividudListCommand{.Type = "top", .Size = 30, .Page = 1});
  EXPECT_EQ(marks(), "shop gacha gems animals designs ") << "the mark belongs to the other shop";
  taro.Ask(ShopDedazavListCommand{.Type = "top", .Size = 30, .Page = 1});
  EXPECT_EQ(marks(), "gacha gems animals designs ");
  taro.Ask(GachaTopCommand());
  taro.Ask(PaymentProductsCommand());
  taro.Ask(PcFarmAnimalListCommand());
  taro.Ask(DesignListCommand{.Type = "official", .Page = 1, .Size = 20});
  for (int i = 0; i < 250; ++i) taro.Ask(NotificationUpdateCommand{.Type = "spot", .Code = std::to_string(i)});
  EXPECT_EQ(marks(), "") << "however many others there were";
  EXPECT_FALSE(taro.Ask(NotificationUpdateCommand{.Type = "anything", .Code = "1"}));
  taro.Ask(AreaEnterCommand{.Code = "pinotown"});
  Sandbox::ConnectedClient client{.Link = &taro};
  client.Player = taro.Code;
  Sandbox::Transaction transaction(game, client);
  for (const char* things : {"cloth", "item", "skinset", "furniture"}) Sandbox::MarkItemsSeen(transaction, things);
  transaction.Commit();
  const auto nothing = taro.Ask(NotificationCheckCommand());
  EXPECT_FALSE(nothing->GardenMenu) << "the menu says \"new\" if there is anything about it";
  EXPECT_TRUE(!nothing->Menu || nothing->Menu->Friend) << ToJson(*nothing->Menu);
  Pass("24h");
  EXPECT_THAT(marks(), testing::StartsWith("shop ")) << "the shop has new goods each day, and a new gacha on some days";
  EXPECT_TRUE(taro.Ask(FrontSettingCommand{.Params = {"android_review"}})->UseAndroidReview->Enable);
}

TEST_F(Pastimes, TheNewsSayThatANewFairHasBegun) {
  const auto line = [&] {
    const auto list = taro.Ask(AnnounceListCommand())->List;
    return **std::ranges::find(list, "news_fair", &AnnounceItemData::Code);
  };
  EXPECT_TRUE(line().IsNew);
  taro.Ask(AnnounceReadCommand{.Code = "news_fair"});
  EXPECT_FALSE(line().IsNew);
  Pass("168h");
  EXPECT_TRUE(line().IsNew);
  const auto list = taro.Ask(AnnounceListCommand());
  EXPECT_EQ(list->List.front()->Code, "news_fair");
  Pass("168h");
  EXPECT_EQ(taro.Ask(AnnounceListCommand())->Notification, 1) << "the others have been listed already";
}

// ---- Past events

TEST_F(Pastimes, PastEventsOpenForTheDaysThatWerePaid) {
  const auto list = taro.Ask(ArchiveListCommand());
  ASSERT_EQ(list->List.size(), 2u);
  EXPECT_TRUE(list->Sale->ExistSale());
  EXPECT_FALSE(list->List.front()->Quest->Term);
  EXPECT_FALSE(taro.Ask(InformationGetCommand())->Archive);
  const auto condition = taro.Ask(ArchiveConditionGetCommand{.EventId = "starboat"});
  ASSERT_EQ(condition->Sale->List.size(), 3u);
  EXPECT_TRUE(condition->IsFirst && !condition->Current);

  const ArchiveOpenCommand aDay{.EventId = "starboat", .Days = 1, .IsTesselCoin = true};
  const int32_t gems = Gems(taro);
  for (auto [event, days] : {std::pair("turnipfair", 1), {"nothing", 1}, {"starboat", 0}, {"starboat", -1}}) {
    EXPECT_FALSE(taro.Ask(ArchiveOpenCommand{.EventId = event, .Days = days, .IsTesselCoin = true})) << event << days;
  }
  EXPECT_FALSE(taro.Ask(ArchiveOpenCommand{.EventId = "starboat", .Days = 3})) << "the player has too little time sand";
  EXPECT_TRUE(taro.Ask(aDay)->Success);
  EXPECT_TRUE(taro.Ask(aDay)->Success) << "a repeated command, as after a lost reply, costs nothing";
  EXPECT_EQ(Gems(taro), gems - 5);

  const auto step = [&] { return taro.Ask(InformationGetCommand())->Archive; };
  EXPECT_EQ(step()->QuestId, "event_starboat_1");
  game.ChangeWorld(*Json::Parse(R"({"clear":"event_starboat_1"})"));
  EXPECT_EQ(taro.Ask(InformationGetCommand())->Lists->QuestComplete.front()->QuestId, "event_starboat_1");
  const auto changed = taro.Ask(UserSkinsetSaveCommand{.Code = "skinset_star"});
  ASSERT_TRUE(changed) << "this step must give the frame that the next one asks for: " << taro.Refusal;
  ASSERT_TRUE(changed->Lists);
  EXPECT_EQ(changed->Lists->QuestProceed.front()->Label, "event") << "clients know past events by this label";
  Pass("25h");
  taro.ReceivedNames.clear();
  game.Tick(0);
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("information.get"));
  EXPECT_FALSE(taro.Ask(UserSkinsetSaveCommand{.Code = ""})->Lists) << "no progress while the event is closed";
  EXPECT_TRUE(step()) << "still shown, so that the player can extend the event";
  const auto over = taro.Ask(ArchiveConditionGetCommand{.EventId = "starboat"});
  EXPECT_FALSE(over->IsFirst || over->Current || over->Sale->ExistSale());
  EXPECT_TRUE(taro.Ask(ArchiveCloseCommand())->Success);
  EXPECT_FALSE(step());

  constexpr const char* SAND = "material_timesand_normal";
  Give(SAND, 2);
  EXPECT_TRUE(taro.Ask(ArchiveOpenCommand{.EventId = "starboat", .Days = 1})) << taro.Refusal;
  const auto things = taro.Ask(UserInformationGetCommand())->Item;
  const auto sand = std::ranges::find(things, SAND, [](auto& thing) { return thing->Code; });
  ASSERT_NE(sand, things.end()) << "clients keep their old count of items that the reply leaves out";
  EXPECT_EQ((*sand)->Quantity, 0);

  for (const char* event : {"starboat", "turnipfair"}) {
    const auto information = taro.Ask(InformationEventGetCommand{.EventId = event});
    EXPECT_EQ(information->EventId, event);
    EXPECT_EQ(information->AnnounceLpCode, std::string("topic_") + event);
    EXPECT_TRUE(information->List.front()->QuestId.starts_with(std::string("event_") + event));
  }
  EXPECT_FALSE(taro.Ask(InformationEventGetCommand{.EventId = "nothing"}));
  game.State.Skipped -= 365 * Sandbox::DAY;
  EXPECT_FALSE(taro.Ask(ArchiveListCommand())->Sale->ExistSale())
      << "the end lies too far in the future after the clock was set back";
}

// ---- Fair

TEST_F(Pastimes, TheFairRewardsEarlyPlayersAndHighRanks) {
  PassUntilAWeekBegins();
  const auto early = taro.Ask(PresentchanceListCommand{.EventId = "turnipfair"})->List;
  ASSERT_EQ(early.size(), 2u);
  EXPECT_EQ(early.front()->Status, "current") << "enough rewards are left";
  const int32_t stock = early.back()->Stock;
  Change(R"({"clear":"event_turnipfair_2"})");
  const auto clear = taro.Ask(NotificationCheckCommand());
  ASSERT_TRUE(clear->Lists);
  EXPECT_EQ(clear->Lists->PresentchanceComplete.front()->Drops.size(), 1u);
  EXPECT_EQ(taro.Ask(PresentchanceListCommand{.EventId = "turnipfair"})->List.back()->Status, "complete");
  const auto left = hanako.Ask(PresentchanceListCommand{.EventId = "turnipfair"})->List.back();
  EXPECT_EQ(left->Status, "current");
  EXPECT_EQ(left->Stock, stock - 1);

  Change(R"({"ranking":"running"})");
  const RankingGetCommand overall{.Type = "overall"}, group{.Type = "group"};
  EXPECT_TRUE(taro.Ask(overall)->Ranking.empty());
  EXPECT_EQ(taro.Ask(group)->State, "prepare") << "players can join while the ranking runs";
  Give("rankingPoint", 420);
  const auto running = taro.Ask(overall);
  EXPECT_EQ(running->State, "running");
  EXPECT_EQ(running->GroupState, "running");
  EXPECT_EQ(running->Ranking.size(), 3u);
  const auto mine = std::ranges::find(running->Ranking, taro.Code, [](auto& rank) { return rank->UserCode; });
  ASSERT_NE(mine, running->Ranking.end());
  EXPECT_EQ((*mine)->Point, 420);
  EXPECT_GT(running->NextGroup->NeedPoint, 0);
  const auto rivals = taro.Ask(group)->Ranking;
  EXPECT_GT(rivals.size(), 1u);
  EXPECT_TRUE(std::ranges::all_of(rivals, [](auto& rank) { return rank->Point >= 20; })) << "needed to join a group";

  Change(R"({"ranking":"result"})");
  EXPECT_EQ(hanako.Ask(group)->State, "expired") << "the player has not joined a group";
  const auto hers = hanako.Ask(overall)->Ranking;
  ASSERT_EQ(hers.size(), 1u) << "the page needs an entry for the player";
  EXPECT_TRUE(hers.front()->UserCode == hanako.Code && hers.front()->Rewards.empty());
  EXPECT_EQ(taro.Ask(overall)->Ranking.front()->UserCode, taro.Code);
  const auto gifts = [&] { return taro.Ask(GiftListCommand())->List.size(); };
  const size_t before = gifts();
  taro.Ask(InformationGetCommand());
  const size_t after = gifts();
  taro.Ask(InformationGetCommand());
  EXPECT_GT(after, before);
  EXPECT_EQ(gifts(), after) << "rewarded only once";
  EXPECT_EQ(taro.Ask(RankingRewardListCommand{.Type = "overall"})->Rewards.front()->Rank, "gold");
  EXPECT_EQ(taro.Ask(RankingRewardListCommand{.Type = "group"})->Rewards.size(), 10u);
  EXPECT_FALSE(taro.Ask(RankingGetCommand{.Type = "everything"}));
}

TEST_F(Pastimes, AFairHasOneWinnerAndANewOneIsAnnounced) {
  Change(R"({"ranking":"running"})");
  const auto win = [&](const Client& player, int32_t points) {
    Sandbox::ConnectedClient client;
    client.Player = player.Code;
    Sandbox::Transaction transaction(game, client);
    Sandbox::AddPoints(transaction, points);
    transaction.Commit();
  };
  const auto words = [&](const Client& player) {
    const auto diary = game.Saved.Find<Sandbox::Diary>(player.Code);
    return diary->Parcels.empty() ? "" : diary->Parcels.front().Description;
  };
  const auto hasRanking = [&] { return taro.Ask(InformationGetCommand())->Event->Ranking != nullptr; };
  win(taro, 2000);
  win(hanako, 1000);
  EXPECT_TRUE(hasRanking());
  Pass("7d");
  win(taro, 1);
  hanako.Ask(InformationGetCommand());
  EXPECT_THAT(words(taro), testing::HasSubstr("1ばん"));
  EXPECT_THAT(words(hanako), testing::HasSubstr("2ばん"));

  EXPECT_FALSE(hasRanking());
  game.LogIn(game.OnConnect(taro), *game.Saved.Find<Sandbox::Account>("太郎"));
  taro.ReceivedNames.clear();
  EXPECT_FALSE(hasRanking()) << "the client has reconnected at the start of the day and must first learn of the fair";
  Pass("5s");
  game.Tick(1);
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("information.get"));
  EXPECT_TRUE(hasRanking());

  win(taro, 2000);
  Pass("7d");
  win(taro, 1);
  const std::string trophy = "furniture_goods_trophy-_-2010_fair";
  const auto parcels = game.Saved.Find<Sandbox::Diary>(taro.Code)->Parcels;
  ASSERT_EQ(parcels.size(), 4u) << "two for each fair: among all players, and in the group";
  EXPECT_TRUE(parcels[0].Gives.Has(trophy));
  EXPECT_FALSE(parcels[2].Gives.Has(trophy)) << "there is only one, and it is still in the first parcel";
}

// ---- Fishing

TEST_F(Pastimes, EachBiteCostsOneBait) {
  const AreaEnterCommand pond{.Code = "fishing_1"};
  EXPECT_FALSE(taro.Ask(FishingAreaStatusCommand())) << "only possible at a fishing spot";
  EXPECT_FALSE(taro.Ask(AreaEnterCommand{.Code = "fishing_3"}));
  EXPECT_EQ(taro.Refusal, "area.locked");
  const auto entry = taro.Ask(pond);
  ASSERT_TRUE(entry) << taro.Refusal;
  EXPECT_EQ(entry->Area->Type, "fishing");
  EXPECT_LT(entry->Area->FishingFishData->Size->Min, entry->Area->FishingFishData->Size->Max);
  ASSERT_EQ(entry->Fishing->Signs.size(), 3u);
  hanako.ReceivedNames.clear();
  EXPECT_TRUE(hanako.Ask(pond)->Users.empty());
  EXPECT_THAT(taro.ReceivedNames, testing::Not(testing::Contains("area.user.join")))
      << "players don't see each other at fishing spots";

  const std::string hash = entry->Fishing->Signs.front()->Hash;
  const FishingFishNibbleCommand nibble{.Hash = hash};
  const FishingCatchSuccessCommand pull{.Hash = hash};
  EXPECT_FALSE(taro.Ask(pull)) << "no fish has bitten yet";
  EXPECT_FALSE(hanako.Ask(nibble)) << "the fish belongs to the other player";
  Give("fishing_bait_2010", 10);
  const int32_t baits = taro.Ask(FishingAreaStatusCommand())->Bait->Current;
  EXPECT_EQ(taro.Ask(nibble)->Bait->Current, baits - 1);
  EXPECT_EQ(taro.Ask(nibble)->Bait->Current, baits - 1) << "a repeated command, as after a lost reply, costs nothing";
  const auto caught = taro.Ask(pull);
  ASSERT_TRUE(caught) << taro.Refusal;
  ASSERT_EQ(caught->List.size(), 1u);
  EXPECT_TRUE(caught->List.front()->IsNew);
  EXPECT_EQ(caught->Today->Count, 1);
  EXPECT_EQ(caught->Signs.size(), 3u);
  EXPECT_FALSE(taro.Ask(pull)) << "a fish can be caught only once";
  EXPECT_EQ(taro.Ask(FishingCatchFailureCommand{.Hash = caught->Signs.front()->Hash})->Signs.size(), 3u);

  const auto book = taro.Ask(FishingFishListCommand{.Code = "fishing_1"});
  EXPECT_EQ(book->Popup->Total, 1);
  EXPECT_EQ(book->Base->Total, 5);
  EXPECT_EQ(taro.Ask(FishingRewardListCommand{.Code = "fishing_1"})->Base->List.size(), 1u);
  EXPECT_EQ(taro.Ask(FishingAreaListCommand())->List.size(), 3u);
}

TEST_F(Pastimes, RemovesUnknownFishAndEvents) {
  game.Saved.Put(taro.Code, Sandbox::FishingState{.Spot = "fishing_1", .Signs = {{"a hash", "fish_unknown"}}});
  const auto entry = taro.Ask(AreaEnterCommand{.Code = "fishing_1"});
  ASSERT_TRUE(entry) << taro.Refusal;
  EXPECT_EQ(entry->Fishing->Signs.size(), 3u);
  game.Saved.Put(taro.Code, Sandbox::Progress{.Past = {"unknown", 0, game.Now() + Sandbox::HOUR}});
  EXPECT_FALSE(taro.Ask(ArchiveConditionGetCommand{.EventId = "starboat"})->Current);
}

TEST_F(Pastimes, ChumShellsAndBumperTimeBringMoreFish) {
  PassUntilAWeekBegins();
  taro.Ask(AreaEnterCommand{.Code = "fishing_1"});
  const FishingItemUseCommand chum{.Code = "fishing_chum_2010"}, shell{.Code = "fishing_box_2010"};
  EXPECT_FALSE(taro.Ask(chum)) << "the player has no chum";
  for (const char* thing : {"fishing_bait_2010", "fishing_chum_2010", "fishing_box_2010"}) Give(thing, 2);
  const auto used = taro.Ask(chum);
  ASSERT_TRUE(used) << taro.Refusal;
  EXPECT_EQ(used->Fishing->Signs.size(), 5u);
  EXPECT_TRUE(used->Fishing->Chum->IsActive);
  EXPECT_FALSE(taro.Ask(chum)) << "chum is already active here";
  const auto elsewhere = taro.Ask(AreaEnterCommand{.Code = "fishing_2"})->Fishing;
  EXPECT_EQ(elsewhere->Signs.size(), 3u);
  EXPECT_TRUE(elsewhere->Chum->IsActive);
  EXPECT_EQ(elsewhere->Chum->Area->Name, "みずたまいけ");
  EXPECT_FALSE(taro.Ask(chum)) << "chum is still active at another spot";
  taro.Ask(AreaEnterCommand{.Code = "fishing_1"});
  EXPECT_EQ(taro.Ask(shell)->Fishing->Signs.front()->Code, "fish_nushi") << "the first shell calls the rarest fish";
  Pass("11m");
  taro.ReceivedNames.clear();
  game.Tick(0);
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("fishing.area.status"));
  EXPECT_FALSE(taro.Ask(FishingAreaStatusCommand())->Chum->IsActive);

  Change(R"({"event":"fishing","minutes":5})");
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("fishing.abundance.event"));
  const std::string king = taro.Ask(FishingAreaStatusCommand())->Signs.front()->Hash;
  taro.Ask(FishingFishNibbleCommand{.Hash = king});
  const auto caught = taro.Ask(FishingCatchSuccessCommand{.Hash = king});
  ASSERT_TRUE(caught) << taro.Refusal;
  EXPECT_EQ(caught->List.size(), 2u);
  ASSERT_TRUE(caught->Lists);
  const QuestCompleteData& hidden = *caught->Lists->QuestComplete.front();
  EXPECT_EQ(hidden.Label, "hiddenFishing");
  EXPECT_THAT(hidden.Drops.front()->Code, testing::StartsWith("furniture_doll_")) << "clients announce a figure";
}

TEST_F(Pastimes, ALimitedSpotCloses) {
  PassUntilAWeekBegins();
  const AreaEnterCommand cape{.Code = "fishing_2"};
  const auto spot = [&] { return *taro.Ask(FishingAreaListCommand())->List[1]; };
  ASSERT_TRUE(spot().Term);
  const auto entry = taro.Ask(cape);
  ASSERT_TRUE(entry) << taro.Refusal;
  EXPECT_EQ(entry->Term->End, spot().Term->End);
  Pass("144h");
  taro.ReceivedNames.clear();
  game.Tick(0);
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("fishing.area.status"));
  EXPECT_THAT(taro.Ask(FishingAreaStatusCommand())->Signs, IsEmpty());
  EXPECT_TRUE(spot().IsLocked && !spot().Conditions.empty() && !spot().Term);
  EXPECT_FALSE(taro.Ask(cape));
  Pass("24h");
  EXPECT_TRUE(taro.Ask(cape)) << taro.Refusal;
}

TEST_F(Pastimes, FishingBadgesShowNewAndActiveSpots) {
  const auto badge = [&](std::string_view kind) {
    const auto list = taro.Ask(NotificationCheckCommand())->Fishing->List;
    const auto found = std::ranges::find(list, kind, [](auto& badge) { return badge->BadgeType; });
    return found == list.end() ? nullptr : *found;
  };
  const auto isNew = [&] { return taro.Ask(FishingAreaListCommand())->List.front()->IsNew; };
  const auto spot = badge("new");
  ASSERT_TRUE(spot);
  // Clients send this when the player touches the badge's button.
  taro.Ask(NotificationUpdateCommand{.Type = spot->Type, .Code = spot->Code});
  EXPECT_FALSE(badge("new"));
  EXPECT_TRUE(isNew()) << "the spot itself stays marked until it is visited";
  ASSERT_TRUE(taro.Ask(AreaEnterCommand{.Code = spot->Code})) << taro.Refusal;
  EXPECT_FALSE(isNew());

  Change(R"({"event":"fishing","minutes":5})");
  const double start = badge("abundance")->Term->Start;
  Pass("1m");
  EXPECT_EQ(badge("abundance")->Term->Start, start);
  Give("fishing_chum_2010", 1);
  ASSERT_TRUE(taro.Ask(FishingItemUseCommand{.Code = "fishing_chum_2010"})) << taro.Refusal;
  Pass("11m");
  taro.ReceivedNames.clear();
  game.Tick(0);
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("fishing.abundance.event"));
  EXPECT_FALSE(badge("inUseChum") || badge("abundance"));
}

TEST_F(Pastimes, OneOfFortyCatchesIsAKing) {
  constexpr int CATCHES = 4000;
  Engine::Random::Seed(1);
  auto signs = taro.Ask(AreaEnterCommand{.Code = "fishing_1"})->Fishing->Signs;
  int kings = 0;
  for (int i = 0; i < CATCHES; ++i) {
    kings += signs.front()->IsKingSize;
    signs = taro.Ask(FishingCatchFailureCommand{.Hash = signs.front()->Hash})->Signs;
  }
  EXPECT_NEAR(kings, CATCHES / 40, 30);
}

// ---- Boards

TEST_F(Pastimes, PlayersWriteOnBoardsAndGetReplies) {
  const BbsPostCreateCommand hello{.TopicId = home, .Body = "こんにちは\n<b>かぶ</b>"};
  EXPECT_FALSE(taro.Ask(hello)) << "the player has not accepted the rules yet";
  for (Client* player : {&taro, &hanako}) EXPECT_TRUE(player->Ask(BbsAgreementAgreeCommand())->Agreed);
  const auto post = taro.Ask(hello);
  ASSERT_TRUE(post) << taro.Refusal;
  EXPECT_FALSE(taro.Ask(BbsPostCreateCommand{.TopicId = home, .Body = "かぶどろぼう"}));
  EXPECT_EQ(taro.Refusal, "bbs.badword");
  EXPECT_FALSE(taro.Ask(hello)) << "a board holds 300 posts";
  EXPECT_EQ(taro.Refusal, "request.frequency");

  EXPECT_EQ(hanako.Ask(BbsNotificationCheckCommand())->New, 1);
  const auto page = hanako.Ask(BbsPostListCommand{.TopicId = home});
  ASSERT_EQ(page->List.size(), 1u);
  EXPECT_EQ(page->List.front()->Body, "こんにちは\n&lt;b&gt;かぶ&lt;/b&gt;");
  EXPECT_TRUE(hanako.Ask(BbsLikeCommand{.PostId = post->PostId, .Like = true})->Liked);
  EXPECT_TRUE(hanako.Ask(BbsLikeCommand{.PostId = post->PostId, .Like = true})->Liked);
  EXPECT_EQ(taro.Ask(BbsPostLikeListCommand{.PostId = post->PostId})->Total, 1);
  const auto answer = hanako.Ask(BbsPostCreateCommand{.TopicId = home, .Body = "やあ", .ReplyTo = post->PostId});
  ASSERT_TRUE(answer) << hanako.Refusal;
  const auto notes = taro.Ask(BbsNotificationListCommand())->List;
  ASSERT_EQ(notes.size(), 2u);
  EXPECT_EQ(notes.back()->Type, "reply");
  EXPECT_EQ(taro.Ask(BbsPostGetCommand{.PostId = notes.back()->Post->Reply})->ReplyUserTo->Code, taro.Code);
  EXPECT_EQ(taro.Ask(BbsNotificationCheckCommand())->New, 0);

  EXPECT_FALSE(taro.Ask(BbsPostDeleteCommand{.PostId = answer->PostId}));
  EXPECT_EQ(taro.Refusal, "bbs.noRemove");
  EXPECT_FALSE(taro.Ask(BbsTopicSaveCommand{.TopicId = home, .Topic = "たろうの いた"}));
  const std::string title = hanako.Ask(BbsPostListCommand{.TopicId = home})->Topic;
  EXPECT_EQ(hanako.Ask(BbsTopicSaveCommand{.TopicId = home, .Topic = "かぶの いた"})->Topic, "かぶの いた");
  EXPECT_EQ(hanako.Ask(BbsTopicSaveCommand{.TopicId = home, .Topic = "　 "})->Topic, title)
      << "an empty title restores the original one";
  EXPECT_FALSE(taro.Ask(BbsTopicSettingSaveCommand{.TopicId = home, .Read = 2, .Write = 2}));
  EXPECT_TRUE(hanako.Ask(BbsPostDeleteCommand{.PostId = post->PostId}))
      << "players can delete posts on their own board";
  EXPECT_FALSE(taro.Ask(BbsPostGetCommand{.PostId = post->PostId}));

  EXPECT_TRUE(taro.Ask(UserProfileGetCommand{.Code = hanako.Code})->Bbs->IsAllowRead);
  hanako.Ask(BbsTopicSettingSaveCommand{.TopicId = home, .Read = 2, .Write = 2});
  EXPECT_FALSE(taro.Ask(UserProfileGetCommand{.Code = hanako.Code})->Bbs->IsAllowRead);
  EXPECT_FALSE(taro.Ask(BbsPostListCommand{.TopicId = home}));
  EXPECT_EQ(hanako.Ask(BbsTopicSettingGetCommand{.TopicId = home})->Write, 2);
}

TEST_F(Pastimes, NewRepliesAndLikesAreCountedOnce) {
  for (Client* player : {&taro, &hanako}) player->Ask(BbsAgreementAgreeCommand());
  const std::string post = taro.Ask(BbsPostCreateCommand{.TopicId = home, .Body = "かぶ"})->PostId;
  const auto like = [&](bool isLiked) { EXPECT_TRUE(hanako.Ask(BbsLikeCommand{.PostId = post, .Like = isLiked})); };
  like(true);
  taro.Ask(BbsNotificationListCommand());
  ASSERT_TRUE(hanako.Ask(BbsPostCreateCommand{.TopicId = home, .Body = "やあ", .ReplyTo = post})) << hanako.Refusal;
  EXPECT_EQ(taro.Ask(BbsNotificationCheckCommand())->New, 1);
  like(false), like(true);
  EXPECT_EQ(taro.Ask(BbsNotificationCheckCommand())->New, 1);
  ASSERT_TRUE(taro.Ask(BbsLikeCommand{.PostId = post, .Like = true}));
  Client jiro{game, "次郎"};
  ASSERT_TRUE(jiro.Ask(BbsLikeCommand{.PostId = post, .Like = true})) << jiro.Refusal;
  const auto notes = taro.Ask(BbsNotificationListCommand{.Size = 1});
  EXPECT_EQ(notes->List.front()->Count, 2) << "one of them liked it twice, and one's own like doesn't count";
}

TEST_F(Pastimes, OnlySentPostsCountAsRead) {
  const auto isNew = [&] { return taro.Ask(BbsTopicListCommand())->List.front()->IsNew; };
  const std::string topic = taro.Ask(BbsTopicListCommand())->List.front()->TopicId;
  const auto last = hanako.Ask(BbsPostListCommand{.TopicId = topic, .Size = 1})->List.front()->PostId;
  taro.Ask(BbsPostListCommand{.TopicId = topic, .MaxId = last});
  EXPECT_TRUE(isNew());
  taro.Ask(BbsPostListCommand{.TopicId = topic, .Size = 1});
  EXPECT_FALSE(isNew());
}

TEST_F(Pastimes, BlockedPlayersSeeNothingOfEachOther) {
  const std::string topic = hanako.Ask(BbsTopicListCommand())->List.front()->TopicId;
  std::map<Client*, std::string> posts;
  for (Client* player : {&taro, &hanako}) {
    player->Ask(BbsAgreementAgreeCommand());
    posts[player] = player->Ask(BbsPostCreateCommand{.TopicId = topic, .Body = "かぶ"})->PostId;
  }
  const auto isShown = [&](Client& reader, Client& writer) {
    const auto list = reader.Ask(BbsPostListCommand{.TopicId = topic})->List;
    return std::ranges::count(list, posts[&writer], [](auto& post) { return post->PostId; }) > 0;
  };
  const auto news = [&] { return hanako.Ask(BbsNotificationCheckCommand())->New; };
  const auto isOnline = [](Client& reader, const std::string& name) {
    const auto found = reader.Ask(FriendSearchCommand{.Query = name})->List;
    return found.front()->IsAllowOnline || found.front()->IsOnline;
  };
  EXPECT_TRUE(taro.Ask(BbsLikeCommand{.PostId = posts[&hanako], .Like = true}));
  EXPECT_EQ(news(), 1);
  EXPECT_TRUE(isShown(taro, hanako) && isOnline(taro, "花子"));

  ASSERT_TRUE(hanako.Ask(UserBlockCommand{.Code = taro.Code, .Block = true}));
  EXPECT_EQ(news(), 0);
  EXPECT_THAT(hanako.Ask(BbsNotificationListCommand())->List, IsEmpty());
  for (auto [one, other, name] : {std::tuple(&taro, &hanako, "花子"), {&hanako, &taro, "太郎"}}) {
    SCOPED_TRACE(name);
    EXPECT_FALSE(isShown(*one, *other) || isOnline(*one, name));
    Pass("5s");  // minimum time between two posts
    for (const bool isRefused :
         {!one->Ask(BbsLikeCommand{.PostId = posts[other], .Like = true}),
          !one->Ask(BbsPostGetCommand{.PostId = posts[other]}),
          !one->Ask(BbsPostCreateCommand{.TopicId = topic, .Body = "かぶ", .ReplyTo = posts[other]})}) {
      EXPECT_TRUE(isRefused);
      EXPECT_EQ(one->Refusal, "bbs.postNotFound");
    }
  }
  EXPECT_TRUE(hanako.Ask(BbsPostReportCommand{.PostId = posts[&taro], .Text = "いやです"}))
      << "a post that was just read can be reported";
  EXPECT_EQ(hanako.Ask(BbsPostGetCommand{.PostId = posts[&hanako]})->LikeCount, 0);
  ASSERT_TRUE(hanako.Ask(UserBlockCommand{.Code = taro.Code, .Block = false}));
  EXPECT_TRUE(isShown(taro, hanako));
}

TEST_F(Pastimes, BoardPagesContinueFromAPost) {
  const std::string topic = hanako.Ask(BbsTopicListCommand())->List.front()->TopicId;
  const auto ask = [&](std::string since, std::string max) {
    return taro.Ask(BbsPostListCommand{.TopicId = topic, .SinceId = since, .MaxId = max, .Size = 10});
  };
  const auto last = ask("", "");
  ASSERT_EQ(last->List.size(), 10u);
  EXPECT_TRUE(last->HasOlder);
  EXPECT_LT(last->List.front()->CreatedAt, last->List.back()->CreatedAt);
  EXPECT_TRUE(ask(last->List.back()->PostId, "")->List.empty());
  const auto older = ask("", last->List.front()->PostId);
  ASSERT_EQ(older->List.size(), 10u);
  EXPECT_LT(older->List.back()->CreatedAt, last->List.front()->CreatedAt);

  taro.Ask(BbsAgreementAgreeCommand());
  const auto mine = taro.Ask(BbsPostCreateCommand{.TopicId = topic, .Body = "かぶ"});
  EXPECT_TRUE(taro.Ask(BbsPostDeleteCommand{.PostId = mine->PostId}));
  const auto deleted = ask(last->List.back()->PostId, "")->List;
  ASSERT_EQ(deleted.size(), 1u);
  EXPECT_EQ(deleted.front()->PostId, "");
  // Clients identify a deleted post by the fields that remain.
  const std::string name = deleted.front()->DeletedBy + std::to_string(deleted.front()->CreatedAt);
  EXPECT_TRUE(ask(name, "")->List.empty());
  EXPECT_EQ(ask("", name)->List.back()->PostId, last->List.back()->PostId);
}

TEST_F(Pastimes, ChangeWorldClosesTheBoards) {
  Change(R"({"event":"board","minutes":5})");
  const auto closed = taro.Ask(BbsCheckAvailableCommand());
  EXPECT_FALSE(closed->IsAvailable);
  EXPECT_EQ(closed->Detail->Expired, game.State.BoardEnd);
  for (const bool isRefused : {!taro.Ask(BbsTopicListCommand()), !taro.Ask(BbsPostListCommand{.TopicId = home})}) {
    EXPECT_TRUE(isRefused);
    EXPECT_EQ(taro.Refusal, "bbs.unavailable");
  }
  Pass("5m");
  EXPECT_TRUE(taro.Ask(BbsCheckAvailableCommand())->IsAvailable);
}

TEST_F(Pastimes, BotsCookWhilePlayersWatch) {
  ASSERT_TRUE(taro.Ask(AreaEnterCommand{.Code = "land-donguri1"})) << taro.Refusal;
  taro.ReceivedNames.clear();
  for (int i = 0; i < 60; ++i) game.Tick(1);
  EXPECT_THAT(taro.ReceivedNames, testing::IsSupersetOf({"area.user.state", "grids.harvest", "recipe.make"}));
}

TEST_F(Pastimes, BotsTalkInTopicsAndLikePosts) {
  const std::string topic = hanako.Ask(BbsTopicListCommand())->List.front()->TopicId;
  hanako.Ask(BbsAgreementAgreeCommand());
  const std::string post = hanako.Ask(BbsPostCreateCommand{.TopicId = topic, .Body = "かぶ"})->PostId;
  Pass("1m");
  for (int i = 0; i < 60; ++i) game.Tick(1);
  EXPECT_EQ(hanako.Ask(BbsPostGetCommand{.PostId = post})->LikeCount, 3);
  Pass("1h");
  for (int i = 0; i < 60; ++i) game.Tick(1);
  EXPECT_EQ(hanako.Ask(BbsPostListCommand{.TopicId = topic, .SinceId = post})->List.size(), 1u);
}

TEST_F(Pastimes, BotsReplyToPosts) {
  hanako.Ask(BbsAgreementAgreeCommand());
  const auto post = hanako.Ask(BbsPostCreateCommand{.TopicId = "land-donguri1", .Body = "いけは どこ？"});
  ASSERT_TRUE(post) << hanako.Refusal;
  Pass("10s");
  for (int i = 0; i < 20; ++i) game.Tick(1);
  EXPECT_EQ(hanako.Ask(BbsPostGetCommand{.PostId = post->PostId})->LikeCount, 1);
  const auto board = hanako.Ask(BbsPostListCommand{.TopicId = "land-donguri1"});
  ASSERT_TRUE(board->List.back()->ReplyUserTo);
  EXPECT_EQ(board->List.back()->ReplyUserTo->Code, hanako.Code);
  const auto own = hanako.Ask(BbsPostListCommand{.TopicId = home});
  ASSERT_EQ(own->List.size(), 1u) << "a bot has welcomed the player";
  hanako.Ask(BbsPostDeleteCommand{.PostId = own->List.front()->PostId});
  for (int i = 0; i < 20; ++i) game.Tick(1);
  EXPECT_TRUE(hanako.Ask(BbsPostListCommand{.TopicId = home})->List.empty()) << "bots welcome a player only once";
}

// ---- People

TEST_F(Pastimes, RefusesCommandsWithoutAPlayerCode) {
  const AreaUserReportCommand withoutUser{.Category = "1", .Text = "いやです"};
  for (const bool isRefused :
       {!taro.Ask(withoutUser), !taro.Ask(AreaUserProfileGetCommand()), !taro.Ask(UserProfileGetCommand{.Code = ""})}) {
    EXPECT_TRUE(isRefused);
    EXPECT_EQ(taro.Refusal, "user.noUser");
  }
}

TEST_F(Pastimes, ThreeBadMessagesMuteThePlayer) {
  taro.Ask(ChatAgreementAgreeCommand());
  for (const char* const why : {"area.badword", "area.badword", "area.badword", "area.talkSuspended"}) {
    EXPECT_FALSE(taro.Ask(AreaUserTalkCommand{.Message = "かぶどろぼう"}));
    EXPECT_EQ(taro.Refusal, why);
  }
  hanako.ReceivedNames.clear();
  taro.Ask(AreaUserTypingCommand{.IsTyping = true});
  EXPECT_THAT(hanako.ReceivedNames, IsEmpty()) << "not sent while the player is muted";
  const auto status = taro.Ask(ChatStatusCommand());
  EXPECT_FALSE(status->IsAvailable);
  EXPECT_EQ(status->Detail->Type, "suspended");
  Pass("10m");
  EXPECT_TRUE(taro.Ask(AreaUserTalkCommand{.Message = "かぶ"})) << taro.Refusal;
}

TEST_F(Pastimes, TypingIsNotShownWhereChatIsForbidden) {
  hanako.Ask(UserSettingChatSaveCommand{.Chat = 2});
  hanako.ReceivedNames.clear();
  taro.Ask(AreaUserTypingCommand{.IsTyping = true});
  EXPECT_THAT(hanako.ReceivedNames, IsEmpty());
  EXPECT_FALSE(taro.Ask(ChatStatusCommand()));
  EXPECT_EQ(taro.Refusal, "area.talkNoOwnerAllow");
  EXPECT_TRUE(hanako.Ask(ChatStatusCommand())->IsAvailable);
}

TEST_F(Pastimes, RecommendsOnlyPlayersWhoCanBeVisitedAndAsked) {
  const auto all = taro.Ask(RecommendListCommand());
  for (const auto& one : all->List) {
    EXPECT_TRUE(taro.Ask(AreaEnterCommand{.Code = "land-" + one->Code})) << one->Name << ": " << taro.Refusal;
  }
  const auto first = [&] { return taro.Ask(RecommendListCommand())->List.front()->Code; };
  const std::string code = first();
  ASSERT_TRUE(taro.Ask(FriendRequestCommand{.Code = code})) << taro.Refusal;
  EXPECT_NE(first(), code);
}

TEST_F(Pastimes, BotsBecomeFriendsAfterAWhile) {
  ASSERT_TRUE(taro.Ask(FriendRequestCommand{.Code = "kotori01"})) << taro.Refusal;
  ASSERT_TRUE(taro.Ask(FriendRequestCommand{.Code = hanako.Code})) << taro.Refusal;
  const auto openRequests = [&] { return taro.Ask(FriendRequestListCommand())->List.size(); };
  game.Tick(1);
  EXPECT_EQ(openRequests(), 2u) << "bots take a while to answer";
  Pass("1m");
  game.Tick(1);
  EXPECT_EQ(openRequests(), 1u) << "only the request to a real player is left";
  const auto friends = taro.Ask(FriendListCommand());
  EXPECT_EQ(friends->List.front()->Code, "kotori01");
  EXPECT_EQ(friends->Notification->Approved, 1);
}

TEST_F(Pastimes, ABotAsksOnlyNewPlayersToBeFriends) {
  const auto isAsked = [](Client& player) {
    const auto requests = player.Ask(FriendReceiveListCommand())->List;
    return std::ranges::count(requests, "donguri1", [](auto& one) { return one->Code; }) == 1;
  };
  Pass("20m");
  Client jiro(game, "次郎");
  for (int i = 0; i < 4; ++i) game.Tick(1);
  EXPECT_TRUE(isAsked(jiro));
  EXPECT_FALSE(isAsked(taro)) << "he may have refused the bot before the server was restarted";
}

TEST_F(Pastimes, PlayersAreNotifiedOfRequestsFriendsAndHelp) {
  const auto isNotified = [](Client& player) {
    const auto pushes = std::exchange(player.ReceivedNames, {});
    return std::ranges::count(pushes, "fishing.abundance.event") > 0;
  };
  ASSERT_TRUE(taro.Ask(FriendRequestCommand{.Code = hanako.Code})) << taro.Refusal;
  EXPECT_TRUE(isNotified(hanako));
  isNotified(taro);
  ASSERT_TRUE(hanako.Ask(FriendApproveCommand{.Code = taro.Code})) << hanako.Refusal;
  EXPECT_TRUE(isNotified(taro));

  ASSERT_TRUE(hanako.Ask(SoilPlantCommand{.Code = "plant_vegetable_turnip", .Grids = row})) << hanako.Refusal;
  const auto hearts = [&] { return taro.Ask(FriendSearchCommand{.Query = "花子"})->List.front()->Left; };
  EXPECT_EQ(hearts(), 3);
  for (const bool isFirst : {true, false, true}) {
    const GridData plant = row[size_t(3 - hearts())];
    isNotified(hanako);
    ASSERT_TRUE(taro.Ask(GridsHelpCommand{.Grids = {plant}})) << taro.Refusal;
    EXPECT_EQ(isNotified(hanako), isFirst) << "until she has looked who helped";
    if (!isFirst) hanako.Ask(HelpListCommand{.Size = 20, .Page = 1});
  }
  EXPECT_EQ(hearts(), 0);
}

TEST_F(Pastimes, TownspeopleHaveProfilesAndGiveItems) {
  EXPECT_EQ(taro.Ask(UserProfileGetCommand{.Code = "emily"})->Name, "すずな");
  EXPECT_EQ(taro.Ask(FriendListCommand())->List.front()->Code, "npc_merle");
  EXPECT_EQ(taro.Ask(FriendSearchCommand{.Query = "どんぐり"})->List.front()->Left, 3);
  const auto forest = taro.Ask(AreaEnterCommand{.Code = "grandpaforest"});
  ASSERT_TRUE(forest) << taro.Refusal;
  EXPECT_EQ(forest->Help->Left->Area, 0) << "nobody can be helped in a public area";
  EXPECT_FALSE(taro.Ask(ScenarioGambitLotteryCommand())->Scenes.empty());
  const auto tap = [&](const char* id) { return taro.Ask(ScenarioGambitExecEventTriggerCommand{.Id = id}); };
  EXPECT_EQ(tap("spine_npc_pixy_dividud")->ShopCode, "npc_dividud");
  EXPECT_EQ(tap("spine_npc_non")->Drops.size(), 1u);
  EXPECT_TRUE(tap("spine_npc_non")->Drops.empty()) << "one gift a day";
  EXPECT_FALSE(tap("spine_npc_rabbit")) << "this character is not in the area";
}

}  // namespace
