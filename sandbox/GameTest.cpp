#include "sandbox/GameTest.h"

#include "engine/base/DuplicateNameError.h"
#include "engine/data/Picture.h"
#include "game/core/names/Amounts.h"
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Notifications.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/commands/Recipes.h"
#include "game/protocol/commands/Shop.h"
#include "game/protocol/commands/UserSetting.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Accounts.h"
#include "sandbox/FullDisk.h"
#include "sandbox/Identity.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Belongings.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"

namespace {

constexpr const char* TURNIP = "plant_vegetable_turnip";

TEST_F(Gardens, ActionsArePushedToOthersInTheArea) {
  const auto there = taro.Ask(AreaEnterCommand{.Code = home});
  ASSERT_EQ(there->Users.size(), 2u);
  EXPECT_EQ(there->Owner->Code, hanako.Code);
  EXPECT_TRUE(hanako.Ask(UserSettingSaveCommand{.Land = 2})->Success);
  EXPECT_TRUE(taro.Ask(AreaEnterCommand{.Code = home})) << "players in the garden may stay";
  EXPECT_TRUE(hanako.Ask(UserSettingSaveCommand{.Land = 0})->Success);
  EXPECT_THAT(hanako.ReceivedNames, IsEmpty()) << "not announced, since he was in the garden already";
  for (auto& place : {Sandbox::GardenCodeOf(taro.Code), home}) taro.Ask(AreaEnterCommand{.Code = place});
  EXPECT_THAT(hanako.ReceivedNames, ElementsAre("area.user.leave", "area.user.join"));
  EXPECT_EQ(hanako.Last<AreaUserJoinData>("area.user.join")->User->Name, "太郎");

  hanako.ReceivedNames.clear();
  EXPECT_FALSE(taro.Ask(AreaUserTalkCommand{.Message = "やあ"}));
  EXPECT_EQ(taro.Refusal, "area.talkNoAgreement");
  EXPECT_TRUE(taro.Ask(ChatAgreementAgreeCommand())->Agreed);
  taro.Ask(AreaUserMoveCommand{.X = 3, .Y = 4, .Z = 0});
  taro.Ask(AreaUserMoveEndCommand{.X = 3, .Y = 4, .Z = 0, .Direction = 2, .ActionCode = "joy"});
  taro.Ask(AreaUserStateCommand{.State = "Help"});
  taro.Ask(AreaUserTypingCommand{.IsTyping = true});
  taro.Ask(AreaUserTalkCommand{.Message = "やあ"});
  taro.Ask(AreaUserActionCommand{.ActionCode = "action_hello"});
  EXPECT_THAT(hanako.ReceivedNames, ElementsAre("area.user.move", "area.user.moveend", "area.user.state",
                                                "area.user.typing", "area.user.talk", "area.user.action"));
  EXPECT_EQ(hanako.Last<AreaUserMoveData>("area.user.moveend")->ActionCode, "joy");
  EXPECT_EQ(hanako.Last<AreaUserTalkData>("area.user.talk")->Message, "やあ");
  EXPECT_THAT(taro.ReceivedNames, testing::Contains("area.user.talk")) << "messages are echoed to their writer";

  EXPECT_EQ(hanako.Ask(AreaUserProfileListCommand())->List.size(), 2u);
  EXPECT_FALSE(taro.Ask(AreaUserKickCommand{.Code = hanako.Code}));
  EXPECT_TRUE(hanako.Ask(AreaUserKickCommand{.Code = taro.Code}));
  EXPECT_EQ(taro.Last<AreaUserLeaveData>("area.user.kick")->Code, taro.Code);
  EXPECT_TRUE(taro.Ask(AreaEnterCommand{.Code = home}));
  EXPECT_TRUE(hanako.Ask(UserBlockCommand{.Code = taro.Code, .Block = true}));
  EXPECT_FALSE(taro.Ask(AreaUserTypingCommand())) << "a blocked player leaves the garden";
  EXPECT_FALSE(taro.Ask(AreaEnterCommand{.Code = home}));
  EXPECT_TRUE(taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)}));
  hanako.ReceivedNames.clear();
  taro.Ask(AreaUserActionCommand{.ActionCode = "action_hello"});
  EXPECT_THAT(hanako.ReceivedNames, IsEmpty());

  for (Client* const one : {&hanako, &taro}) EXPECT_TRUE(one->Ask(AreaEnterCommand{.Code = "pinotown"}));
  EXPECT_TRUE(hanako.Ask(ChatAgreementAgreeCommand()));
  taro.ReceivedNames.clear();
  hanako.Ask(AreaUserTypingCommand{.IsTyping = true});
  EXPECT_TRUE(hanako.Ask(AreaUserTalkCommand{.Message = "やあ"}));
  EXPECT_THAT(taro.ReceivedNames, IsEmpty()) << "blocked players receive nothing from each other";
  hanako.Ask(AreaUserTypingCommand{.IsTyping = false});
  EXPECT_THAT(taro.ReceivedNames, ElementsAre("area.user.typing"))
      << "the block may have come while the indicator was shown";

  EXPECT_TRUE(hanako.Ask(UserBlockCommand{.Code = taro.Code, .Block = false}));
  for (Client* const one : {&hanako, &taro}) EXPECT_TRUE(one->Ask(AreaEnterCommand{.Code = home}));
  EXPECT_TRUE(taro.Ask(UserBlockCommand{.Code = hanako.Code, .Block = true}));
  EXPECT_EQ(taro.Last<AreaUserLeaveData>("area.user.kick")->Code, taro.Code)
      << "a player who blocks the owner leaves, too";
  EXPECT_FALSE(taro.Ask(AreaUserTypingCommand()));
}

TEST_F(Gardens, AFullDiskLeavesPlayersWhereTheyAre) {
  for (const char* const place : {"pinotown", "fishing_1"}) {
    {
      const Sandbox::FullDisk disk;
      EXPECT_FALSE(taro.Ask(AreaEnterCommand{.Code = place}));
      EXPECT_EQ(taro.Refusal, "server.diskFull");
      EXPECT_FALSE(hanako.Ask(UserBlockCommand{.Code = taro.Code, .Block = true}));
    }
    EXPECT_THAT(hanako.ReceivedNames, IsEmpty()) << "nobody has left";
    EXPECT_THAT(taro.ReceivedNames, IsEmpty());
    EXPECT_EQ(hanako.Ask(AreaUserProfileListCommand())->List.size(), 2u);
  }
}

