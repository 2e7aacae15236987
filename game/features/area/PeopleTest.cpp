// Tests of other users in the area: entering, walking, being kicked, and changes by the garden's owner.
#include <gmock/gmock.h>

#include "game/features/area/AreaTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;

namespace {

class AreaPeopleTest : public AreaTest {
 protected:
  void SetUp() override {
    AreaTest::SetUp();
    root->answers["GetFirstSpotShopCode"] = std::string();
    Call("SetCommunicationEnable", true);
  }

  AreaAvatarView* Avatar(const char* key) { return area->View().GardenAvatarDirector.GetAvatar(key); }
  template <class T> void Push(const char* method, T data) { Call(method, std::make_shared<T>(std::move(data))); }
  static AreaUserMoveData At(int x, int y) {
    AreaUserMoveData move;
    move.Code = "you";
    std::tie(move.X, move.Y, move.Z, move.Direction) = std::tuple(x, y, 0, Direction::BackRight);
    return move;
  }
  static AreaUserLeaveData Leaving(const char* code) {
    AreaUserLeaveData left;
    left.Code = code;
    return left;
  }
  static AreaUpdateData Saved(const char* owner) {
    AreaUpdateData saved;
    saved.Area = Garden(owner, {})->Area;
    return saved;
  }
  /// Returns all status changes that were sent since the last call.
  std::string States() {
    std::string states;
    for (auto& asked : std::exchange(root->asked, {})) {
      if (asked->CommandName() != "area.user.state") continue;
      states += *static_cast<const ServerRequest<AreaUserStateCommand>&>(*asked).Payload.State + " ";
    }
    return states;
  }
};

}  // namespace

TEST_F(AreaPeopleTest, EnterWalkAndLeave) {
  Enter(Garden("me", {"me"}));
  AreaUserJoinData joined;
  joined.User = MakeAvatar("you");
  Push("OnBroadcastAreaUserJoin", joined);
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.ShowAreaEnterText,トブyouさんが来ました"));
  Push("OnBroadcastAreaUserWarp", At(3, 3));  // arrives before the avatar is loaded
  RunUntil([&] { return Avatar("user-you"); });
  EXPECT_EQ(Avatar("user-you")->Coord(), Vec3(3, 3));
  Push("OnBroadcastAreaUserMove", At(3, 9));
  RunUntil([&] { return Avatar("user-you")->Coord() == Vec3(3, 9); });
  Push("OnBroadcastAreaUserKick", Leaving("you"));
  EXPECT_FALSE(Avatar("user-you"));
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.SetAreaUserCount,1"));
}

TEST_F(AreaPeopleTest, InvalidPositionsAreIgnored) {
  constexpr int NOWHERE = std::numeric_limits<int>::max();
  const auto entered = Garden("me", {"me", "you"});
  for (auto& user : entered->Users) user->X = user->Y = NOWHERE;
  entered->Area->Portal->X = NOWHERE;
  Enter(entered);
  RunUntil([&] { return Avatar("user-you"); });
  const Vec3 before = Avatar("user-you")->Coord();
  Push("OnBroadcastAreaUserWarp", At(NOWHERE, -1));
  RunFrames(3);
  EXPECT_EQ(Avatar("user-you")->Coord(), before);
  EXPECT_LT(before.x, 3);

  SoilPlantData sown;
  sown.Code = "you";
  sown.Plants.push_back(std::make_shared<PlantPlacementData>());
  sown.Plants.front()->X = NOWHERE;
  sown.Plants.front()->Plant = Plant(Now() + HOUR);
  Push("OnBroadcastSoilPlant", sown);
  RunFrames(60);
  EXPECT_EQ(area->Model.Plants().size(), 9u);
}

TEST_F(AreaPeopleTest, AreUpdatedAfterAReconnect) {
  Enter(Garden("me", {"me", "you"}));
  RunUntil([&] { return Avatar("user-you"); });
  const WeakRef<AreaAvatarView> before = *Avatar("user-you");
  const auto now = Garden("me", {"me", "you"});
  Call("OnReconnect", now);
  EXPECT_TRUE(before) << "nothing is new";
  std::tie(now->Users[1]->X, now->Users[1]->Y) = std::tuple(3, 3);
  now->Users[1]->Body->Color->Hair = 2;
  now->Users.push_back(MakeAvatar("new"));
  std::tie(now->Users[2]->X, now->Users[2]->Y) = std::tuple(4, 4);
  Call("OnReconnect", now);
  EXPECT_FALSE(before);
  RunUntil([&] { return Avatar("user-you") && Avatar("user-new"); });
  EXPECT_EQ(Avatar("user-you")->Coord(), Vec3(3, 3));
  EXPECT_EQ(Avatar("user-new")->Coord(), Vec3(4, 4)) << "not at the entrance";
}

