// Tests of entering an area and of gardening, with and without answers from the server.
#include "game/features/area/AreaTest.h"

#include <gmock/gmock.h>

#include "game/protocol/commands/Gardening.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;

namespace {

class EntryTest : public AreaTest {};

class GardenWorkTest : public AreaTest {
 protected:
  void SetUp() override {
    AreaTest::SetUp();
    Enter(Garden("me", {"me", "you"}));
    RunUntil([&] { return area->View().GardenAvatarDirector.GetAvatar("user-you"); });
    root->calls.clear();
    root->asked.clear();
  }

  /// Selects all plants, like the garden's tools.
  void ChooseAll() {
    for (auto& [coord, soil] : area->Model.Soils()) Cells().Add(coord.ToVector3());
  }
  void Decide(const char* work) {
    Call("WaitingMotionLockScreen", -1.f);
    Call(std::string("Decide") + work);
  }
  MultiCellSelector& Cells() { return area->View().MultiSelect.Cells; }
  bool IsLocked() { return area->View().Gestures.IsWaitingMotionLocked(); }
  int Water(int x, int y) { return area->Model.PlantAt({x, y, 0})->WaterLevel(); }

  /// Returns the reply for watering all plants once.
  template <class T> T Watered(const std::string& code = {}) {
    T reply;
    reply.Code = code;
    for (auto& [coord, soil] : area->Model.Soils()) {
      const auto plant = std::make_shared<typename decltype(reply.Plants)::value_type::element_type>();
      std::tie(plant->X, plant->Y, plant->Z) = std::tie(coord.X, coord.Y, coord.Z);
      plant->Water = 1;
      if constexpr (requires { plant->Time; }) {
        plant->Time = Plant(Now() + HOUR)->Time;
        plant->Time->Water = Now();
      }
      reply.Plants.push_back(plant);
    }
    return reply;
  }
};

}  // namespace

// ---- Entering

TEST_F(EntryTest, CreatesTheGardenAndItsVisitors) {
  Enter(Garden("me", {"me", "you"}));
  const CallList calls = TakeCalls();
  EXPECT_THAT(calls, Contains("CommonUI.HideLoading,True"));
  EXPECT_THAT(calls, Contains("GlobalUI.SetAreaUserCount,2"));
  EXPECT_THAT(calls, Contains("GlobalUI.ShowAreaEnterText,1人 入室中です"));
  EXPECT_EQ(area->View().AreaId, "land-me");
  EXPECT_EQ(area->View().Garden().All().size(), 18u);
  ASSERT_TRUE(area->View().SelfAvatarView);
  RunUntil([&] { return area->View().GardenAvatarDirector.GetAvatar("user-you"); });
}

TEST_F(EntryTest, ExplainsQuestsToBeginners) {
  root->Model.IsTutorial = true;
  Enter(Garden("me", {"me"}));
  EXPECT_THAT(TakeCalls(), Contains(testing::StartsWith("Faq.OpenManualPage,quest")));
}

/// Every error ends in a usable garden or in a window with a way out.
TEST_F(EntryTest, InvalidDataNeverKeepsTheLoadingScreenOpen) {
  const auto broken = [](auto damage) {
    return [damage](const char* owner) {
      auto entered = Garden(owner, {"me"});
      damage(*entered);
      return entered;
    };
  };
  const std::vector<std::function<std::shared_ptr<AreaEnterData>(const char*)>> replies{
      broken([](AreaEnterData& entered) { entered.Area->Size = nullptr; }),
      broken([](AreaEnterData& entered) { entered.Area->Soils["5_5_0"]->Plant->Time = nullptr; }),
      broken([](AreaEnterData& entered) { entered.Area->Soils["nowhere"] = std::make_shared<AreaEnterSoilData>(); }),
  };
  for (auto& reply : replies) {
    TakeCalls();
    Enter(reply("me"));
    EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"CommonUI.HideLoading,True", "CommonUI.ShowReloadView,False"}));
    root->Entered.clear();
    Enter(reply("you"));
    EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
    EXPECT_THAT(root->Entered, ElementsAre("self"));
  }
  root->Entered.clear();
  Enter(std::make_shared<AreaEnterData>());  // a reply without an area
  EXPECT_THAT(root->Entered, ElementsAre("self"));
}

TEST_F(EntryTest, OffersToReloadWithoutANetwork) {
  Settings::Set("contentHost", "localhost:1");
  Enter(Garden("me", {"me"}));
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowReloadView,False"));
}

// ---- Gardening