TEST_F(Gardens, ErrorsAreSentEvenIfNoReplyIsExpected) {
  const auto refusal = [&](const std::string& frame) {
    taro.Refusal.clear();
    game.OnFrame(taro, frame);
    return taro.Refusal;
  };
  EXPECT_EQ(refusal(R"(area.user.talk:{"message":"やあ"})"), "area.talkNoAgreement");
  EXPECT_TRUE(hanako.Ask(AreaUserKickCommand{.Code = taro.Code}));
  EXPECT_EQ(refusal(R"(area.user.move:{"x":3,"y":4})"), "") << "moves after a kick are ignored without an error";
}

TEST_F(Gardens, PlantsCanBeSownWateredHelpedAndHarvested) {
  game.ChangeWorld(*Json::Parse(R"({"clock":"12:00"})"));  // a new game day, so players may help again
  EXPECT_FALSE(taro.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row}));
  EXPECT_EQ(taro.Refusal, "area.mustInSelfArea");
  const auto planted = hanako.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row});
  ASSERT_TRUE(planted) << hanako.Refusal;
  EXPECT_EQ(planted->Plants.size(), 3u);
  EXPECT_EQ(taro.Last<SoilPlantData>("soil.plant")->Plants.back()->Plant->Code, TURNIP);

  EXPECT_FALSE(hanako.Ask(GridsHarvestCommand{.Grids = row}));
  EXPECT_EQ(hanako.Refusal, "grids.notHarvestable");
  Pass("21s");
  const auto watered = hanako.Ask(GridsWaterCommand{.Grids = row});
  ASSERT_TRUE(watered) << hanako.Refusal;
  EXPECT_EQ(watered->Plants.front()->Water, 1);
  const auto helped = taro.Ask(GridsHelpCommand{.Grids = row});
  ASSERT_TRUE(helped) << taro.Refusal;
  EXPECT_EQ(helped->Plants.front()->Water, 2);
  EXPECT_EQ(helped->Left->Area, 0);
  EXPECT_EQ(hanako.Last<GridsHelpData>("grids.help")->Plants.front()->Help.begin()->first, taro.Code);
  EXPECT_FALSE(taro.Ask(GridsHelpCommand{.Grids = row}));
  EXPECT_EQ(taro.Refusal, "grids.alreadyHelped");

  Pass("3m");
  const auto harvest = hanako.Ask(GridsHarvestCommand{.Grids = row});
  ASSERT_TRUE(harvest) << hanako.Refusal;
  EXPECT_EQ(harvest->Abundance->Add, 6) << "as many as were harvested";
  EXPECT_EQ(taro.Last<GridsHarvestData>("grids.harvest")->Plants.size(), 3u);
  EXPECT_FALSE(hanako.Ask(GridsHarvestCommand{.Grids = row}));
  EXPECT_EQ(hanako.Refusal, "grids.noPlant");

  game.ChangeWorld(*Json::Parse(R"({"clock":"17:30"})"));
  const auto left = taro.Ask(AreaHelpCheckCommand())->Left;
  EXPECT_EQ(std::pair(left->Today, left->Area), std::pair(15, 0)) << "each garden waits for the next day";
}

TEST_F(Gardens, LuckyPlantsGiveRareItems) {
  taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
  ASSERT_TRUE(taro.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row}));
  for (const std::string item : {"instant_shizukusan_1", "instant_luck_1"}) {
    game.ChangeWorld(*Json::Parse(R"({"give":")" + item + "\"}"));  // given to 太郎
    ASSERT_TRUE(taro.Ask(GridsItemUseCommand{.Code = item, .Grids = {row[0]}})) << taro.Refusal;
  }
  Pass("4m");
  const auto harvest = taro.Ask(GridsHarvestCommand{.Grids = row});
  ASSERT_TRUE(harvest) << taro.Refusal;
  std::vector<int32_t> rare;
  for (auto& drop : harvest->Drops) {
    if (drop->Code == "material_crystal_dew") rare.push_back(int32_t(drop->Value));
  }
  EXPECT_THAT(rare, ElementsAre(4)) << "only the plant with the luck item drops them";
}

TEST_F(Gardens, TimesSavedWithAClockAheadAreCorrected) {
  const auto stamina = [&] { return hanako.Ask(UserStaminaCheckCommand())->Stamina->Value; };
  game.State.Skipped += 5 * Sandbox::HOUR;
  ASSERT_TRUE(hanako.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row})) << hanako.Refusal;
  ASSERT_TRUE(hanako.Ask(GridsWaterCommand{.Grids = row})) << hanako.Refusal;
  EXPECT_EQ(stamina(), 27);
  game.State.Skipped -= 5 * Sandbox::HOUR;
  EXPECT_EQ(stamina(), 27);
  EXPECT_FALSE(hanako.Ask(GridsHarvestCommand{.Grids = row}));
  EXPECT_TRUE(hanako.Ask(AreaEnterCommand{.Code = home}));
  Pass("4m");
  EXPECT_EQ(stamina(), 28);
  EXPECT_TRUE(hanako.Ask(GridsHarvestCommand{.Grids = row})) << hanako.Refusal;
}

TEST_F(Gardens, WateringSkipsPlantsThatNeedNoWater) {
  constexpr const char* DROP = "instant_shizukusan_1";
  game.ChangeWorld(*Json::Parse(R"({"give":"instant_shizukusan_1","count":9})"));  // given to 太郎
  const std::string land = Sandbox::GardenCodeOf(taro.Code);
  taro.Ask(AreaEnterCommand{.Code = land});
  ASSERT_TRUE(taro.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row}));
  const int32_t had = taro.Ask(GridsItemUseCommand{.Code = DROP, .Grids = {row[0]}})->Left;
  const auto used = taro.Ask(GridsItemUseCommand{.Code = DROP, .Grids = row});
  ASSERT_TRUE(used) << taro.Refusal;
  EXPECT_EQ(used->UsedAmount, 2);
  EXPECT_EQ(used->Left, had - 2);
  ASSERT_EQ(used->Plants.size(), 3u);
  EXPECT_TRUE(!used->Plants.front()->IsUnused && used->Plants.back()->IsUnused);
  EXPECT_FALSE(taro.Ask(GridsItemUseCommand{.Code = DROP, .Grids = row}));
  EXPECT_EQ(taro.Refusal, "grids.alreadyFullWater");
}