TEST_F(AreaPeopleTest, DoNotDelayAJourneyByTheirClothes) {
  struct SilentLoader final : FolderAvatarLoader {
    int Asked = 0;
    Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string, std::string, bool) override {
      ++Asked;
      co_await AsyncResult<>();
      co_return nullptr;
    }
  } silent;
  AvatarCreator::SetLoader(&silent);
  const auto garden = Garden("me", {"me", "you"});
  garden->Users[1]->Body->Item = {"cloth_head_bear_standard"};
  Enter(garden);
  RunUntil([&] { return silent.Asked > 0; });
  Enter(Garden("friend", {"me"}));
  EXPECT_FALSE(Avatar("user-you"));
  AvatarCreator::SetLoader(&sheets);
}

TEST_F(AreaPeopleTest, StaySeatedInNewClothes) {
  Put("content/item/furniture/json/furniture_goods_chair.json",
      R"({"properties": {"direction": [1, 1, 1, 1], "parts": [{"wall": [0, 0, 0, 0], "sit": true, "sitDirection": 2, "height": 16}]}})");
  Put("content/item/furniture/object/2x/furniture_goods_chair.png", Png(8));
  const auto garden = Garden("me", {"me", "you"});
  Furnish(*garden, "3_3_0", "furniture_goods_chair", 1);
  Enter(garden);
  RunUntil([&] { return Avatar("user-you"); });
  AreaUserMoveData seat = At(3, 3);
  seat.Z = 16;
  Push("OnBroadcastAreaUserWarp", seat);
  RunUntil([&] { return Avatar("user-you")->Avatar().IsSit(); });
  const Direction direction = Avatar("user-you")->Direction();
  EXPECT_NE(direction, Direction::FrontRight);
  AreaUpdateUserData dressed;
  dressed.Code = "you";
  dressed.Body = MakeAvatar("you")->Body;
  const auto dress = [&] {
    dressed.Body = std::make_shared<BodyData>(*dressed.Body);
    Push("OnBroadcastAreaUpdateUser", dressed);
    EXPECT_FALSE(Avatar("user-you"));
    RunUntil([&] { return Avatar("user-you"); });
    RunFrames(2);
    EXPECT_TRUE(Avatar("user-you")->Avatar().IsSit());
    EXPECT_EQ(Avatar("user-you")->Direction(), direction);
  };
  dress();
  AreaUserActionData wave;
  wave.Code = "you";
  wave.ActionCode = "action_hello";
  Push("OnBroadcastAreaUserAction", wave);
  EXPECT_FALSE(Avatar("user-you")->Avatar().IsSit());
  dress();

  GridsWaterData watered;
  watered.Code = "you";
  auto& plant = *watered.Plants.emplace_back(std::make_shared<GridsWaterPlantData>());
  plant.X = plant.Y = 5;
  Push("OnBroadcastGridsWater", watered);
  RunUntil([&] { return !Avatar("user-you")->Avatar().IsSit(); });
  RunUntil([&] { return Avatar("user-you")->Avatar().IsSit(); });
}

TEST_F(AreaPeopleTest, FinishTheirWorkBeforeIdling) {
  Enter(Garden("me", {"me", "you"}));
  RunUntil([&] { return Avatar("user-you"); });
  const auto setState = [&](const char* name) {
    AreaUserStateData state;
    std::tie(state.Code, state.State) = std::tuple("you", name);
    Push("OnBroadcastAreaUserState", state);
  };
  const auto& view = *Avatar("user-you")->Host().Get<AvatarView>();
  setState("Water");
  EXPECT_FALSE(view.IsPlayingOneShot()) << "the watering can is held in a loop";
  GridsHelpData watered;
  watered.Code = "you";
  auto& plant = *watered.Plants.emplace_back(std::make_shared<GridsHelpPlantData>());
  plant.X = plant.Y = 5;
  plant.Water = 1;
  Push("OnBroadcastGridsHelp", watered);
  setState("Normal");
  RunFrames(5);
  EXPECT_TRUE(view.IsPlayingOneShot());
  EXPECT_EQ(area->Model.PlantAt({5, 5, 0})->WaterLevel(), 0);
  RunUntil([&] { return area->Model.PlantAt({5, 5, 0})->WaterLevel() == 1; });
  RunUntil([&] { return !view.IsPlayingOneShot(); });
}

TEST_F(AreaPeopleTest, AreHiddenOnlyInEditMode) {
  Enter(Garden("me", {"me"}));
  const auto isVisible = [&](const char* code) {
    AreaUserJoinData joined;
    joined.User = MakeAvatar(code);
    Push("OnBroadcastAreaUserJoin", joined);
    const std::string key = std::string("user-") + code;
    RunUntil(
        [&] { return Avatar(key.c_str()) && area->View().GardenSyncAreaAvatarManager.GetSyncData(key)->AvatarView; });
    return Avatar(key.c_str())->Host().Active();
  };
  Call("SetForceSelfAreaAvatarStatus", AreaAvatarStatus::EditArea);
  Call("StartAreaDesign");
  EXPECT_TRUE(isVisible("you")) << "the owner looks at saved designs";
  Call("EndAreaDesign");
  Call("StartEdit");
  EXPECT_FALSE(isVisible("her"));
}