TEST_F(GardenWorkTest, SowingNeedsNoPicture) {
  ContentTest::Answer("content/item/plant/json/plant_silent.json", {.Silent = true});
  area->Model.RemovePlant({5, 5, 0});
  SoilPlantData sown;
  sown.Code = "me";
  sown.Plants.push_back(std::make_shared<PlantPlacementData>());
  std::tie(sown.Plants.back()->X, sown.Plants.back()->Y) = std::pair(5, 5);
  sown.Plants.back()->Plant = Plant(Now() + HOUR);
  sown.Plants.back()->Plant->Code = "plant_silent";
  Call("WaitingMotionLockScreen", -1.f);
  Call("OnBroadcastSoilPlant", std::make_shared<SoilPlantData>(sown));
  const double begin = World::Now(Clock::Real);
  RunUntil([&] { return area->Model.PlantAt({5, 5, 0}) && !IsLocked(); });
  EXPECT_LT(World::Now(Clock::Real) - begin, 8);

  area->Model.RemovePlant({5, 5, 0});
  Call("OnBroadcastSoilPlant", std::make_shared<SoilPlantData>(sown));
  Call("ResetGardenArea");  // the player goes fishing
  RunFrames(200);
  EXPECT_FALSE(area->Model.PlantAt({5, 5, 0}));
}

TEST_F(GardenWorkTest, WateringIsAnimatedFromTheCentreOutwards) {
  Call("StartWater");
  ChooseAll();
  EXPECT_THAT(TakeCalls(), Contains("AreaUI.SetAreaSelectedCount,9,20"));
  Decide("Water");
  const Asked asked = AwaitAsked("grids.water");
  EXPECT_TRUE(IsLocked());
  EXPECT_EQ(static_cast<const ServerRequest<GridsWaterCommand>&>(*asked).Payload.Grids.size(), 9u);
  EXPECT_EQ(area->View().SelfAvatarView->Coord(), Vec3(6, 4)) << "beside the field, where it hides no plant";
  Answer(asked, Watered<GridsWaterData>());

  std::vector<int> rings;  // number of watered plants after each change
  RunUntil([&] {
    int count = 0;
    for (auto& [coord, plant] : area->Model.Plants()) count += plant->WaterLevel();
    if (count && (rings.empty() || rings.back() != count)) rings.push_back(count);
    return !IsLocked();
  });
  EXPECT_THAT(rings, ElementsAre(1, 5, 9));
  EXPECT_LT(area->Model.PlantGrewupNotificationTime.value(), Time::FromMilliseconds(Now() + 2 * HOUR));
  EXPECT_EQ(Cells().GetSelectedCount(), 0);
  EXPECT_EQ(ModeUtility::CurrentAreaMode, SelectMode::Normal);
  EXPECT_EQ(ModeUtility::ForceAreaMotionMode, SelectMode::Normal);
}

TEST_F(GardenWorkTest, ConfirmedWorkIsSentOnceBeforeAJourney) {
  for (const bool isConnectionNew : {true, false}) {
    SCOPED_TRACE(isConnectionNew);
    Enter(Garden("me", {"me"}));
    Call("StartWater");
    Cells().Add({6, 6});
    Decide("Water");
    EXPECT_FALSE(TakeAsked("grids.water")) << "the avatar is still on its way";
    if (isConnectionNew) Call("ForgetConfirmedWork");
    Call("WillEnterArea");
    const Asked sent = TakeAsked("grids.water");
    EXPECT_EQ(bool(sent), !isConnectionNew);
    if (sent) Answer(sent, Watered<GridsWaterData>());
  }
  Enter(Garden("you", {"me"}));  // while the work is still being shown
  EXPECT_LT(area->Model.PlantGrewupNotificationTime.value(), Time::FromMilliseconds(Now() + 2 * HOUR));
  RunFrames(200);
  EXPECT_FALSE(TakeAsked("grids.water"));
}

TEST_F(GardenWorkTest, ConfirmedHelpIsSentAlthoughTheOwnerSaves) {
  Enter(Garden("you", {"me"}));
  const auto left = std::make_shared<HelpLeftData>();
  left->Today = left->Area = 5;
  root->answers["GetHelpLeftData"] = left;
  Call("StartHelp");
  Cells().Add({6, 6});
  Decide("Help");
  const auto saved = std::make_shared<AreaUpdateData>();
  saved->Area = Garden("you", {})->Area;
  Call("OnBroadcastAreaSave", saved);
  EXPECT_TRUE(TakeAsked("grids.help"));
}

TEST_F(GardenWorkTest, EditModeShowsTheWorkBeforeIt) {
  for (const bool isAnswered : {false, true}) {
    SCOPED_TRACE(isAnswered);
    Enter(Garden("me", {"me"}));
    Call("StartWater");
    Cells().Add({6, 6});
    Decide("Water");
    const auto answer = [&](const Asked& asked) { Answer(asked, Watered<GridsWaterData>()); };
    if (isAnswered) answer(AwaitAsked("grids.water"));
    Call("StartEdit");
    if (!isAnswered) answer(AwaitAsked("grids.water"));
    EXPECT_EQ(Water(6, 6), 1);
    Call("EndEdit");
    Call("CancelEdit");
  }
}