TEST_F(Gardens, SavedGardensArePushedToVisitors) {
  const auto garden = game.Saved.Find<Sandbox::Garden>(hanako.Code);
  const auto vase = std::ranges::find_if(
      garden->Pieces, [](auto& entry) { return entry.second.Code.find("vase") != std::string::npos; });
  ASSERT_NE(vase, garden->Pieces.end());
  const Coordinate from = Coordinate::From(vase->first);
  AreaSaveCommandMoveData move{.X = 20,
                               .Y = 20,
                               .Z = 0,
                               .FromX = from.X,
                               .FromY = from.Y,
                               .FromZ = from.Z,
                               .Direction = 1,
                               .Sequence = vase->second.Sequence};
  AreaSaveCommand save;
  save.Furniture.Move = {move};
  EXPECT_FALSE(taro.Ask(save));
  const auto saved = hanako.Ask(save);
  ASSERT_TRUE(saved) << hanako.Refusal;
  EXPECT_TRUE(saved->Area->Furnitures.Has("20_20_0"));
  EXPECT_TRUE(taro.Last<AreaUpdateData>("area.save")->Area->Furnitures.Has("20_20_0"));

  save = {};
  save.Background = "";
  const auto bare = hanako.Ask(save);
  ASSERT_TRUE(bare) << hanako.Refusal;
  EXPECT_EQ(bare->Area->Background->Code, "") << "the background can be removed";

  const auto refused = [&](AreaSaveCommand wrong) {
    EXPECT_FALSE(hanako.Ask(wrong));
    return hanako.Refusal;
  };
  AreaSaveCommand wrong;
  wrong.Furniture.Place = {{.Code = vase->second.Code, .X = 21, .Y = 20, .Direction = 0}};
  EXPECT_EQ(refused(wrong), "furniture.noStock");
  wrong.Furniture = {};
  wrong.Furniture.Move = {move};
  wrong.Furniture.Move[0].X = 28;
  EXPECT_EQ(refused(wrong), "area.outOfRange");
  wrong.Furniture.Move = {move};
  wrong.Furniture.Move[0].Z = 900;
  EXPECT_EQ(refused(wrong), "area.outOfRange") << "too high";
  wrong.Furniture.Move[0].Z = 0;
  wrong.Furniture.Move[0].Direction = -1;
  EXPECT_EQ(refused(wrong), "badRequest");
  wrong.Furniture.Move[0].Sequence = 12345;
  EXPECT_EQ(refused(wrong), "furniture.noFurniture");
  const AreaPortalData entry = garden->Entry();
  wrong.Furniture.Move = {
      {.X = -1,
       .FromX = entry.X,
       .FromY = entry.Y,
       .FromZ = entry.Z,
       .Sequence = garden->Pieces.Find(Coordinate(entry.X, entry.Y, entry.Z).ToString())->Sequence}};
  EXPECT_EQ(refused(wrong), "area.outOfRange") << "all else is counted from the entrance";
  wrong.Furniture.Move = {move};
  wrong.Furniture.Move[0].X = entry.X;
  wrong.Furniture.Move[0].Y = entry.Y;
  wrong.Furniture.Move[0].Z = 96;
  EXPECT_EQ(refused(wrong), "area.noEntrance");
  wrong.Furniture.Move[0].Z = 97;
  EXPECT_TRUE(hanako.Ask(wrong)) << "one can walk below it: " << hanako.Refusal;
  wrong.Furniture = {};
  wrong.Furniture.Remove = {{.X = entry.X, .Y = entry.Y, .Z = entry.Z}};
  EXPECT_EQ(refused(wrong), "furniture.unavailable") << "the entrance stays";
  EXPECT_EQ(game.Saved.Find<Sandbox::Garden>(hanako.Code)->Pieces.size(), garden->Pieces.size());
}

