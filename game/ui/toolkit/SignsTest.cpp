// Tests of arrows, balloons, badges and item pictures.
#include <fmt/format.h>

#include <set>

#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/MenuBalloons.h"
#include "game/ui/toolkit/SmallViews.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/YRItemWindow.h"

using namespace Halvo;

namespace {

class SignsTest : public ControlTest {};

/// Loads only the pictures in `known`.
struct Downloads final : Owner, ITextureLoader {
  std::set<std::string> known;
  std::string requested;
  ~Downloads() override { CancelOwned(); }
  Task<TextureRef> CreateLoadTask(std::string url) override {
    requested += url.substr(url.find("item/")) + " ";
    if (!known.contains(url)) throw std::runtime_error("there is none");
    co_return Texture::From(Picture(1, 1));
  }
  bool ClearCacheFile(std::string_view) override { return false; }
};

}  // namespace

TEST_F(SignsTest, BalloonsFitTheirTextAndHideAfterAWhile) {
  auto& balloon = Put(Factory().CreateBalloon());
  const auto alpha = [&] { return balloon.Host().Find("anchorObject")->Get<GraphicGroup>()->Alpha; };
  const YRImage& body = *balloon.Host().Find("anchorObject/background")->Get<YRImage>();
  balloon.Initialize("left");
  balloon.SetText("あ");
  EXPECT_EQ(body.UIRect().Size(), (Vec2{80, 42}));
  balloon.SetText("とても とても とても とても ながい せつめい");
  EXPECT_GT(body.Width(), 150);
  balloon.SetAutoHide(true);
  balloon.ShowUIMotion();
  EXPECT_EQ(alpha(), 0);
  Wait(0.5);
  EXPECT_EQ(alpha(), 1);
  Wait(2.7);
  EXPECT_EQ(alpha(), 1);
  Wait(0.6);
  EXPECT_EQ(alpha(), 0);
  balloon.SetUseable(false);
  balloon.ShowUIMotion();
  Wait(0.5);
  EXPECT_EQ(alpha(), 0);
}

TEST_F(SignsTest, BalloonsThatTakeTurnsAppearOneAtATime) {
  const auto put = [this]() -> YRBalloon& {
    auto& balloon = Put(Factory().CreateBalloon());
    balloon.Initialize("left");
    balloon.SetTakesTurns(true);
    balloon.ShowUIMotion();
    return balloon;
  };
  const auto isSeen = [](const YRBalloon& balloon) {
    return balloon.Host().Find("anchorObject")->Get<GraphicGroup>()->Alpha > 0.9f;
  };
  const YRBalloon &first = put(), &second = put();
  YRBalloon& third = put();
  Wait(0.6);
  EXPECT_TRUE(isSeen(first) && !isSeen(second) && !isSeen(third));
  second.Host().Destroy();
  Wait(3.2);
  EXPECT_FALSE(isSeen(first));
  Wait(0.6);
  EXPECT_TRUE(isSeen(third)) << "destroyed balloons are skipped";
  Wait(5);
  EXPECT_TRUE(isSeen(third)) << "it stays while no other balloon waits";
  Wait(4);
  EXPECT_FALSE(isSeen(third)) << "later it disappears, since it may cover something";

  YRBalloon &standing = put(), &answer = Put(Factory().CreateBalloon());
  Wait(0.6);
  EXPECT_TRUE(isSeen(standing));
  answer.Initialize("left");
  answer.SetAutoHide(true);
  answer.ShowUIMotion();
  Wait(0.6);
  EXPECT_TRUE(isSeen(answer) && !isSeen(standing)) << "the answer to a touch stands alone";
}

TEST_F(SignsTest, ArrowsBounceUntilTheyAreHidden) {
  auto& arrow = Put(Factory().CreateArrow());
  arrow.Initialize("left");
  EXPECT_FALSE(arrow.IsActive());
  arrow.ShowUIMotion();
  const YRImage& picture = *arrow.Host().Find("arrow")->Get<YRImage>();
  EXPECT_EQ(fmt::format("{:g} {:g}", picture.X(), picture.Height()), "5 62");
  Wait(0.6);
  EXPECT_FLOAT_EQ(picture.X(), 0);
  Wait(1.4);
  EXPECT_NE(picture.X(), 0) << "the animation repeats";
  arrow.SetUseable(false);
  arrow.ShowUIMotion();
  EXPECT_FALSE(arrow.IsActive());
}