TEST_F(AreaPeopleTest, DoNotShareACellAtTheEntrance) {
  Enter(Garden("me", {"me", "you"}));
  RunUntil([&] { return Avatar("user-you"); });
  const auto self = area->View().SelfAvatarView;
  RunUntil([&] { return !self->Moving().IsMoving(); });
  EXPECT_NE(self->Coord(), Avatar("user-you")->Coord());
}

TEST_F(AreaPeopleTest, OneOfTwoLeavesASharedCell) {
  Enter(Garden("me", {"me", "a", "you"}));
  RunUntil([&] { return Avatar("user-a") && Avatar("user-you"); });
  const auto self = area->View().SelfAvatarView;
  RunUntil([&] { return !self->Moving().IsMoving(); });
  const Vec3 cell = self->Coord();
  for (const char* const other : {"you", "a"}) {
    AreaUserMoveData come = At(int(cell.x), int(cell.y));
    come.Code = other;
    Push("OnBroadcastAreaUserWarp", come);
    area->Visitors.LeaveSharedCell();
    EXPECT_EQ(self->Moving().IsMoving(), other == std::string("a")) << other;
  }
  RunUntil([&] { return !self->Moving().IsMoving(); });
  EXPECT_NE(self->Coord(), cell);
}

TEST_F(AreaPeopleTest, ThePlayerAvoidsOccupiedCellsBesideAPlant) {
  Enter(Garden("me", {"me", "you"}));
  RunUntil([&] { return Avatar("user-you"); });
  const auto self = area->View().SelfAvatarView;
  const auto walk = [&] {
    area->View().Taps.MoveSelfAvatarNearGrowthTarget({8, 8});
    RunUntil([&] { return !self->Moving().IsMoving(); });
    return self->Coord();
  };
  RunUntil([&] { return !self->Moving().IsMoving(); });
  const Vec3 entry = self->Coord(), place = walk();
  Push("OnBroadcastAreaUserWarp", At(int(place.x), int(place.y)));
  area->View().GardenAvatarDirector.WarpAvatar(*self, entry, Direction::FrontLeft);
  EXPECT_NE(walk(), place);
}

TEST_F(AreaPeopleTest, PlayersReturnHomeAfterAKick) {
  Enter(Garden("you", {"me", "you"}));
  root->answers["IsOpen"] = true;  // as if a shop were open
  Push("OnBroadcastAreaUserKick", Leaving("me"));
  EXPECT_THAT(root->Entered, ElementsAre());
  root->answers["IsOpen"] = false;
  EXPECT_TRUE(Call("CheckSelfKickOut").As<bool>());
  EXPECT_THAT(root->Entered, ElementsAre("me"));

  root->Entered.clear();
  BeginToEnter(Garden("you", {"me", "you"}));
  RunFrames(1);
  Push("OnBroadcastAreaUserKick", Leaving("me"));
  AwaitGarden();
  EXPECT_THAT(root->Entered, ElementsAre("me"));

  Call("SetAreaEnterProcess");
  Call("WillEnterArea");
  Push("OnBroadcastAreaUserKick", Leaving("me"));
  Call("OnRequestAreaEnter", true);
  States();
  Call("OnAreaEnter", Garden("her", {"me", "her"}));
  AwaitGarden();
  EXPECT_EQ(States(), "Normal ") << "a kicked player can't be seen, but this one had left by then";
}

TEST_F(AreaPeopleTest, AreAskedOnceAfterTheOwnerHasSaved) {
  root->hasHud = true;
  BeginToEnter(Garden("you", {"me", "you"}));
  for (int i = 0; i < 3; ++i) {  // while the area is still being built
    RunFrames(1);
    Push("OnBroadcastAreaSave", Saved("you"));
  }
  const auto questions = [&] { return std::ranges::count(root->calls, "GlobalUI.ShowConfirmAreaUpdateWindow"); };
  RunUntil([&] { return questions() > 0; });
  Push("OnBroadcastAreaSave", Saved("you"));
  EXPECT_EQ(questions(), 1);
  EXPECT_FALSE(area->IsEndAreaEnterProcess());
  TakeCalls();
  Call("OtherUserAreaUpdate");
  const auto current = Garden("you", {"me", "you"});
  current->Area->Soils["5_5_0"]->Plant = nullptr;  // harvested since the owner has saved
  Answer(AwaitAsked("area.enter"), *current);
  AwaitGarden();
  EXPECT_EQ(area->Model.Plants().size(), 8u);
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"CommonUI.HideLoading,True", "AreaUI.DidEnterArea"}));
  RunUntil([&] { return Avatar("user-you"); });

  // A save of another garden closes the question, and the player continues here.
  Push("OnBroadcastAreaSave", Saved("you"));
  root->answers["HideConfirmAreaUpdateWindow"] = true;
  Push("OnBroadcastAreaSave", Saved("her"));
  EXPECT_TRUE(area->IsEndAreaEnterProcess());
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.RecoveryEnterArea"));
}