/// Clients let players remove everything except the entrance. If the server refused one piece, all other changes would
/// be lost, too.
TEST_F(Gardens, TrophiesCanBeRemovedFromTheGarden) {
  constexpr const char* TROPHY = "furniture_goods_trophy-_-2010_fair";
  game.ChangeWorld(*Json::Parse(std::string(R"({"give":")") + TROPHY + R"(","count":1})"));  // given to 太郎
  taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
  AreaSaveCommand save;
  save.Furniture.Place = {{.Code = TROPHY, .X = 20, .Y = 20, .Direction = 0}};
  ASSERT_TRUE(taro.Ask(save)) << taro.Refusal;
  save.Furniture = {};
  save.Furniture.Remove = {{.X = 20, .Y = 20}};
  EXPECT_TRUE(taro.Ask(save)) << taro.Refusal;
}

TEST_F(Gardens, ADamagedGardenIsRecreatedWithoutOverlaps) {
  using namespace Sandbox;
  ConnectedClient& client = *game.FindClient(hanako.Code);
  Transaction before(game, client);
  GardenSoils& field = before.Change<GardenSoils>();
  const auto soil = field.Soils.begin()->second;
  const Garden first = before.Read<Garden>();
  for (auto& [cell, piece] : first.Pieces) field.Soils[cell] = soil;  // soils on all cells of the former furniture
  before.Commit();
  TobuKit::Sqlite3::Sqlite3Database::Open(folder.Path + "/sandbox.db")
      .Prepare("DELETE FROM records WHERE kind = 'land'")
      .Step();

  Transaction transaction(game, client);
  ReplaceMissing(transaction, transaction.Read<Player>());
  const Garden& land = transaction.Read<Garden>();
  EXPECT_NO_THROW(land.Check(transaction.Read<GardenSoils>().Soils));
  EXPECT_EQ(land.CountOf(Garden::PORTAL), 1);
  EXPECT_EQ(land.CountOf(first.Pieces.begin()->second.Code), first.Pieces.begin()->second.Code == Garden::PORTAL);
  EXPECT_EQ(transaction.Read<Stock>().AtHand(soil->Code), transaction.Read<GardenSoils>().CountOf(soil->Code));
}

TEST_F(Gardens, AnAccountWithADamagedPlayerRecordStartsAgain) {
  TobuKit::Sqlite3::Sqlite3Database::Open(folder.Path + "/sandbox.db")
      .Prepare("DELETE FROM records WHERE kind = 'player' AND key = '" + hanako.Code + "'")
      .Step();
  game.LogIn(game.OnConnect(hanako), *game.Saved.Find<Sandbox::Account>("花子"));
  EXPECT_EQ(game.FindClient(hanako.Code), nullptr) << "a player without a record isn't connected";
}

TEST_F(Gardens, HoldAtMostFiveHundredPieces) {
  constexpr const char* TILE = "furniture_other_stone-tile_wh_1104";
  Sandbox::Garden garden = *game.Saved.Find<Sandbox::Garden>(hanako.Code);
  const auto hang = [&](size_t pieces) {
    while (garden.Pieces.size() < pieces) {
      garden.Put({20, 20, 100 + int32_t(garden.Pieces.size())}, TILE, Direction::FrontLeft);
    }
  };
  hang(501);
  EXPECT_NO_THROW(garden.Check({}));
  hang(502);
  EXPECT_THROW(garden.Check({}), Sandbox::Refused);
}

TEST_F(Gardens, InvalidLooksAndPicturesAreRefused) {
  UserBodySaveCommand look{.Part = std::make_shared<PartData>(),
                           .Color = std::make_shared<ColorData>(),
                           .Position = std::make_shared<PositionData>()};
  EXPECT_TRUE(hanako.Ask(look));
  for (int32_t* const number : {&look.Part->Eye, &look.Color->Hair, &look.Position->EyeX}) {
    const int32_t good = std::exchange(*number, INT32_MIN);
    EXPECT_FALSE(hanako.Ask(look));
    *number = good;
  }
  UserReactionSaveCommand words;
  words.ReactionData.Welcome = std::make_shared<UserReactionData>();
  EXPECT_TRUE(hanako.Ask(words));
  words.ReactionData.Welcome->Bubble = std::string(200'000, 'x');
  EXPECT_FALSE(hanako.Ask(words));

  UserThumbnailSaveCommand face;
  face.ThumbnailL = Base64Image{Engine::Picture(340, 420).ToPng()};
  EXPECT_TRUE(hanako.Ask(face));
  face.ThumbnailL->Png = Engine::Picture(2049, 2049).ToPng();  // a few kilobytes as PNG, 16 MB when decoded
  EXPECT_FALSE(hanako.Ask(face));

  AreaSaveCommand far;  // a pond covers four cells
  far.Furniture.Move = {{.X = INT32_MAX, .Y = INT32_MAX, .FromX = 5, .FromY = 11}};
  EXPECT_FALSE(hanako.Ask(far));
  EXPECT_EQ(hanako.Refusal, "area.outOfRange");
}

/// Players stand to the right of the person they speak with.
TEST(Areas, HaveAFreeCellBesideEachTownsperson) {
  const Sandbox::Tables& tables = Sandbox::Tables::Get();
  for (const Sandbox::PlaceRow& place : tables.Places) {
    std::map<std::string, std::string> blocked;  // furniture by blocked cell
    for (const Sandbox::StandRow& piece : place.Pieces) {
      const Sandbox::FurnitureRow* const row = tables.FindFurniture(piece.Code);
      if (!row) continue;  // a place for a person, not a piece of furniture
      for (const std::string& at : piece.Cells) {
        for (const Sandbox::FurnitureRow::Cell& cell : row->Cells(Coordinate::From(at), piece.Direction)) {
          if (!cell.Walk) blocked.emplace(cell.ToString2D(), piece.Code);
        }
      }
    }
    for (const Sandbox::BridgeRow& bridge : place.Bridge) {
      if (bridge.Person.empty() || bridge.Opens.empty()) continue;
      const auto stand = std::ranges::find(place.Pieces, bridge.Furniture, &Sandbox::StandRow::Code);
      ASSERT_NE(stand, place.Pieces.end());
      const Coordinate person = Coordinate::From(stand->Cells.front());
      EXPECT_EQ(blocked[Coordinate(person.X + 1, person.Y - 1).ToString2D()], "") << place.Code << ' ' << bridge.Person;
    }
  }
}

TEST_F(Gardens, ChangeWorldAppliesEachChange) {
  const auto change = [&](const char* asked) { return game.ChangeWorld(*Json::Parse(asked)); };
  for (const auto& [asked, push] : {std::pair(R"({"event":"boost","minutes":1e300})", "abundance.event"),
                                    {R"({"event":"double"})", "abundance.eventMagnification"},
                                    {R"({"event":"wagon"})", "shop.spot.activate"},
                                    {R"({"event":"gift"})", "information.news"},
                                    {R"({"event":"moved"})", "pcmigrate.complete"},
                                    {R"({"event":"maintenance"})", "maintenance.update"},
                                    {R"({"fair":"end"})", "information.get"},
                                    {R"({"ranking":"result"})", "information.get"}}) {
    taro.ReceivedNames.clear();
    EXPECT_FALSE(change(asked));
    EXPECT_THAT(taro.ReceivedNames, ElementsAre(push)) << asked;
  }
  EXPECT_EQ(taro.Ask(InformationGetCommand())->Event->Ranking->State, "result");
  change(R"({"event":"fishing"})");
  const auto badges = taro.Ask(NotificationCheckCommand())->Fishing->List;
  EXPECT_EQ(std::ranges::count(badges, "abundance", [](auto& badge) { return badge->BadgeType; }), 1);
  change(R"({"event":"sale"})");
  EXPECT_GT(taro.Ask(ShopDedazavCheckCommand())->Expire, 0);
  change(R"({"event":"offer"})");
  EXPECT_EQ(taro.Ask(TargetGachaCheckCommand())->List.front()->Code, "gacha_hello");
  EXPECT_TRUE(change(R"({"clock":"04:59"})"));
  EXPECT_TRUE(change(R"({"stage":"all"})"));
  EXPECT_EQ(taro.Ask(UserInformationGetCommand())->Coin->Balance, 9999);
  EXPECT_EQ(taro.Ask(FriendListCommand())->Total, 26) << "including the friend from the tutorial";

  for (const char* asked :
       {R"({"give":"nothing"})", R"({"give":"coin","count":3000000000})", R"({"event":"x"})", R"({"clock":"25:00"})",
        R"({"skip":"-2h"})", R"({"stage":"x"})", R"({"clear":"x"})", R"({"fair":"x"})", R"({"visit":1})"}) {
    EXPECT_THROW(change(asked), JsonError) << asked;
  }
}

TEST_F(Gardens, NewPlayersBeginAtTheRequestedStage) {
  Sandbox::Accounts accounts(game);
  const std::string seen = accounts.Answer("createUserToken", R"({"deviceId":"a long secret for checkUserToken"})");
  const std::string token((*Json::Parse(seen))["user"]["token"].Text());
  // resetUserToken is called with the token of another server, checkUserToken by a device that has only seen the title.
  for (const std::string method : {"createUserToken", "resetUserToken", "checkUserToken"}) {
    const std::string device = "a long secret for " + method;
    accounts.Answer(method,
                    ToJson(OrderedMap<std::string>{{"deviceId", device}, {"userToken", token}, {"firstStage", "all"}}));
    const std::string id = Sandbox::Fingerprint(device).substr(0, Sandbox::Game::ID_SIZE);
    const auto player = game.Saved.Find<Sandbox::Player>(game.Saved.Find<Sandbox::Account>(id)->Player);
    ASSERT_TRUE(player) << method;
    EXPECT_FALSE(player->IsTutorial);
    EXPECT_EQ(game.Saved.Find<Sandbox::Purse>(player->Code)->Coin, 9999);
    EXPECT_TRUE(game.Saved.Find<Sandbox::Preferences>(player->Code)->Messages.Stamina);
  }
  const std::string other = "a long secret of who plays beside them";
  accounts.Answer("createUserToken", ToJson(OrderedMap<std::string>{{"deviceId", other}}));
  const std::string id = Sandbox::Fingerprint(other).substr(0, Sandbox::Game::ID_SIZE);
  EXPECT_EQ(game.Saved.Find<Sandbox::Account>(id)->Player, "") << "makes an avatar";
}

TEST_F(Gardens, MigrationAndSignInFindTheGardenOnAnyDevice) {
  using Any = TobuKit::Serialization::Json;
  struct Phone {
    std::string Id, Token;
  };
  Sandbox::Accounts accounts(game);
  std::string stage;
  const auto ask = [&](Phone& phone, const std::string& method, Any::List with = {}) {
    Any question(Any::Map{{"deviceId", "a long secret of the " + phone.Id + " phone"},
                          {"userToken", phone.Token},
                          {"firstStage", stage}});
    question.Set("arguments", std::move(with));
    const Any answer = Any::Deserialize(accounts.Answer(method, question.ToString()));
    if (!answer.ContainsKey("user")) return std::string();
    if (answer["user"].ContainsKey("token")) phone.Token = answer["user"]["token"].As<std::string>();
    return answer["user"].ContainsKey("uid") ? answer["user"]["uid"].As<std::string>() : "";
  };
  const auto signIn = [&] { return Any::Deserialize(accounts.Answer("signIn", R"({"account":"mio"})"))["authCode"]; };
  const auto garden = [&](const Phone& phone) { return game.FindAccount(phone.Token)->Player; };

  Phone old{"old"}, next{"next"}, last{"last"};
  ask(old, "createUserToken");
  ask(old, "createGooglePlayMigration", {signIn(), false});  // links a device that has no garden yet
  stage = "garden";
  ask(old, "createUserToken");
  const std::string first = garden(old), id = ask(old, "getUserId");
  ask(old, "createAccountMigration", {id, "かぶかぶ"});
  ask(next, "applyAccountMigration", {id, "かぶかぶ"});
  EXPECT_EQ(garden(next), first);
  ask(old, "createUserToken");
  EXPECT_NE(garden(old), first) << "the old device gets a new garden";
  const std::string nextId = ask(next, "getUserId");
  ask(next, "createAccountMigration", {nextId, "かぶかぶ"});
  ask(last, "applyGooglePlayMigration", {signIn()});
  EXPECT_EQ(garden(last), first);
  ask(next, "applyAccountMigration", {nextId, "かぶかぶ"});
  EXPECT_EQ(garden(next), first);
  EXPECT_NO_THROW(ask(next, "checkGooglePlayMigration", {signIn()}));
  for (const char* const method : {"applyAccountMigration", "applyGooglePlayMigration"}) {
    EXPECT_THROW(ask(next, method), Sandbox::AccountError) << "the arguments are missing";
  }
}

TEST_F(Gardens, TutorialAreaIsNeverFull) {
  const AreaEnterCommand forest{.Code = "grandpaforest"};
  std::vector<std::unique_ptr<Client>> crowd;
  for (size_t i = 0; i < Sandbox::Game::MAX_GUESTS; ++i) {
    crowd.push_back(std::make_unique<Client>(game, "guest" + std::to_string(i)));
    EXPECT_TRUE(crowd.back()->Ask(forest));
  }
  EXPECT_FALSE(taro.Ask(forest));
  EXPECT_EQ(taro.Refusal, "area.fullPeople");
  auto player = *game.Saved.Find<Sandbox::Player>(taro.Code);
  player.IsTutorial = true;
  game.Saved.Put(taro.Code, player);
  EXPECT_TRUE(taro.Ask(forest)) << taro.Refusal;
}

TEST_F(Gardens, MigrationIdsLastUntilUsedOrReplaced) {
  Sandbox::Accounts accounts(game, "garden");
  std::map<std::string, std::string> tokens;  // tokens by device
  const auto ask = [&](const std::string& device, const std::string& method, const std::string& arguments = "[]") {
    const std::string question = R"({"deviceId":"a long secret of )" + device + R"(","userToken":")" + tokens[device] +
                                 R"(","arguments":)" + arguments + "}";
    try {
      const JsonRef answer = Json::Parse(accounts.Answer(method, question));
      if (const auto token = (*answer)["user"]["token"].Text(); !token.empty()) tokens[device] = token;
      return std::string((*answer)["user"]["uid"].Text());
    } catch (const Sandbox::AccountError& e) {
      return std::string(e.what());
    }
  };
  const auto with = [](const std::string& id, const char* password) { return "[\"" + id + "\",\"" + password + "\"]"; };
  ask("old phone", "createUserToken");
  const std::string id = ask("old phone", "getUserId");
  EXPECT_EQ(ask("old phone", "createAccountMigration", with(id, "かぶかぶ")), "");
  Pass("2400h");
  for (int i = 1; i < Sandbox::Accounts::MAX_TRIES; ++i) {
    EXPECT_EQ(ask("new phone", "applyAccountMigration", with(id, "だいこん")), "migration.verificationFailed");
  }
  for (const char* const password : {"だいこん", "かぶかぶ"}) {
    EXPECT_EQ(ask("new phone", "applyAccountMigration", with(id, password)), "migration.blocked");
  }
  Pass("61m");
  EXPECT_EQ(ask("old phone", "applyAccountMigration", with(id, "かぶかぶ")), "") << "the garden is here already";
  std::string typed = " ";
  for (const char sign : id)
    typed += sign < 'A' ? "\xEF\xBC" + std::string(1, char(sign - '0' + 0x90)) : std::string(1, char(sign | 0x20));
  EXPECT_EQ(ask("new phone", "applyAccountMigration", with(typed + "　", "かぶかぶ")), "") << "as keyboards write it";
  EXPECT_EQ(ask("new phone", "applyAccountMigration", with(id, "かぶかぶ")), "") << "the first reply was lost";
  EXPECT_EQ(ask("old phone", "applyAccountMigration", with(id, "かぶかぶ")), "migration.notFound") << "it is used up";

  const std::string next = ask("new phone", "getUserId");
  EXPECT_EQ(ask("new phone", "createAccountMigration", with(next, "にんじん")), "");
  EXPECT_EQ(ask("last phone", "applyAccountMigration", with(next, "にんじん")), "");
  EXPECT_EQ(ask("old phone", "applyAccountMigration", with(next, "にんじん")), "migration.notFound");
}