TEST_F(SignsTest, BadgesReappearWithTheirMenu) {
  auto& badge = FromLayout<NotificationBalloon>("ui/NotificationBalloon");
  const Node& picture = *badge.Host().Find("anchorObject/balloonImage");
  badge.SetNewIcon();
  badge.ShowUIMotion();
  Wait(0.25);
  EXPECT_GT(picture.Scale().x, 1);
  badge.OnHideMenuUI();
  EXPECT_FALSE(badge.IsActive());
  badge.OnShowMenuUI();
  EXPECT_TRUE(badge.IsActive());
  badge.HideUIMotion();
  badge.OnShowMenuUI();
  EXPECT_FALSE(badge.IsActive());

  auto& offer = FromLayout<MenuIconTargetBalloon>("ui/MenuIconTargetBalloon");
  const auto textFor = [&](const char* label) {
    offer.UpdateBalloon(label);
    return offer.Host().Find("balloonImage/descriptionText")->Get<YRText>()->Text();
  };
  for (const auto& [label, shown] :
       {std::pair("sale_spring", "SALE!"), {"sal", "SALE!"}, {"target_1", "あなただけ!"}, {"beginner", "初心者限定"}}) {
    EXPECT_EQ(textFor(label), shown);
  }
  offer.WaitModeUIMotion(true);
  Wait(1.5);
  EXPECT_FLOAT_EQ(offer.Host().Find("balloonImage")->Scale().x, 1.1f);
}

TEST_F(SignsTest, RichButtonsAnimateTouches) {
  Files::Write(Folder + "/skeletons/gate.json", R"({"atlas": "animals", "bones": [{"name": "root"}], "slots": [],
    "skins": {}, "animations": {"down": {"length": 9}, "tap": {"length": 0.1}, "tap_open": {"length": 0.1},
    "waiting0": {"length": 1}, "show": {"length": 0.1}}})");
  Resources::AddFolder(Folder);
  auto& button = Put(Factory().CreateRichButton(*UIStyleFactory::CreateWoodCircleButtonStyle(54)));
  int taps = 0;
  button.OnClick([&] { ++taps; });
  Tap(button);
  auto& skel = Factory().CreateSkel("gate", 1, 0, 0, false);
  skel.SetForceSortingOrder(5);
  button.SetFrontSkel(&skel);
  const auto now = [&] { return button.FrontSkel()->Skeleton().Current(0).Name; };

  SendTouch(InputEvent::Press, button);
  EXPECT_EQ(now(), "down");
  SendTouch(InputEvent::Move, button, 200);
  EXPECT_EQ(now(), "tap") << "leaving the button cancels the press";
  SendTouch(InputEvent::Release, button, 200);
  button.ToggleNextEventName = "_open";
  Tap(button);
  EXPECT_EQ(now(), "tap_open");
  Wait(0.3);
  EXPECT_EQ(now(), "waiting0");
  button.SetCancelPlayMotionMode(true);
  Tap(button);
  EXPECT_EQ(now(), "waiting0");
  EXPECT_EQ(taps, 3);

  button.SetFrontSkel(&Factory().CreateSkel("gate", 1, 0, 0, false));
  EXPECT_EQ(button.FrontSkel()->SortingOrder(), 5);
  button.SetFrontSkel(nullptr);
  RunFrames(1);
  EXPECT_TRUE(button.Host().FindAllInSubtree<YRSkel>().empty());
}

TEST_F(SignsTest, ItemsFallBackToTheSmallImage) {
  auto& thumbnail = Put(Factory().CreateItemThumbnail(96, 96, false));
  Downloads pictures;
  const auto isEmpty = [&] { return thumbnail.Host().Find("empty")->Active(); };
  thumbnail.LoadItem("plant_rose", pictures);
  RunFrames(1);
  EXPECT_TRUE(isEmpty());
  const std::string both = std::exchange(pictures.requested, "");
  EXPECT_EQ(std::ranges::count(both, ' '), 2) << both;
  EXPECT_NE(both.find("2x"), std::string::npos);
  pictures.known.insert(URLConfiguration::GetItemThumbnailURLByCode("plant_rose", false));
  thumbnail.LoadItem("plant_rose", pictures);
  RunFrames(1);
  EXPECT_FALSE(isEmpty());
  thumbnail.LoadItem("plant_rose", {});
  EXPECT_TRUE(isEmpty());
}

/// The task that requested the skeleton is cancelled while it loads.
TEST_F(SignsTest, AbandonedLoadsLeaveNothingBehind) {
  struct Slow final : Owner, ISkelLoader {
    AsyncResult<SkeletonRef> answer;
    Task<SkeletonRef> LoadSkel(std::string, std::string, bool) override { co_return co_await answer; }
    Task<SkeletonRef> GetSkel(std::string, std::string) override { co_return co_await answer; }
  } loader;
  YRSkel::SetContentLoader(loader);
  TaskHandle flow =
      Start(World::GlobalOwner(), []() -> Task<> { co_await Factory().CreateSkel("a", "b", 0, 0, false, false); });
  RunFrames(1);
  EXPECT_TRUE(World::FindComponent<YRSkel>());
  flow.Cancel();
  RunFrames(1);
  EXPECT_FALSE(World::FindComponent<YRSkel>());
}

TEST_F(SignsTest, ConfirmationsHaveTwoButtons) {
  auto& view = Put(Node::Create("question").Add<ConfirmView>(), 0, 0);
  view.Initialize();
  std::string events;
  view.OnSubmitAction = [&] { events += "yes "; };
  view.OnCancelAction = [&] { events += "no "; };
  RunFrames(1);
  Tap(*view.SubmitButton);
  Tap(*view.CancelButton);
  EXPECT_EQ(events, "yes no ");
}