TEST_F(AreaPeopleTest, AreNotInterruptedWhileWritingInTheirProfile) {
  root->hasHud = true;
  Enter(Garden("you", {"me", "you"}));
  root->answers["IsUnfinished"] = true;
  Push("OnBroadcastAreaSave", Saved("you"));
  RunFrames(5);
  const auto isAsked = [&] { return std::ranges::count(root->calls, "GlobalUI.ShowConfirmAreaUpdateWindow") > 0; };
  EXPECT_FALSE(isAsked());
  root->answers["IsUnfinished"] = false;
  RunUntil(isAsked);
}

TEST_F(AreaPeopleTest, AreUpdatedIfTheNextAreaIsFull) {
  root->hasHud = true;
  Enter(Garden("you", {"me", "you"}));
  const auto stay = [&](auto meanwhile) {
    Call("SetAreaEnterProcess");
    Call("WillEnterArea");
    meanwhile();
    Call("EndAreaEnterProcess");  // the other area was full
    Call("OnRequestAreaEnter", false);
  };
  area->View().Taps.MoveSelfAvatar({9, 9});
  RunFrames(5);
  TakeAsked("");
  stay([&] {
    AreaUserJoinData joined;
    joined.User = MakeAvatar("her");
    Push("OnBroadcastAreaUserJoin", joined);
  });
  EXPECT_TRUE(TakeAsked("area.user.moveend")) << "the others saw the player walk on";
  RunUntil([&] { return Avatar("user-her"); });
  stay([&] { Push("OnBroadcastAreaSave", Saved("you")); });
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.ShowConfirmAreaUpdateWindow"));
}

TEST_F(AreaPeopleTest, ReceiveThePlayersStatus) {
  Enter(Garden("me", {"me"}));
  States();
  Call("StartSelectPlant");
  EXPECT_EQ(States(), "");
  Call("StartWater");
  EXPECT_EQ(States(), "Water ");
  Call("SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Shop);
  Call("CancelWater");
  Call("StartEdit");
  EXPECT_EQ(States(), "Shop ");
  Call("SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  EXPECT_EQ(States(), "EditArea ");
  LocalPreferences::HideOtherUser.Set(true);
  Call("EndEdit");
  EXPECT_EQ(States(), "Quiet ");
}

TEST_F(AreaPeopleTest, AreHiddenByASetting) {
  Enter(Garden("me", {"me", "you"}));
  RunUntil([&] { return Avatar("user-you"); });
  LocalPreferences::HideOtherUser.Set(true);
  Call("ChackSelfAreaAvatarStatus");
  RunFrames(30);
  EXPECT_FALSE(Avatar("user-you"));
  EXPECT_TRUE(area->View().SelfAvatarView);
  AreaUserTalkData talk;
  std::tie(talk.Code, talk.Message) = std::tuple("you", "やあ");
  Push("OnBroadcastAreaUserTalk", talk);
  LocalPreferences::HideOtherUser.Set(false);
  Call("ChackSelfAreaAvatarStatus");
  EXPECT_TRUE(area->View().GardenSyncAreaAvatarManager.GetSyncData("user-you")->ChatList.empty())
      << "it is out of date";
  RunUntil([&] { return Avatar("user-you"); });
}

TEST_F(AreaPeopleTest, ThePlayerWearsTheLatestClothes) {
  Enter(Garden("me", {"me"}));
  const WeakRef<AreaAvatarView> before = area->View().SelfAvatarView;
  RunUntil([&] { return before->Avatar().IsPrepared(); });
  const Vec3 place = before->Coord();
  for (const int hair : {1, 2}) {  // the second change arrives during the first one
    auto dressed = MakeAvatar("me");
    dressed->Body->Color->Hair = hair;
    root->SetSelfAvatarData(dressed, true);
  }
  EXPECT_FALSE(before);
  RunUntil([&] { return area->View().SelfAvatarView; });
  RunFrames(30);
  ASSERT_TRUE(area->View().SelfAvatarView);
  EXPECT_EQ(area->View().SelfAvatarView->Coord(), place);
  EXPECT_EQ(root->Model.UserAvatar->Body->Color->Hair, 2);
}