TEST_F(Gardens, ActionsAdvanceQuests) {
  const auto step = [&] { return hanako.Ask(InformationGetCommand())->Base; };
  EXPECT_EQ(step()->QuestId, "story00_01_v2");
  const auto planted = hanako.Ask(SoilPlantCommand{.Code = TURNIP, .Grids = row});
  ASSERT_TRUE(planted->Lists);
  EXPECT_EQ(planted->Lists->QuestProceed.front()->Task->Progress, 3);
  EXPECT_EQ(step()->List.front()->Tasks.front()->Progress, 3);
  Pass("21s");
  const auto watered = hanako.Ask(GridsWaterCommand{.Grids = row});
  ASSERT_EQ(watered->Lists->QuestComplete.size(), 1u);
  const QuestCompleteData& clear = *watered->Lists->QuestComplete.front();
  EXPECT_EQ(clear.QuestId, "story00_01_v2");
  EXPECT_EQ(clear.Step, 1);
  EXPECT_EQ(clear.Total, 2);
  EXPECT_EQ(clear.Drops.front()->Code, "instant_heal_10");
  // The reply may get lost with the connection, so it is repeated after the next login. Clients send some commands
  // without waiting for the last reply.
  game.OnFrame(hanako, R"(area.user.state:{"state":"Normal"})");
  game.LogIn(game.OnConnect(hanako), *game.Saved.Find<Sandbox::Account>("花子"));
  const auto back = hanako.Ask(AreaEnterCommand{.Code = home});
  ASSERT_TRUE(back->Lists);
  EXPECT_EQ(back->Lists->QuestComplete.front()->QuestId, clear.QuestId);
  EXPECT_FALSE(hanako.Ask(AreaEnterCommand{.Code = home})->Lists) << "sent only once";
  EXPECT_EQ(step()->QuestId, "story00_02_v2");

  // The lake opens with the story's last step. A quest that is completed on demand is reported with the next reply.
  const auto isLocked = [&] {
    return std::ranges::any_of(taro.Ask(AreaMapCommand())->Base->List,
                               [](auto& place) { return place->Code == "uyulake" && place->IsLocked; });
  };
  EXPECT_TRUE(isLocked());
  game.ChangeWorld(*Json::Parse(R"({"clear":"story01_03_v2"})"));
  taro.Ask(AreaUserTypingCommand());
  EXPECT_FALSE(isLocked());
  EXPECT_TRUE(taro.Ask(AreaEnterCommand{.Code = "uyulake"}));
}

