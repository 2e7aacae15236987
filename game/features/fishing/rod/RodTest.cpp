// Tests of FishingAvatarView: walking, casting, and pulling in fish.
#include "game/features/fishing/dialogs/FishingAbundanceFish.h"
#include "game/features/fishing/rod/AnglerTest.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/ShoreLines.h"

using namespace Halvo;

namespace {

class RodTest : public AnglerTest {
 protected:
  void SetUp() override {
    AnglerTest::SetUp();
    if (IsSkipped()) return;
    angler = FromLayout<FishingAvatarView>("fishing/Angler");
    angler->Initialize(5);
    angler->SetPosition(100, 0);
  }

  void Prepare() {
    const auto load = [this]() -> Task<> {
      co_await angler->LoadBuoySkel("fishing_buoy");
      co_await angler->SetAvatarData(player);
    };
    const TaskHandle loading = Start(*angler, load);
    EXPECT_TRUE(RunUntilLoaded([&] { return !loading.Active(); }));
    angler->SetupBuoySkel();
    Wait(0.1);
  }
  /// Returns the duration of a motion in seconds.
  double Time(Task<> motion) {
    const TaskHandle running = Start(World::GlobalOwner(), std::move(motion));
    const double from = Loop::Now(Clock::Game);
    while (running.Active()) RunFrames(1);
    return Loop::Now(Clock::Game) - from;
  }
  static Task<> Drop(Task<bool> cast, bool& isThrown) { isThrown = co_await std::move(cast); }
  double Cast(Vec2 to) {
    bool isThrown = false;
    const double time = Time(Drop(angler->DoThrow(to), isThrown));
    EXPECT_TRUE(isThrown);
    return time;
  }
  Node& Buoy() const { return angler->Buoy()->Host(); }
  std::string BuoyPlays(int track = 0) const { return angler->Buoy()->Skeleton().Current(track).Name; }
  const std::vector<Vec3>& Line() const { return angler->Host().FindAllInSubtree<LineRenderer>()[0]->Points; }
  /// Returns the distance between the rod's tip and the buoy in canvas units.
  float Slack() const {
    return (Line().front().Flat() - Line().back().Flat()).Length() / canvas.GetWorldTransform().World.X.x;
  }
  YRImage& Picture() {
    auto& image = Factory().CreateImage(40, 40, 0xFFFFFF, 1);
    image.SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f}).SetPivot({0.5f, 0.5f});
    image.Host().SetParent(&canvas);
    return image;
  }

  WeakRef<FishingAvatarView> angler;
};

}  // namespace

TEST(Shore, FitsEachScreen) {
  struct Case {
    Vec2 Screen;
    float Water;  // the water's share of the screen width
  };
  for (const auto& [screen, water] :
       {Case{{568, 320}, 0.618f}, {{568, 426}, 0.54f}, {{512, 320}, 0.5795f}, {{693, 320}, 0.618f}}) {
    const ShoreLines lines = ShoreLines::Of(screen, {387.5f, 220});
    EXPECT_NEAR(lines.Water / screen.x + 0.5f, water, 0.0005f);
    const Vec2 max = lines.RulerPosition + lines.RulerSize / 2, min = lines.RulerPosition - lines.RulerSize / 2;
    EXPECT_GE(max.x + 1.01f, screen.x / 2 + 80) << "the shore must fill the right side";
    EXPECT_LE(min.x, -screen.x / 2) << "the water must fill the left side";
    EXPECT_GE(max.y + 1.01f, screen.y / 2 + 80);
    EXPECT_LE(min.y, -screen.y / 2);
    EXPECT_LT(lines.SwimLine(), lines.Water);
    EXPECT_LT(lines.Water, lines.Walkable);
    EXPECT_LT(lines.Walkable, lines.Right);
  }
  EXPECT_EQ(ShoreLines::Of({568, 320}, {2000, 1000}).Scale, 1) << "the picture covers the screen without scaling";
}

TEST_F(RodTest, PlayersWithoutARodBorrowOne) {
  const auto holdsBorrowedRod = [this] {  // only the lent rod has a drawing here
    Prepare();
    const auto& layers = angler->Avatar()->AvatarSpriteData()->FrontSpriteList;
    return std::ranges::any_of(layers, [](const auto& layer) { return layer->Code == "f_rightHandOutBack"; });
  };
  EXPECT_TRUE(holdsBorrowedRod());
  EXPECT_TRUE(player->Body->Item.empty() && !player->HasFishingTempRod) << "the borrowed rod is removed";
  player->Body->Item = {"cloth_other_fishingrod_gold"};
  EXPECT_FALSE(holdsBorrowedRod());
}

