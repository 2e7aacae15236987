// Tests of events that arrive at inconvenient moments.
#include <gmock/gmock.h>

#include "game/avatar/animals/AnimalAvatarView.h"
#include "game/features/area/AreaTest.h"
#include "game/protocol/commands/Gardening.h"

using namespace Halvo;

namespace {

class InterruptedTest : public AreaTest {
 protected:
  void Await(const char* call) {
    RunUntil([&] { return std::ranges::count(root->calls, call) > 0; });
  }
};

}  // namespace

TEST_F(InterruptedTest, RemovingAnAnimalWhileItLoadsEndsLoading) {
  Enter(Garden("me", {"me"}));
  TakeCalls();
  const auto animal = std::make_shared<PcFarmAnimalData>();
  animal->AnimalCode = "farmanimal_munchkin";
  Call("UpdateFarmAnimal", animal);
  Call("UpdateFarmAnimal", std::make_shared<PcFarmAnimalData>());
  Await("CommonUI.ReleaseLoading,True");
  EXPECT_EQ(std::ranges::count(root->calls, "CommonUI.HideLoading,False"), 0) << "another scene may still be loading";
}

TEST_F(InterruptedTest, HiddenAnimalsStayHiddenAfterAReconnect) {
  const auto garden = Garden("you", {"me"});
  garden->PcFarmAnimal = std::make_shared<PcFarmAnimalData>();
  garden->PcFarmAnimal->Code = garden->PcFarmAnimal->AnimalCode = "farmanimal_munchkin";
  for (const bool isHidden : {true, false}) {
    LocalPreferences::HideOtherAnimal.Set(isHidden);
    Enter(garden);
    Call("OnReconnect", garden);
    RunFrames(10);
    EXPECT_EQ(World::FindComponent<AnimalAvatarView>() == nullptr, isHidden);
  }
}

TEST_F(InterruptedTest, AnimalsOfAGardenThatWasGivenUpDoNotCome) {
  const auto garden = Garden("you", {"me"});
  garden->PcFarmAnimal = std::make_shared<PcFarmAnimalData>();
  garden->PcFarmAnimal->Code = garden->PcFarmAnimal->AnimalCode = "farmanimal_munchkin";
  BeginToEnter(garden);
  RunUntil([] { return World::FindComponent<AnimalAvatarView>(); });
  Enter(Garden("me", {"me"}));
  RunFrames(30);
  EXPECT_FALSE(World::FindComponent<AnimalAvatarView>());
}

TEST_F(InterruptedTest, AnAnimalThatTheOwnerHasPutAwayLeaves) {
  const auto garden = Garden("you", {"me"});
  garden->PcFarmAnimal = std::make_shared<PcFarmAnimalData>();
  garden->PcFarmAnimal->Code = garden->PcFarmAnimal->AnimalCode = "farmanimal_munchkin";
  Enter(garden);
  ASSERT_TRUE(World::FindComponent<AnimalAvatarView>());
  const auto saved = std::make_shared<AreaUpdateData>();
  saved->Area = garden->Area;
  root->hasHud = true;  // the window about the changed garden is shown
  Call("OnBroadcastAreaSave", saved);
  Call("OtherUserAreaUpdate");
  Refuse(AwaitAsked("area.enter"));
  AwaitGarden();
  RunFrames(2);
  EXPECT_FALSE(World::FindComponent<AnimalAvatarView>());
}

TEST_F(InterruptedTest, RepliesToFormerWorkKeepTheSelection) {
  auto& cells = area->View().MultiSelect.Cells;
  for (const bool isRefused : {false, true}) {
    SCOPED_TRACE(isRefused);
    Enter(Garden("me", {"me"}));
    Call("StartWater");
    cells.Add({5, 5});
    Call("DecideWater");
    const Asked asked = AwaitAsked("grids.water");
    Call("StartWater");
    cells.Add({6, 6});
    isRefused ? Refuse(asked) : Answer(asked, GridsWaterData());
    RunFrames(100);
    EXPECT_EQ(cells.GetSelectedCount(), 1);
  }
}

TEST_F(InterruptedTest, RepliesForAnotherGardenAreIgnored) {
  Enter(Garden("me", {"me"}));
  Call("StartWater");
  area->View().MultiSelect.Cells.Add({5, 5});
  Call("DecideWater");
  const Asked asked = AwaitAsked("grids.water");
  Enter(Garden("you", {"me"}));
  GridsWaterData watered;
  auto& plant = *watered.Plants.emplace_back(std::make_shared<GridsWaterPlantData>());
  plant.X = plant.Y = 5;
  plant.Water = 3;
  plant.Time = std::make_shared<PlantTimeData>();
  plant.Time->Water = Now();
  Answer(asked, watered);
  RunFrames(200);
  EXPECT_EQ(area->Model.PlantAt({5, 5, 0})->WaterLevel(), 0);
}

TEST_F(InterruptedTest, ClothesChangedWhileEnteringAreWorn) {
  BeginToEnter(Garden("you", {"me"}));
  root->SetSelfAvatarData(MakeAvatar("me"), true);
  AwaitGarden();
  AwaitAsked("area.user.moveend");  // sent after the new clothes were applied
}

TEST_F(InterruptedTest, ClothesChangedDuringAnAreaUpdateAreWorn) {
  Enter(Garden("you", {"me"}));
  const auto* const before = area->View().SelfAvatarView.Get();
  const auto saved = std::make_shared<AreaUpdateData>();
  saved->Area = Garden("you", {})->Area;
  root->hasHud = true;  // the window about the changed garden is shown
  Call("OnBroadcastAreaSave", saved);
  root->SetSelfAvatarData(MakeAvatar("me"), true);
  Call("OtherUserAreaUpdate");
  Refuse(AwaitAsked("area.enter"));
  AwaitGarden();
  RunUntil([&] { return area->View().SelfAvatarView && area->View().SelfAvatarView.Get() != before; });
}