TEST_F(Gardens, ANewLevelIsReportedUntilItIsReceived) {
  const auto levels = [&] {
    const auto there = taro.Ask(AreaEnterCommand{.Code = home});
    return there->Lists ? there->Lists->UserLevelup : DataList<UserLevelupData>();
  };
  game.ChangeWorld(*Json::Parse(R"({"give":"garden","count":300})"));  // given to 太郎, the last player who logged in
  for (int lost = 0; lost < 2; ++lost) {
    const auto news = levels();
    ASSERT_EQ(news.size(), 1u);
    EXPECT_EQ(news.front()->Level, 3);
    EXPECT_EQ(news.front()->StaminaMax->From, 30);
    EXPECT_EQ(news.front()->StaminaMax->To, 32);
    game.LogIn(game.OnConnect(taro), *game.Saved.Find<Sandbox::Account>("太郎"));
  }
  levels();
  EXPECT_THAT(levels(), IsEmpty()) << "sent only once";

  game.ChangeWorld(*Json::Parse(R"({"give":"garden","count":300})"));
  EXPECT_EQ(levels().size(), 1u);
  game.ChangeWorld(*Json::Parse(R"({"skip":"10s"})"));
  {
    const Sandbox::FullDisk disk;
    EXPECT_TRUE(taro.Ask(UserHeartbeatCommand())) << taro.Refusal;
  }
  taro.Ask(UserHeartbeatCommand());
  game.LogIn(game.OnConnect(taro), *game.Saved.Find<Sandbox::Account>("太郎"));
  EXPECT_THAT(levels(), IsEmpty()) << "the client has received it before the heartbeat";
}

