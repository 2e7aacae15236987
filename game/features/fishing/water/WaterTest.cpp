// Tests of swimming and biting fish.
#include <gmock/gmock.h>

#include "engine/base/Random.h"
#include "game/features/fishing/water/TestPond.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::UnorderedElementsAre;

namespace {

class WaterTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    if (IsSkipped()) return;
    Random::Seed(1);
    pond = std::make_unique<TestPond>();
    pond->Manager.StartCogntion = [this] { story += "n"; };
    pond->Manager.DoInvestigate = [this] { story += "p"; };
    pond->Manager.DoBite = [this] { story += "b"; };
    pond->Manager.DoEscape = [this] { story += "e"; };
  }

  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (auto* fish : pond->Fish()) names.push_back(fish->SignData()->Hash);
    return names;
  }
  FishingSwimFish& Named(std::string_view name) const {
    for (auto* fish : pond->Fish()) {
      if (fish->SignData()->Hash == name) return *fish;
    }
    throw std::runtime_error("there is no fish " + std::string(name));
  }
  void Put(std::string_view fish, Vec2 place) { Named(fish).FishBody().Host().SetPosition(place); }
  /// Fills the water with fish, and casts a buoy into the middle.
  void Cast(std::string_view names) {
    pond->Fill(TestPond::SignsOf(names));
    Wait(15);
    const auto isFree = [](auto* fish) { return fish->SwimsFreely(); };
    while (!std::ranges::all_of(pond->Fish(), isFree)) RunFrames(1);
    story.clear();
    pond->Line.Host().SetPosition({BUOY});
    pond->Manager.StartSearch(pond->Line);
  }

  static constexpr Vec2 BUOY{-100, 0};
  std::unique_ptr<TestPond> pond;
  std::string story;  // events of the fish at the buoy: noticed, pecked, bitten, escaped
};

}  // namespace

TEST_F(WaterTest, FishSwimForTenMinutes) {
  pond->Fill(TestPond::SignsOf("abcdefgh"));
  double now = 0;
  for (const auto& [time, count] : {std::pair(0.9, 0), {1.2, 1}, {2.1, 2}, {3.4, 3}, {14.2, 7}, {14.7, 8}}) {
    Wait(time - now);
    now = time;
    EXPECT_EQ(pond->Manager.GetSwimmingFishCount(), count) << "after " << time;
  }
  constexpr float FAR = 350;
  for (int minute = 0; minute < 10; ++minute) {
    std::map<FishingSwimFish*, float> distances;
    std::map<FishingSwimFish*, Vec2> places;
    for (int second = 0; second < 60; ++second) {
      Wait(1);
      for (auto* fish : pond->Fish()) {
        const Vec2 place = fish->GetFishCanvasPosition();
        const float farShore = ViewConfiguration::CanvasHeight() / 4 + 10;
        ASSERT_TRUE(place.x <= TestPond::SHORE + 5 && place.x >= -FAR && place.y <= farShore && place.y >= -FAR)
            << place.x << "," << place.y;
        if (places.contains(fish)) distances[fish] += (place - places[fish]).Length();
        places[fish] = place;
      }
    }
    ASSERT_EQ(distances.size(), 8u);
    for (auto& [fish, distance] : distances) EXPECT_GT(distance, 100) << fish->SignData()->Hash << " stands still";
  }
}

TEST_F(WaterTest, SmallerFishAvoidLargerOnes) {
  pond->Fill(TestPond::SignsOf("ab"));  // fish a is smaller
  Wait(3);
  int met = 0;
  for (int i = 0; i < 4000; ++i) {
    FishingSwimFish &small = Named("a"), &large = Named("b");
    const bool isLargeSlow = !large.IsMoveForward();
    if (!small.IsMoveForward() && isLargeSlow) {
      Put("a", {-100, 0});
      Put("b", {-80, 0});
      RunFrames(1);
      EXPECT_TRUE(small.IsMoveForward());
      EXPECT_FALSE(large.IsMoveForward());
      ++met;
    }
    Put("a", {-200, 0});
    Put("b", {0, 0});
    RunFrames(1);
  }
  EXPECT_GT(met, 0);
}

TEST_F(WaterTest, TheNearestFishSwimsToTheBuoy) {
  struct Case {
    Vec2 A, B;
    const char* Comes;
  };
  for (const auto& [a, b, comes] :
       {Case{{-130, 0}, {-60, 0}, "a"}, {{-150, 0}, {-110, 0}, "b"}, {{-200, 0}, {0, 0}, ""}}) {
    pond->Manager.RestartPreparation();
    Cast("ab");
    for (double time = 0; time < 0.57; time += FRAME) {
      Put("a", a), Put("b", b);
      RunFrames(1);
      EXPECT_FALSE(pond->Manager.GetHitFish()) << "no fish bites right after the buoy has landed";
    }
    Put("a", a), Put("b", b);
    RunFrames(4);
    EXPECT_EQ(pond->Manager.GetHitFish() ? pond->Manager.GetHitFish()->SignData()->Hash : "", comes);
  }
}