TEST_F(GardenWorkTest, FailedWorkUnlocksTheGarden) {
  const auto seed = std::make_shared<GardeningItemData>();
  seed->Code = "plant_tomato";
  seed->Price = std::make_shared<GardeningItemPriceData>();
  seed->Price->Coin = 1;
  root->Model.UserStatus->Coin = 9;
  const auto item = std::make_shared<UserItemData>();
  item->Code = "boost";
  item->Category = "boost";
  item->Quantity = 9;
  const auto left = std::make_shared<HelpLeftData>();
  left->Today = left->Area = 5;
  root->answers["GetHelpLeftData"] = left;
  const auto start = [&](const std::string& work) {
    if (work == "Plant") return Call("StartPlant", seed);
    return work == "Item" ? Call("StartItem", item) : Call("Start" + work);
  };
  for (const auto& [work, request] : std::map<std::string, std::string>{{"Plant", "soil.plant"},
                                                                        {"Water", "grids.water"},
                                                                        {"Help", "grids.help"},
                                                                        {"Harvest", "grids.harvest"},
                                                                        {"Item", "grids.item.use"}}) {
    SCOPED_TRACE(work);
    start(work);
    Cells().Add({6, 6});
    Call("WaitingMotionLockScreen", -1.f);
    work == "Item" ? Call("DecideItem", item) : Call("Decide" + work);
    Refuse(AwaitAsked(request));
    EXPECT_FALSE(IsLocked());
    EXPECT_EQ(Cells().GetSelectedCount(), 0);
    EXPECT_EQ(area->SelectForceMode.Get(), SelectMode::Normal);
    EXPECT_EQ(area->Model.Plants().size(), 9u);
  }
  start("Water");
  Cells().Add({6, 6});
  Call("WaitingMotionLockScreen", -1.f);
  Call("DecideWater");
  AwaitAsked("grids.water")->Fail({.Key = "disconnected"});
  EXPECT_FALSE(IsLocked());
}

TEST_F(GardenWorkTest, AReconnectUpdatesThePlants) {
  const auto now = Garden("me", {"me"});
  now->Area->Soils["5_5_0"]->Plant = nullptr;
  now->Area->Soils["6_6_0"]->Plant->Water = 1;
  Call("StartAreaDesign");  // saved designs don't change this garden
  Call("OnReconnect", now);
  Call("EndAreaDesign");
  EXPECT_EQ(area->Model.Plants().size(), 8u);
  EXPECT_FALSE(area->View().Garden().GetObjectByCoord<PlantBehaviour>(Vec3{5, 5}));
  EXPECT_EQ(area->Model.PlantAt({6, 6, 0})->WaterLevel(), 1);
  Call("OnReconnect", Garden("me", {"me"}));
  EXPECT_EQ(area->Model.PlantAt({6, 6, 0})->WaterLevel(), 0) << "another plant grows there now, without water";
  RunUntil([&] { return area->View().Garden().GetObjectByCoord<PlantBehaviour>(Vec3{5, 5}); });
  EXPECT_TRUE(area->IsEndAreaEnterProcess()) << "the other plants were kept";
}

TEST_F(GardenWorkTest, PlantsHarvestedByOthersAreDeselected) {
  Call("StartWater");
  ChooseAll();
  GridsHarvestData harvest;
  harvest.Code = "you";
  harvest.Plants.push_back(std::make_shared<GridsHarvestPlantData>());
  harvest.Plants.front()->X = harvest.Plants.front()->Y = 5;
  Call("OnBroadcastGridsHarvest", std::make_shared<GridsHarvestData>(harvest));
  RunUntil([&] { return !area->Model.PlantAt({5, 5, 0}); });
  EXPECT_EQ(Cells().GetSelectedCount(), 8);
  EXPECT_FALSE(area->View().Garden().GetObjectByCoord<PlantBehaviour>(Vec3{5, 5}));
}

TEST_F(GardenWorkTest, KeepsTheNewestStateOfAPlant) {
  Call("StartWater");
  Cells().Add({6, 6});
  Decide("Water");
  Answer(AwaitAsked("grids.water"), Watered<GridsWaterData>("me"));
  auto helped = Watered<GridsHelpData>("somebody without an avatar");
  for (auto& plant : helped.Plants) plant->Water = 2;
  Call("OnBroadcastGridsHelp", std::make_shared<GridsHelpData>(helped));
  RunUntil([&] { return !IsLocked(); });
  EXPECT_EQ(Water(6, 6), 2) << "the older reply doesn't replace the newer state";
}

TEST_F(GardenWorkTest, StaminaLimitsTheSelection) {
  root->Model.UserStamina->Value = 4;
  Call("StartWater");
  ChooseAll();
  EXPECT_EQ(Cells().GetSelectedCount(), 4);
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.AlertGardeningJobMaxCount"));
}