TEST_F(Gardens, RegisteringACommandTwiceThrows) {
  using Engine::DuplicateNameError, testing::AllOf, testing::HasSubstr, testing::ThrowsMessage;
  const auto another = [](Sandbox::Transaction&, const UserBlockCommand&) {};
  EXPECT_THAT([&] { game.Add(another); },
              ThrowsMessage<DuplicateNameError>(AllOf(HasSubstr("Friends.cpp:"), HasSubstr("GameTest.cpp:"))));
  EXPECT_THAT([] { Sandbox::RecordStore::RegisterKind("player", typeid(Client)); },
              ThrowsMessage<DuplicateNameError>(HasSubstr("Sandbox.Player and Client")));
}

TEST_F(Gardens, AreasAreMarkedNewUntilVisited) {
  const auto news = [&] {
    return std::ranges::count_if(taro.Ask(AreaMapCommand())->Base->List,
                                 [](auto& place) { return place->Notification != nullptr; });
  };
  const auto isMarked = [&] {
    const auto marks = taro.Ask(NotificationCheckCommand());
    return marks->Menu && marks->Menu->Area;
  };
  EXPECT_EQ(news(), 1);
  EXPECT_TRUE(isMarked());
  taro.Ask(AreaEnterCommand{.Code = "pinotown"});
  EXPECT_EQ(news(), 0);
  EXPECT_FALSE(isMarked());
}

TEST_F(Gardens, TheMapShowsClearedQuestsAndPeople) {
  const auto clear = [&](std::string_view label) {
    for (const Sandbox::QuestRow& quest : Sandbox::Tables::Get().Quests) {
      if (quest.Label != label) continue;
      game.ChangeWorld(*Json::Parse(R"({"clear":")" + quest.Code + "\"}"));
      taro.Ask(AreaUserTypingCommand());
    }
  };
  const auto map = [&] { return taro.Ask(AreaMapCommand()); };
  EXPECT_FALSE(map()->Base->Main->IsCleared || map()->Event->Current->IsCleared);
  clear("base");
  clear("event");
  EXPECT_TRUE(map()->Base->Main->IsCleared && map()->Base->Main->Quest);
  EXPECT_TRUE(map()->Event->Current->IsCleared);
  EXPECT_EQ(map()->Event->Current->Quest->Step, 2);
  game.ChangeWorld(*Json::Parse(R"({"fair":"notice"})"));
  EXPECT_FALSE(map()->Event->Current);
}

TEST_F(Gardens, FilmsPlayWhenThePlayerEntersTheirArea) {
  for (const std::string& whose : {taro.Code, hanako.Code}) {
    taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(whose)});
    game.ChangeWorld(*Json::Parse(R"({"clear":"story01_02_v2"})"));
    taro.Ask(AreaUserTypingCommand());
    const auto there = taro.Ask(AreaEnterCommand{.Code = "grandpaforest"});
    ASSERT_TRUE(there && there->Lists);
    EXPECT_EQ(there->Lists->QuestComplete.front()->Cinema->End, "story01_03");
    EXPECT_EQ(there->Lists->QuestComplete.front()->Label, "film") << "the rest was celebrated in the garden";
    taro.Ask(FrontLogCommand::Cinema("start_movie", "story01_03"));
    EXPECT_FALSE(taro.Ask(AreaEnterCommand{.Code = "grandpaforest"})->Lists) << "the film was started";
    taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
    const auto again = taro.Ask(AreaEnterCommand{.Code = "grandpaforest"});
    ASSERT_TRUE(again && again->Lists) << "the player was sent home in the middle";
    EXPECT_EQ(again->Lists->QuestComplete.front()->Label, "film");
    taro.Ask(FrontLogCommand::Cinema("complete_movie", "story01_03"));
    taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
    EXPECT_FALSE(taro.Ask(AreaEnterCommand{.Code = "grandpaforest"})->Lists) << "the film was completed";
  }
}

TEST_F(Gardens, AFilmWaitsForItsPlaceInOtherPublicAreas) {
  taro.Ask(AreaEnterCommand{.Code = "grandpaforest"});
  game.ChangeWorld(*Json::Parse(R"({"clear":"event_turnipfair_2"})"));
  EXPECT_FALSE(taro.Ask(AreaUserTypingCommand())->Lists->QuestComplete.front()->Cinema);
  const auto fair = taro.Ask(AreaEnterCommand{.Code = "event_turnipfair"});
  ASSERT_TRUE(fair && fair->Lists) << taro.Refusal;
  EXPECT_EQ(fair->Lists->QuestComplete.front()->Cinema->End, "event_turnipfair_end");
}

TEST_F(Gardens, UnseenFilmsPlayInStoryOrder) {
  for (const char* quest : {"story01_01_v2", "story01_02_v2"}) {
    game.ChangeWorld(*Json::Parse(R"({"clear":")" + std::string(quest) + R"("})"));
    taro.Ask(AreaUserTypingCommand());
  }
  for (const char* film : {"story01_01", "story01_03"}) {
    const auto there = taro.Ask(AreaEnterCommand{.Code = "grandpaforest"});
    ASSERT_TRUE(there && there->Lists);
    ASSERT_EQ(there->Lists->QuestComplete.size(), 1u) << "clients play only one film for each visit";
    EXPECT_EQ(there->Lists->QuestComplete.front()->Cinema->End, film);
    taro.Ask(FrontLogCommand::Cinema("complete_movie", film));
    taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(taro.Code)});
  }
}