TEST_F(WaterTest, FishNibbleBeforeTheyBite) {
  std::set<std::string> stories;
  for (int seed = 0; seed < 30; ++seed) {
    SCOPED_TRACE(seed);
    pond->Manager.RestartPreparation();
    Random::Seed(uint64_t(seed));
    Cast("abc");
    Put("a", {-130, 20});
    pond->Manager.DoBite = [this] {
      story += "b";
      const Vec2 away = pond->Manager.GetHitFish()->GetFishCanvasPosition() - BUOY;
      EXPECT_LT(away.Length(), 1) << "it bites at " << away.x << "," << away.y;
    };
    for (int i = 0; i < 3000 && !story.ends_with("e"); ++i) RunFrames(1);
    EXPECT_THAT(story, MatchesRegex("np*be"));
    stories.insert(story);
    pond->Manager.StopSearch();
    Motion::Cancel(pond->Line.Host());
  }
  EXPECT_THAT(stories, UnorderedElementsAre("nbe", "npbe", "nppbe"));
}

TEST_F(WaterTest, AFishWithoutSkeletonStillBites) {
  Cast("a");
  Put("a", {-130, 20});
  static_cast<YRSkel&>(Named("a").FishBody()).ClearDataAsset();
  for (int i = 0; i < 3000 && !story.ends_with("e"); ++i) RunFrames(1);
  EXPECT_THAT(story, MatchesRegex("np*be"));
  const TaskHandle escape = Named("a").StartEscape();
  RunFrames(2);
  EXPECT_FALSE(escape.Active());
}

TEST_F(WaterTest, ThePlayerMayPullAtAnyTime) {
  for (int tenths = 8; tenths < 200; tenths += 7) {
    SCOPED_TRACE(tenths);
    pond->Manager.RestartPreparation();
    Cast("a");
    Put("a", {-130, 20});
    Wait(tenths / 10.);
    FishingSwimFish* const fish = pond->Manager.GetHitFish();
    ASSERT_TRUE(fish);
    pond->Manager.StopSearch();
    story.clear();
    const TaskHandle escape = fish->StartEscape();
    Wait(1.5);
    EXPECT_FALSE(escape.Active());
    EXPECT_FALSE(fish->IsShowFish());
    pond->Manager.ResetFish(*fish, 1, true);
    Wait(1.2);
    EXPECT_TRUE(fish->IsShowFish() && fish->IsSwimming());
    EXPECT_EQ(story, "") << "no buoy is in the water";
    Motion::Cancel(pond->Line.Host());
  }
}

// ---- One fish for each sign

TEST_F(WaterTest, AResetFishKeepsOrChangesItsSign) {
  struct Case {
    const char *Signs, *Then;
    bool IsRetry;
  };
  for (const auto& [signs, then, isRetry] : {Case{"ab", "ab", true},
                                             {"bc", "cb", false},
                                             {"bc", "cb", true},
                                             {"ab", "ab", false},
                                             {"b", "b", false},
                                             {"", "b", false}}) {
    SCOPED_TRACE(signs);
    pond->Manager.RestartPreparation();
    pond->Fill(TestPond::SignsOf("ab"));
    Wait(3);
    pond->Manager.UpdateFishSignsData(TestPond::SignsOf(signs));
    pond->Manager.ResetFish(Named("a"), 1, isRetry);
    std::string now;
    for (auto& name : Names()) now += name;
    EXPECT_EQ(now, then);
  }
}

TEST_F(WaterTest, FishAppearAndLeaveWithTheirSigns) {
  auto& manager = pond->Manager;
  pond->Fill(TestPond::SignsOf("abc"));
  Wait(4);
  manager.UpdateFishSignsData(TestPond::SignsOf("abcde"));
  manager.DoChum();
  EXPECT_THAT(Names(), ElementsAre("a", "b", "c", "d", "e"));
  manager.UpdateFishSignsData(TestPond::SignsOf("vwxyz"));
  manager.DoShell();
  Wait(3);
  EXPECT_THAT(Names(), UnorderedElementsAre("v", "w", "x", "y", "z"));
  EXPECT_EQ(manager.GetSwimmingFishCount(), 5);

  manager.UpdateFishSignsData(TestPond::SignsOf("xq"));
  manager.RemoveAllUnknownFish();
  Wait(2);
  EXPECT_THAT(Names(), UnorderedElementsAre("x", "q"));

  manager.SetWaitRequestFishingAreaStatus();
  manager.ResetFish(Named("q"), 1, false);
  EXPECT_THAT(Names(), ElementsAre("x")) << "no new fish before the server has sent the signs";
  manager.UpdateFishSignsData(TestPond::SignsOf("xqr"));
  manager.OnCompleteRequestFishingAreaStatus();
  EXPECT_THAT(Names(), UnorderedElementsAre("x", "q", "r"));

  manager.UpdateFishSignsData({});
  manager.RemoveAllUnknownFish();
  Wait(2);
  EXPECT_THAT(Names(), IsEmpty());
}

TEST_F(WaterTest, TheFishAtTheBuoyCanLoseItsSign) {
  Cast("a");
  Put("a", {-130, 20});
  Wait(1);
  ASSERT_EQ(story, "n");
  pond->Manager.UpdateFishSignsData({});
  pond->Manager.RemoveAllUnknownFish();
  EXPECT_EQ(story, "ne") << "pulls the rod up when the fish is removed";
}
