#include "game/area/model/AreaModel.h"

#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaObjectVolume.h"
#include "game/area/model/AreaResponse.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {
namespace {

constexpr int64_t HOUR = 3'600'000, DAY = 24 * HOUR;

class AreaModelTest : public testing::Test {
 protected:
  AreaModelTest() {
    Time::SetClock([this] { return Time::FromMilliseconds(Now); });
    VeskClock::Adjust(Now);
  }
  ~AreaModelTest() override {
    World::Close();
    Time::SetClock(nullptr);
  }
  /// Returns a plant that was planted now and is ripe in 9 s.
  std::shared_ptr<PlantModel> Plant() {
    const auto plant = std::make_shared<PlantModel>(UniqueId::Next());
    plant->SetTime({Now, Now + 20000, Now + 9000});
    return plant;
  }

  int64_t Now = 20'000 * DAY + HOUR;  // 10:00 in Japan
  Owner Listener;
};

TEST_F(AreaModelTest, CoordinatesAreParsedAndPrinted) {
  EXPECT_EQ(Coordinate::From("4_7"), Coordinate(4, 7, 0));
  EXPECT_EQ(Coordinate::From("4_7_2_9"), Coordinate(4, 7, 2));
  EXPECT_EQ(Coordinate::From(" +4_-7_2"), Coordinate(4, -7, 2));
  EXPECT_EQ(Coordinate::From(Coordinate(-3, 5, 1).ToString()), Coordinate(-3, 5, 1));
  EXPECT_EQ(Coordinate::From(Vec3(2.9f, -0.7f, 0)), Coordinate(2, 0, 0));
  for (const char* bad : {"", "4", "4__7", "4_x", "99999999999_1"}) {
    EXPECT_THROW(Coordinate::From(bad), std::invalid_argument) << bad;
  }
}

TEST_F(AreaModelTest, VolumesIntersectWhereTheyOverlap) {
  const auto meet = [](VolumeUnit a, VolumeUnit b) { return a.Intersects(b); };
  EXPECT_FALSE(meet({{1, 1, 0}, 1}, {{1, 1, 1}, 1}));  // one object stands on top of the other
  EXPECT_TRUE(meet({{1, 1, 0}, 1.5f}, {{1, 1, 1}, 1.5f}));
  EXPECT_TRUE(meet({{1, 1, 0}, 0}, {{1, 1, 0}, 0}));
  EXPECT_FALSE(meet({{1, 1, 0}, 9}, {{2, 1, 0}, 9}));

  AreaObjectVolume two({{{5, 5, 0}, 1}, {{6, 5, 0}, 1}});
  EXPECT_EQ(two.GetIntersection({{6, 5, 0}, 1}), Vec3(6, 5, 0));
  EXPECT_EQ(AreaObjectVolume({1, 1, 0}, 0).GetIntersection({{1, 1, 1}, 0}), std::nullopt);
  EXPECT_TRUE(AreaObjectVolume({1, 1, 0}, 0).Intersects({{1, 1, 1}, 0}, 2));
  two.Merge(two);
  EXPECT_EQ(two.Units.size(), 4u);
}

TEST_F(AreaModelTest, DirectionsFollowTheAngle) {
  const auto toward = [](int x, int y) { return AreaUtility::DirectionToward(Coordinate(), {x, y}); };
  EXPECT_EQ(toward(-1, -1), Direction::BackLeft);
  EXPECT_EQ(toward(0, -1), Direction::BackRight);
  EXPECT_EQ(toward(1, -1), Direction::FrontRight);
  EXPECT_EQ(toward(0, 0), Direction::FrontRight);
  EXPECT_EQ(toward(1, 1), Direction::FrontLeft);
  EXPECT_EQ(toward(-1, 1), Direction::FrontLeft);
  EXPECT_EQ(toward(-1, 0), Direction::BackLeft);
  for (const Direction d : {Direction::FrontLeft, Direction::FrontRight, Direction::BackRight, Direction::BackLeft}) {
    EXPECT_EQ(AreaUtility::DirectionToward(Coordinate(3, 4), AreaUtility::InFrontOf({3, 4}, d)), d);
  }
  const Isometric::Wall south{.South = true};
  EXPECT_EQ(AreaUtility::RotateWall(south, Direction::FrontRight), (Isometric::Wall{.East = true}));
  EXPECT_EQ(AreaUtility::RotateWall(south, Direction::BackLeft), (Isometric::Wall{.West = true}));

  const std::array box{Coordinate(0, 0, 0), Coordinate(3, 5, 1)};
  EXPECT_EQ(AreaUtility::GetCenterOfBounding(box), Coordinate(2, 2, 0));
}

TEST_F(AreaModelTest, GrowthStatesFollowTheTimestamps) {
  const GrowthTimestamps time(0, 20000, 9000);
  for (const auto& [moment, state] : std::vector<std::pair<int64_t, GrowthState>>{{2999, GrowthState::Sprout},
                                                                                  {3000, GrowthState::SproutRiped},
                                                                                  {8999, GrowthState::MiddleToRiped},
                                                                                  {9000, GrowthState::Riped},
                                                                                  {25000, GrowthState::Riped}}) {
    EXPECT_EQ(time.GetGrowthStateFor(Time::FromMilliseconds(moment)), state) << moment;
  }

  const auto plant = Plant();
  std::vector<int> levels;
  plant->GrowthDisplayLevel.Subscribe(Listener, [&](int level) { levels.push_back(level); });
  Now += 4000;
  const double start = World::Now(Clock::Real);
  plant->SetTime({Now - 8950, Now + 20000, Now + 50});
  EXPECT_EQ(plant->GrowthDisplayLevel.Get(), 3);  // the level is updated immediately
  while (World::Now(Clock::Real) < start + 0.2) World::Step(0.033);
  EXPECT_EQ(levels, (std::vector{1, 3, 4}));
  EXPECT_TRUE(plant->IsHarvestable());
}

TEST_F(AreaModelTest, WateringAndHelpAreLimitedInTime) {
  const auto plant = Plant();
  EXPECT_TRUE(plant->IsWaterable());  // the plant was never watered
  plant->UpdateWaterInfo(1, Now - 2999, false);
  EXPECT_FALSE(plant->IsWaterable());
  EXPECT_DOUBLE_EQ(plant->GetNextWaterableTime(), 1);
  plant->UpdateWaterInfo(2, Now - 3000, false);
  EXPECT_TRUE(plant->IsWaterable());
  plant->UpdateWaterInfo(3, {}, false);
  EXPECT_FALSE(plant->IsWaterable());

  // Plants can be helped once a day, which starts at 5:00 in Japan. The first checks are at 10:00, the last one at
  // 3:00.
  const auto helpable = [&](int64_t helped) {
    plant->UpdateHelp(0, {{"friend", helped}}, false);
    return plant->IsHelpable("friend");
  };
  const int64_t midnight = Now - 10 * HOUR;
  EXPECT_FALSE(plant->IsHelpable("somebody")) << "it has all the water that it can take";
  EXPECT_TRUE(helpable(midnight + 5 * HOUR - 1));
  EXPECT_TRUE(plant->IsHelpable("somebody"));
  EXPECT_FALSE(helpable(midnight + 5 * HOUR));
  Now = midnight + 3 * HOUR;
  EXPECT_TRUE(helpable(midnight + HOUR));

  const PlantStatusData status({1, 2}, *plant, "friend");
  EXPECT_EQ(status.Type, "plant");
  EXPECT_TRUE(status.IsHelpable);
}

TEST_F(AreaModelTest, NotifiesOfAddedAndRemovedObjects) {
  AreaModel area;
  std::vector<std::string> events;
  area.OnSoilAdded.Subscribe(Listener, [&](auto& soil, auto&, bool) { events.push_back(soil->Code); });
  area.OnPlantRemoved.Subscribe(Listener, [&](uint64_t) { events.push_back("removed"); });
  area.OnSkyChanged().Subscribe(Listener, [&](const std::string& code) { events.push_back(code); });
  const auto soil = [](const char* code) { return std::make_shared<SoilModel>(UniqueId::Next(), code); };

  area.PutSoil({4, 7}, soil("first"), false, true);
  area.PutSoil({4, 7}, soil("second"), false, true);
  area.PutSoil({5, 7}, soil("silent"), false, false);
  area.PutPlant({4, 7}, Plant(), false, true);
  EXPECT_TRUE(area.IsItemUsable({4, 7}, "boost"));
  EXPECT_FALSE(area.IsItemUsable({5, 7}, "boost"));
  area.UpdatePlantGrewupNotification();
  EXPECT_EQ(area.PlantGrewupNotificationTime, Time::FromMilliseconds(Now + 9000));
  area.RemovePlant({4, 7});
  area.RemovePlant({4, 7});
  area.ChangeSky("sky");
  area.ChangeSky("sky");
  EXPECT_EQ(events, (std::vector<std::string>{"first", "removed", "sky", ""}));

  const auto chair = [] { return std::make_shared<FurnitureModel>(UniqueId::Next(), "chair"); };
  area.PutFurnituresData({{chair(), {1, 1}}, {chair(), {1, 1}}, {chair(), {2, 2}}});
  EXPECT_EQ(area.Furnitures().size(), 1u);
  EXPECT_EQ(area.Ids().size(), 3u);
  area.ResetSoilsAndPlants();
  area.ResetFurnitures();
  EXPECT_TRUE(area.Ids().empty());
}

TEST_F(AreaModelTest, ReadsAnArea) {
  AreaEnterAreaData area;
  EXPECT_THROW(AreaResponse{area}, std::invalid_argument);
  area.Size = std::make_shared<AreaSizeData>();
  area.Portal = std::make_shared<AreaPortalData>();
  area.Portal->Direction = Direction::BackRight;
  const auto soil = area.Soils["3_4"] = std::make_shared<AreaEnterSoilData>();
  soil->Plant = std::make_shared<PlantData>();
  EXPECT_THROW(AreaResponse{area}, std::invalid_argument);  // the plant has no times
  soil->Plant->Time = std::make_shared<PlantTimeData>();
  soil->Plant->Time->Water = 5;
  area.Furnitures["1_2"] = std::make_shared<FurnitureData>();

  const AreaResponse read(area);
  EXPECT_EQ(read.Portal.Direction, Direction::BackRight);
  EXPECT_EQ(read.Soils.Find(Coordinate(3, 4))->Plant->LastWaterTime, 5);
  EXPECT_FALSE(read.Soils.Find(Coordinate(3, 4))->Plant->Luck);
  area.Furnitures["1_2_0"] = std::make_shared<FurnitureData>();
  EXPECT_THROW(AreaResponse{area}, std::invalid_argument);
}

}  // namespace
}  // namespace Halvo