TEST_F(RodTest, TheLineAlwaysEndsAtTheBuoy) {
  Prepare();
  ASSERT_EQ(Line().size(), 30u);
  EXPECT_EQ(Line().back().Flat(), Buoy().WorldPosition().Flat());
  const Vec2 home = canvas.GetWorldTransform().World.InverseTransform(Buoy().WorldPosition().Flat());
  Time(angler->MoveAvater({60, 20}));
  EXPECT_EQ(angler->Host().Position().Flat(), (Vec2{60, 20}));
  Wait(0.5);
  const Vec2 offset = canvas.GetWorldTransform().World.InverseTransform(Buoy().WorldPosition().Flat()) - home;
  EXPECT_NEAR((offset - Vec2{-40, 20}).Length(), 0, 3) << "the buoy hangs from the rod";

  EXPECT_NEAR(Cast({-200, 0}), 0.93 + 0.46 + 0.4 * 230 / 500, 0.15);
  EXPECT_NEAR((Buoy().Position().Flat() - Vec2{-260, -20}).Length(), 0, 0.5);
  EXPECT_NEAR((Line().back() - Buoy().WorldPosition()).Flat().Length(), 0, 0.1);
  Wait(0.8);
  EXPECT_EQ(BuoyPlays(), "floating_0");
  const float middle = (Line()[14].y + Line()[15].y) / 2, straight = (Line().front().y + Line().back().y) / 2;
  EXPECT_NEAR(straight - middle, 10, 0.1);
  angler->HideLine();
  EXPECT_FALSE(angler->Buoy()->Host().ActiveInTree());
}

TEST_F(RodTest, TheBuoyReturnsAfterEachPull) {
  Prepare();
  using enum FishingProcess;
  for (const FishingProcess process : {WAITING, COGNITION, INVESTIGATE, BITE, ESCAPE}) {
    SCOPED_TRACE(int(process));
    Cast({-150, 0});
    if (process == INVESTIGATE) angler->DoInvestigate();
    if (process == BITE) angler->DoBite();
    RunFrames(1);
    EXPECT_EQ(BuoyPlays(1), process == INVESTIGATE ? "investigate" : "");
    EXPECT_EQ(BuoyPlays() == "bite", process == BITE);
    angler->DoPullUpAction(process);
    EXPECT_NEAR(Time(angler->DoPullUp(process)), (process == ESCAPE ? 0.05 : 0.3) + 1.2, 0.1);
    EXPECT_EQ(BuoyPlays(), "ready");
    Wait(0.5);
    EXPECT_LT(Slack(), 65) << "the buoy hangs from the rod";
    EXPECT_EQ(Buoy().Rotation(), 0);
  }
}

TEST_F(RodTest, FishFlyIntoTheBucketOneAfterTheOther) {
  TestPond pond;
  pond.Fill(TestPond::SignsOf("a"));
  Prepare();
  FishingSwimFish& fish = *pond.Fish()[0];
  const WeakRef<YRImage> first = fish.RealFishImage, other = Picture();
  const auto second = std::make_shared<FishingAbundanceFish>();
  second->SignData = fish.SignData();
  second->RealFishImage = other;
  Cast({-150, 0});
  Time(angler->DoPullUp(FishingProcess::BITE, fish, second));
  Wait(0.6);
  ASSERT_TRUE(first && angler->GetFishImage() == first.Get() && angler->GetAbundanceFishImage() == other.Get());
  EXPECT_FALSE(fish.IsShowFish());
  EXPECT_TRUE(first->IsActive() && other->IsActive());
  const float size = std::max(0.6f, fish.SignData()->Scale()) * 2.4f;
  EXPECT_NEAR(first->Host().Scale().x, size, 0.01);
  EXPECT_NEAR(first->Host().Position().x - other->Host().Position().x, 50, 0.1);

  int landed = 0;
  angler->UpdateBucket.Subscribe(*angler, [&] { ++landed; });
  Node& bucket = Node::Create("bucket", &canvas);
  bucket.SetPosition({250, -120});
  const float place = first->Host().Position().x;
  angler->ReserveFish(bucket);
  angler->ChangeAbundanceFish(*second->SignData);
  Wait(1.1);
  EXPECT_FALSE(first);
  EXPECT_EQ(landed, 1);
  EXPECT_EQ(angler->GetFishImage(), other.Get());
  EXPECT_NEAR(other->Host().Position().x, place, 10) << "shown where the first fish was";
  angler->ReserveFish(bucket);
  angler->ReserveFish(bucket);
  Wait(1.1);
  EXPECT_EQ(landed, 2);
}

TEST_F(RodTest, RestartCancelsAllMotion) {
  Prepare();
  bool isThrown = false;
  const TaskHandle cast = Start(World::GlobalOwner(), Drop(angler->DoThrow({-200, 0}), isThrown));
  Wait(1.2);
  const WeakRef<YRSkel> buoy = angler->Buoy();
  angler->RestartPreparation();
  Wait(1);
  EXPECT_FALSE(buoy || cast.Active() || isThrown);
  EXPECT_TRUE(angler->Avatar());
  EXPECT_LT(Time(Drop(angler->DoThrow({-200, 0}), isThrown)), 0.1) << "ends at once without a buoy";
  EXPECT_FALSE(isThrown);
  EXPECT_LT(Time(angler->DoPullUp(FishingProcess::BITE)), 1) << "ends without a buoy";
  Prepare();
  Cast({-200, 0});
}
