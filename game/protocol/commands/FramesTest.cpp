// Tests of the exact JSON that the server expects: the order of arguments, and which are null, empty or omitted.
#include "game/protocol/CommandTest.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/Clothes.h"
#include "game/protocol/commands/CutScenes.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/protocol/commands/Furniture.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Login.h"
#include "game/protocol/commands/Profile.h"
#include "game/protocol/commands/Shop.h"
#include "game/protocol/commands/UserSetting.h"
#include "game/protocol/commands/Visitors.h"

using namespace Halvo;

TEST(Frames, MatchTheProtocol) {
  AreaSaveCommand chairMoved;
  chairMoved.Furniture.Move = {
      {.X = 1, .Y = 2, .Z = 0, .FromX = 3, .FromY = 4, .FromZ = 0, .Direction = 1, .Sequence = 7}};
  AreaSaveCommand newSky;
  newSky.Sky = "furniture_landsky_1908_standard";
  const struct {
    std::string Sent, Expected;
  } frames[] = {
      // saving an area sends only the changes, and a request number even if nobody waits for the answer
      {Args(chairMoved), R"({"furnitures":{"place":[],"move":[{"x":1,"y":2,"z":0,"fromX":3,"fromY":4,"fromZ":0,)"
                         R"("direction":1,"sequence":7}],"remove":[]},"_req":0})"},
      {Args(newSky), R"({"landsky":"furniture_landsky_1908_standard","_req":0})"},
      // a move contains only the arguments that are set; the end of a move always contains the action
      {Args(AreaUserMoveCommand{.X = 1, .Y = -2, .Z = 0}), R"({"x":1,"y":-2,"z":0})"},
      {Args(AreaUserMoveEndCommand{.X = 1, .Y = 2, .Z = 0, .Direction = 3}),
       R"({"x":1,"y":2,"z":0,"direction":3,"actionCode":null})"},
      // unset texts are null
      {Args(BbsPostListCommand{.TopicId = "t", .Size = 30}),
       R"({"topicId":"t","sinceId":null,"maxId":null,"size":30})"},
      {Args(BbsPostCreateCommand{.TopicId = "t", .Body = "b"}), R"({"topicId":"t","body":"b","replyTo":null})"},
      {Args(UserItemListCommand{}), R"({"type":null,"category":null,"page":0,"size":0})"},
      {Args(SpotShopListCommand{.Shop = "s"}), R"({"type":null,"category":null,"size":0,"page":0,"shop":"s"})"},
      {Args(UserLoginCommand{}), R"({"ua":null,"apiVersion":null,"userToken":null,"code":null,"sid":null,)"
                                 R"("registrationToken":null,"deviceId":null,"appId":null,"appVersion":null})"},
      {Args(UserStartCommand{.Name = "かぶこ"}),
       R"({"name":"\u304b\u3076\u3053","body":{"color":null,"position":null,"part":null},"thumbnailL":null,"thumbnailR":null})"},
      // an empty title is sent as null
      {Args(UserTrophySaveCommand{.Code = ""}), R"({"code":null})"},
      // the filter is sent even if it is empty
      {Args(UserClothListCommand{.Page = 1, .Size = 60}), R"({"page":1,"size":60,"isCloset":false,"narrow":{}})"},
      {Args(UserClothListCommand{.Narrow = {{"a"}, "b", "c", true}}),
       R"({"page":0,"size":0,"isCloset":false,"narrow":{"itemList":["a"],"search":"b","category":"c","isFavorite":true}})"},
      {Args(ItemGardenTargetListCommand{.Size = 20, .Page = 1}), R"({"size":20,"page":1,"narrow":{}})"},
      // the whole category is moved if no items are named
      {Args(UserClothStoragePickoutCommand{.Category = "head"}), R"({"category":"head"})"},
      {Args(UserFurnitureStoragePickoutCommand{.CategoryList = {"goods"}}), R"({"categoryList":["goods"]})"},
      {Args(SoilPlantCommand{.Code = "plant_vegetable_turnip", .Grids = {{1, 2, 0}}}),
       R"({"code":"plant_vegetable_turnip","grids":[{"x":1,"y":2,"z":0}]})"},
      {Args(FrontLogCommand::Cinema("start_movie", "story00_01")),
       R"({"type":"start_movie","data":{"code":"story00_01"}})"},
      {Args(FrontLogCommand::Cinema("skip_movie", "story00_01", 4)),
       R"({"type":"skip_movie","data":{"code":"story00_01","step":4}})"},
      {Args(UserAdvertisingResetCommand{}), "{}"},
  };
  for (const auto& [sent, expected] : frames) EXPECT_EQ(sent, expected);
}

TEST(CutScenes, AreParsedAndStored) {
  TestCommands<ScenarioGambitExecEventTriggerCommand, ScenarioGambitLotteryCommand>();
  const auto script = ReadResponse<ScenarioGambitData>(*Json::Parse(R"({"id":"story","type":"sidewalk","scenes":[
      [{"sceneId":"1","behavior":"talk","message":"やあ","balloon":{"x":1,"y":2},"ease":3,"params":[1,{"a":null}]},{}],
      [{"sceneId":2,"displayTime":500,"nextNodes":["3"]}]],
      "events":[{"eventId":"e","execSceneIds":[2],"steps":[[{"behavior":"leave"}]]}]})"));
  ASSERT_EQ(script->Scenes.size(), 2u);
  ASSERT_EQ(script->Scenes[0].size(), 2u);
  const ScenarioGambitSceneData& talk = *script->Scenes[0][0];
  EXPECT_EQ(talk.SceneId, 1) << "numbers can be strings";
  EXPECT_EQ(talk.Params.size(), 2u);
  EXPECT_EQ(script->Events[0]->Steps[0][0]->Behavior, "leave");
  EXPECT_EQ(talk.Clone()->Ease, 7);
  EXPECT_NE(talk.Clone()->Balloon, talk.Balloon);

  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(script->ExportFBS(builder));
  ScenarioGambitData stored;
  stored.ImportFBS(*flatbuffers::GetRoot<FbsData::ScenarioGambitFBSData>(builder.GetBufferPointer()));
  ASSERT_EQ(stored.Scenes.size(), 2u);
  EXPECT_EQ(stored.Id + stored.Type + stored.Scenes[0][0]->Message, "storysidewalkやあ");
  EXPECT_EQ(stored.Scenes[0][0]->Balloon->Scale, 1);
  EXPECT_EQ(stored.Scenes[0][0]->DisplayMs, -1) << "the step has no duration";
  EXPECT_EQ(stored.Scenes[1][0]->DisplayMs, 500);
  EXPECT_EQ(stored.Scenes[1][0]->NextNodes, std::vector<std::string>{"3"});
  EXPECT_TRUE(stored.Events.empty());

  talk.Balloon->X.reset();
  flatbuffers::FlatBufferBuilder other;
  EXPECT_THROW(script->ExportFBS(other), std::invalid_argument);
}