TEST_F(Gardens, RecommendsPlantsThatQuestsAskFor) {
  const auto isRecommended = [&](std::string_view plant) {
    const auto plants = taro.Ask(ItemGardenRecommendListCommand{.Type = "recommend_plant", .Page = 1, .Size = 20});
    return std::ranges::count(plants->List, plant, [](auto& one) { return one->Code; }) == 1;
  };
  constexpr const char *PUMPKIN = "plant_vegetable_pumpkin", *STRAWBERRY = "plant_vegetable_strawberry";
  EXPECT_TRUE(isRecommended(STRAWBERRY)) << "the fair buys it";
  EXPECT_FALSE(isRecommended(PUMPKIN));
  for (const char* quest : {"story00_02_v2", "story01_04_v2", "story02_01_v2"}) {
    game.ChangeWorld(*Json::Parse(R"({"clear":")" + std::string(quest) + R"("})"));
    taro.Ask(AreaUserTypingCommand());
  }
  EXPECT_TRUE(isRecommended(PUMPKIN));
  auto player = *game.Saved.Find<Sandbox::Player>(taro.Code);
  player.IsTutorial = true;
  game.Saved.Put(taro.Code, player);
  EXPECT_FALSE(isRecommended(STRAWBERRY)) << "the fair isn't open to new players";
}

TEST_F(Gardens, CookingUsesUpMaterials) {
  const auto garden = game.Saved.Find<Sandbox::Garden>(taro.Code);
  const auto kitchen = std::ranges::find_if(
      garden->Pieces, [](auto& entry) { return entry.second.Code.find("kitchen") != std::string::npos; });
  const Coordinate at = Coordinate::From(kitchen->first);
  const RecipeMakeCommand soup{.X = at.X, .Y = at.Y, .Z = at.Z, .Recipe = "cooking_turnipsoup", .Num = 2};
  ASSERT_TRUE(taro.Ask(AreaEnterCommand{.Code = "grandpaforest"}));
  EXPECT_FALSE(taro.Ask(soup));
  EXPECT_EQ(taro.Refusal, "area.mustInSelfArea");
  for (const std::string& whose : {hanako.Code, taro.Code}) {  // visitors may use the kitchen, too
    ASSERT_TRUE(taro.Ask(AreaEnterCommand{.Code = Sandbox::GardenCodeOf(whose)}));
    EXPECT_FALSE(taro.Ask(soup));
    EXPECT_EQ(taro.Refusal, "recipe.noMaterials");
  }
  game.ChangeWorld(*Json::Parse(R"({"give":"material_harvest_turnip","count":5})"));
  game.ChangeWorld(*Json::Parse(R"({"give":"material_food_milk","count":2})"));
  const auto cooked = taro.Ask(soup);
  ASSERT_TRUE(cooked) << taro.Refusal;
  EXPECT_EQ(cooked->Quantity, 2);
  EXPECT_EQ(cooked->Materials.front()->Quantity, 1);
  EXPECT_EQ(cooked->Lists->UserStaminaUpdate.front()->Stamina->Value, 28);

  const int32_t many = MAX_QUANTITY;
  for (const char* thing : {"material_harvest_turnip", "material_food_milk", "instant_unlimitedstamina_10"}) {
    game.ChangeWorld(*Json::Parse(R"({"give":")" + std::string(thing) + R"(","count":2000})"));
  }
  ASSERT_TRUE(taro.Ask(UserItemUseCommand{.Code = "instant_unlimitedstamina_10"})) << taro.Refusal;
  RecipeMakeCommand pots = soup;
  pots.Num = many + 1;
  EXPECT_FALSE(taro.Ask(pots));
  pots.Num = many;
  ASSERT_TRUE(taro.Ask(pots)) << taro.Refusal;

  game.ChangeWorld(*Json::Parse(R"({"ranking":"running"})"));
  game.ChangeWorld(*Json::Parse(R"({"give":"material_harvest_strawberry","count":60})"));
  RecipeMakeCommand jam = soup;
  jam.Recipe = "cooking_jam";
  jam.Num = 20;
  const auto points = taro.Ask(jam);
  ASSERT_TRUE(points) << taro.Refusal;
  EXPECT_EQ(points->RankedUp, "overall");
  EXPECT_EQ(taro.Ask(RecipeSeriesListCommand{.Type = "cooking"})->List.front()->Recipes.front(), "cooking_turnipsoup");
  const auto book = taro.Ask(RecipeListCommand{.Type = "craft", .Size = 20, .Page = 2});
  EXPECT_EQ(book->MaxPage, 2);
  EXPECT_FALSE(book->Items.empty());

  // Dishes that a quest asks for are recommended and come first.
  const auto first = [&](const char* type) {
    const auto list = taro.Ask(RecipeListCommand{.Type = type, .Size = 20, .Page = 1, .Narrow = {.IsRecommend = true}});
    return list->Items.empty() ? ""
                               : list->Items.front()->Code + " " + std::to_string(list->Items.front()->QuestTaskCount);
  };
  const auto clear = [&](const std::string& quest) {
    game.ChangeWorld(*Json::Parse(R"({"clear":")" + quest + R"("})"));
    taro.Ask(AreaUserTypingCommand());
  };
  for (const char* quest : {"story00_01_v2", "story00_02_v2", "story01_01_v2"}) clear(quest);
  EXPECT_EQ(first("cooking"), "cooking_turnipsoup 2");
  game.ChangeWorld(*Json::Parse(R"({"give":"material_harvest_turnip","count":4})"));
  game.ChangeWorld(*Json::Parse(R"({"give":"material_food_milk","count":2})"));
  ASSERT_TRUE(taro.Ask(soup)) << taro.Refusal;
  EXPECT_EQ(first("cooking"), "cooking_omelet 3") << "for the crystal that comes beside it";
  const auto plants = taro.Ask(ItemGardenRecommendListCommand{.Type = "recommend_plant", .Page = 1, .Size = 20});
  EXPECT_TRUE(std::ranges::any_of(plants->List, [](auto& one) { return one->Code == "plant_vegetable_tomato"; }));
  EXPECT_EQ(first("craft"), "");
  clear("story01_02_v2");
  EXPECT_EQ(first("craft"), "furniture_goods_lamp_pk_2010 1");
}

}  // namespace
