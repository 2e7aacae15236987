// Tests whole visits to a fishing spot, with simulated server replies.
#include "engine/base/Random.h"
#include "engine/render/Window.h"
#include "game/core/services/VeskClock.h"
#include "game/features/fishing/FishingPresenter.h"
#include "game/features/fishing/dialogs/FishingItemGetView.h"
#include "game/features/fishing/rod/TestAngler.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::Not;
using testing::StartsWith;
using enum FishingProcess;

namespace {

std::string Fish(const std::string& more = "") {
  return R"({"code":"fish_koi","type":"fish","name":"にしきごい","rarity":"rare","size":50)" + more + "}";
}
std::string Signs(std::string_view names) {
  std::string signs;
  for (const char name : names) {
    signs += (signs.empty() ? "" : ",") + Fish(std::string(R"(,"hash":")") + name + '"');
  }
  return "[" + signs + "]";
}
std::string Caught(const std::string& list, const std::string& more = "") {
  return R"({"list":[)" + list + R"(],"today":{"count":7},"signs":)" + Signs("bcd") + more + "}";
}

class FishingTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    if (IsSkipped()) return;
    Random::Seed(3);
    ITextureLoader::CreateForView = {};  // don't load pictures
    Main->SetSelfAvatarData(_angler.Player, true);
    Replies["Area.IsEndAreaEnterProcess"] = true;
    SetUpAnswers();
  }
  void SetUpAnswers() {
    Answers["fishing.fish.nibble"] = R"({"bait":{"current":4}})";
    Answers["fishing.catch.success"] = Caught(Fish());
    Answers["fishing.catch.failure"] = R"({"signs":)" + Signs("bcd") + "}";
  }

  /// Returns the reply for entering a spot. `more`: further JSON fields of its "fishing" object.
  static std::shared_ptr<AreaEnterData> Place(const std::string& signs, const std::string& more = "") {
    return ReadResponse<AreaEnterData>(*Json::Parse(
        R"({"area":{"_id":"fishing_1","name":"いけ","type":"fishing","fish":{"size":{"min":2,"max":90}},"skel":{)"
        R"("background":"fishing_1_background","overBackground":"fishing_1_over","overAvatar":"fishing_1_front",)"
        R"("buoy":"fishing_buoy","sign":"fishing_sign"}},"fishing":{"bait":{"current":5,"shop":"shop_fishing",)"
        R"("item":{"code":"fishing_bait_2010","quantity":0,"price":{"coin":100}}},"signs":)" +
        signs + more + "}}"));
  }
  /// Opens the spot and waits until the player can fish.
  void Arrive(std::shared_ptr<AreaEnterData> place = Place(Signs("abc"))) {
    Open("Fishing", "OpenScene", std::move(place));
    Patiently([] { return IsSeen("closeButton") && !IsSeen("mistRect"); });
    Wait(1);
  }
  /// Runs frames with pauses, because files load in the background.
  static void Patiently(const std::function<bool()>& holds) {
    for (int i = 0; i < 30000 && !holds(); ++i) {
      RunFrames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(holds());
  }
  static bool IsSeen(const char* name) { return World::FindNode(name) && World::FindNode(name)->ActiveInTree(); }
  static FishingView& View() { return *World::FindComponent<FishingView>(); }
  static void Touch(Vec2 at = {-150, 0}) { View().OnPointerClick(at); }
  static void Until(FishingProcess process) {
    RunUntil([=] { return View().Process() == process; });
  }
  /// Runs frames until the line is in and the catch is in the bucket.
  static void Rest() {
    while (View().Process() != WALKING) {
      if (View().Process() == WIN) GoOn();
      RunFrames(1);
    }
  }
  static void Cast(FishingProcess until) {
    Rest();
    Touch();
    Until(until);
  }
  /// Taps beside the card of the catch.
  static void GoOn() {
    Wait(1);
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      SendTouch(what, *World::FindNode("decorationLockAndDoButton"), -300);
    }
  }
  void LogInAgain() override {
    Call("OnSentHome");
    SceneTest::LogInAgain();
  }
  void SetStatus() {
    const auto status = std::make_shared<UserStatusData>();
    status->Coin = 100000;
    Main->Model.SetUserStatusData(status);
  }
  int Asked(std::string_view command) const {
    return int(std::ranges::count_if(Sent, [&](auto& sent) { return sent.starts_with(command); }));
  }

  TestAngler _angler;
};

}  // namespace

TEST_F(FishingTest, CatchesAFish) {
  Answers["fishing.catch.success"] =
      Caught(Fish(R"(,"isNew":true)") + "," + Fish(),
             R"(,"drops":[{"code":"turnip"}],"quest.complete":[)"
             R"({"label":"fishing","drops":[{"code":"fishing_chum_2010","value":3}]},{"label":"other"}])");
  Arrive();
  Cast(BITE);
  EXPECT_EQ(Asked("fishing.fish.nibble"), 1);
  TakeCalls();
  Touch();
  Until(WIN);
  EXPECT_EQ(Asked("fishing.catch.success"), 1);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("GlobalUI.ReservationDropItem")));
  EXPECT_TRUE(IsSeen("resultView"));
  EXPECT_EQ(World::FindNode("chumImage")->Find("countText")->Get<YRText>()->Text(), "3");
  Tap("shareButton");
  EXPECT_FALSE(IsSeen("shareView")) << "only after the received items were shown";
  for (const char* gift : {"surprise", "reward"}) {
    SCOPED_TRACE(gift);
    EXPECT_TRUE(IsSeen("itemGetView"));
    Tap(*World::FindNode("itemGetView")->Find("closeButton"));
  }
  EXPECT_FALSE(IsSeen("itemGetView"));
  GoOn();
  EXPECT_EQ(View().Process(), WIN) << "the second fish is still to be shown";
  Wait(0.5);
  EXPECT_TRUE(IsSeen("resultView"));
  Wait(1);
  Tap("closeButton");  // the button that leaves the spot
  EXPECT_TRUE(IsSeen("resultView"));
  GoOn();
  Until(WALKING);
  RunUntil([] { return World::FindNode("fishTxt")->Get<YRText>()->Text() == "x 2"; });
  Tap("openHitListButton");
  EXPECT_TRUE(IsSeen("bucketView"));
}

TEST_F(FishingTest, PullingTooEarlyCatchesNothing) {
  Arrive();
  struct Case {
    FishingProcess When;
    int Nibbles, Failures;
  };
  for (const auto& [when, nibbles, failures] : {Case{WAITING, 0, 0}, {COGNITION, 0, 0}, {INVESTIGATE, 1, 1}}) {
    SCOPED_TRACE(int(when));
    do {  // repeated because some fish bite at once
      Rest();
      Sent.clear();
      Cast(WAITING);
      RunUntil([=] { return View().Process() == when || View().Process() == BITE; });
    } while (View().Process() != when);
    Touch();
    EXPECT_EQ(View().Process(), PULLUP);
    Touch();  // further taps are ignored
    Until(WALKING);
    EXPECT_EQ(Asked("fishing.fish.nibble"), nibbles);
    EXPECT_EQ(Asked("fishing.catch.failure"), failures);
    EXPECT_EQ(Asked("fishing.catch.success"), 0);
  }
  Sent.clear();
  Cast(BITE);
  Until(WALKING);  // the fish escapes because nobody pulls
  EXPECT_EQ(Asked("fishing.catch.failure"), 1);
}

TEST_F(FishingTest, TheCardOfACatchStaysOnTheScreen) {
  Answers["fishing.catch.success"] = Caught(Fish(R"(,"isOverSize":true)"));
  Arrive();
  Touch({250, 150});  // as far up as the avatar can walk
  Wait(4);
  Touch({-150, 150});
  Until(BITE);
  Touch();
  Until(WIN);
  Wait(1);
  Node& card = *World::FindNode("resultView");
  const Box area = card.Rectangle().Area();
  EXPECT_LE(Ui::ToScreen(card, {0, area.y + area.h}).y, Engine::Screen::Size().y);
}

TEST_F(FishingTest, TenCatchesInARowAreCelebrated) {
  Arrive();
  for (int i = 1; i <= 10; ++i) {
    Cast(BITE);
    Touch();
    Until(WIN);
    Wait(0.3);
    EXPECT_EQ(IsSeen("comboSkel"), i == 10);
    GoOn();
    Until(WALKING);
  }
  Wait(2);
  EXPECT_EQ(World::FindNode("hitListButtonSkel")->Get<YRSkel>()->Skeleton().Current(0).Name, "10fish");
}

TEST_F(FishingTest, CastingWithoutBaitOffersToBuySome) {
  Arrive();
  for (int left : {4, 0}) {
    Answers["fishing.fish.nibble"] = R"({"bait":{"current":)" + std::to_string(left) + "}}";
    Cast(BITE);
    Until(WALKING);
  }
  Touch();
  EXPECT_TRUE(IsSeen("buyBaitConfirmView"));
  EXPECT_EQ(View().Process(), WALKING);
  SetStatus();
  Answers["shop.item"] = R"({"coin":10,"item":{"code":"fishing_bait_2010"}})";
  Answers["fishing.item.use"] = R"({"item":"fishing_bait_2010","fishing":{"bait":{"current":10}}})";
  TakeCalls();
  Tap(*World::FindNode("buyBaitConfirmView")->Find("submitButton"));
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("Main.OnBuy"))) << "the purchase is reported to the main presenter";
  EXPECT_EQ(World::FindNode("baitImage")->Find("countText")->Get<YRText>()->Text(), "10");
  EXPECT_FALSE(IsSeen("buyBaitConfirmView"));
}

TEST_F(FishingTest, SecondClicksNeitherCastNorBuy) {
  Arrive();
  Cast(BITE);
  Touch();
  Until(WIN);
  const Vec2 besideTheCard = Engine::Screen::Size() / 2 - Vec2{300, 0};
  for (int i = 0; i < 6; ++i) {  // taps like an impatient player
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      Input::QueueEvent({.Action = what, .Position = besideTheCard});
      RunFrames(1);
    }
    Wait(0.2);
  }
  EXPECT_EQ(View().Process(), WALKING) << "the card is gone, and no line was cast";

  Answers["fishing.fish.nibble"] = R"({"bait":{"current":0}})";
  Cast(BITE);
  Until(WALKING);
  SetStatus();
  const Node& dialog = *World::FindNode("baitImage")->Find("buyBaitConfirmView");
  DoubleTap(*dialog.Find("submitButton"));  // the first tap is on the water and opens the dialog there
  Wait(1);
  EXPECT_TRUE(IsSeen("buyBaitConfirmView"));
  EXPECT_EQ(Asked("shop.item"), 0);
  DoubleTap(*dialog.Find("cancelButton"));
  Wait(1);
  EXPECT_FALSE(IsSeen("buyBaitConfirmView"));
}

TEST_F(FishingTest, EveryWaitEnds) {
  const auto isClosed = [&] { return !Main->IsLoadedScene(ProjectScene::Fishing()); };
  Answers["fishing.area.status"] = R"({"bait":{"current":5},"signs":)" + Signs("abc") + "}";
  Arrive();
  for (const char* const command : {"fishing.fish.nibble", "fishing.catch.success", "fishing.catch.failure"}) {
    Answers.erase(command);
    CheckAllOutcomes({{command, [&] {
                         if (!Call("IsOpen").Or(false)) {  // logging in again has moved the player home
                           RunUntil(isClosed);
                           RunFrames(3);
                           Arrive();
                         }
                         Cast(BITE);
                         if (command != std::string_view("fishing.catch.failure")) Touch();
                         else Until(PULLUP);
                       }}});
    SetUpAnswers();
  }
  const std::string chum = R"("chum":{"item":{"code":"fishing_chum_2010","quantity":2}})";
  Answers["fishing.area.status"] = R"({"bait":{"current":5},)" + chum + R"(,"signs":)" + Signs("abc") + "}";
  Call("AskAnew");
  CheckAllOutcomes({{"fishing.item.use", [&] {
                       if (!Call("IsOpen").Or(false)) {
                         RunUntil(isClosed);
                         RunFrames(3);
                         Arrive(Place(Signs("abc"), "," + chum));
                       }
                       Tap(*World::FindNode("chumImage")->Find("button"));
                       Wait(1);
                       Tap(*World::FindNode("useChumConfirmView")->Find("submitButton"));
                     }}});
  Answers["fishing.area.status"] =
      R"({"bait":{"current":5},"chum":{"item":{"code":"fishing_chum_2010","quantity":1}}})";
  Call("AskAnew");
  Wait(1);
  EXPECT_EQ(World::FindNode("chumImage")->Find("countText")->Get<YRText>()->Text(), "1")
      << "the count that the server sent";
}

TEST_F(FishingTest, ThePlayerCanLeaveInEachState) {
  const auto isClosed = [&] { return !Main->IsLoadedScene(ProjectScene::Fishing()); };
  for (const FishingProcess when : {WALKING, THROWING, WAITING, BITE}) {
    SCOPED_TRACE(int(when));
    Arrive();
    if (when != WALKING) Cast(when);
    Main->Entered.clear();
    while (Main->Entered.empty()) {  // the first tap may only pull in the line
      if (View().Process() == WIN) GoOn();
      Tap("closeButton");
      Wait(0.5);
    }
    EXPECT_EQ(Main->Entered, std::vector<std::string>{"me"});
    RunUntil(isClosed);
    RunFrames(3);
  }
  Arrive();
  TakeCalls();
  Call("OnSentHome");
  RunUntil(isClosed);
  EXPECT_THAT(TakeCalls(), Contains("FishingInformationUI.HideAndCloseScene,True"))
      << "the book still shows another spot";
  RunFrames(3);
  const auto nowhere = Place(Signs("abc"));
  nowhere->Area->FishingSkelData->Buoy = "none";
  Open("Fishing", "OpenScene", nowhere);
  Patiently(isClosed);
  EXPECT_THAT(TakeCalls(), Contains("Area.EndAreaEnterProcess")) << "required before another area can be entered";
  RunFrames(3);
  Open("Fishing", "OpenScene", std::make_shared<AreaEnterData>());
  Patiently(isClosed);
}

TEST_F(FishingTest, AFishComesAfterARefreshDuringTheCast) {
  Answers["fishing.area.status"] = R"({"signs":)" + Signs("abc") + "}";
  Arrive();
  Cast(THROWING);
  Call("RequestFishingAreaStatus", false);
  Until(BITE);
  EXPECT_EQ(Asked("fishing.area.status"), 1);
}

TEST_F(FishingTest, FishComeAfterARefreshWhileOpening) {
  Open("Fishing", "OpenScene", Place(Signs("abc")));
  Call("RequestFishingAreaStatus", false);
  bool isReady = false;
  Patiently([&] { return isReady |= std::ranges::count(TakeCalls(), "CommonUI.SetLoadingText,準備完了") > 0; });
  ASSERT_TRUE(Answer("fishing.area.status", R"({"bait":{"current":5},"signs":)" + Signs("abc") + "}"));
  Patiently([] { return IsSeen("closeButton") && !IsSeen("mistRect"); });
  Cast(BITE);
}

TEST_F(FishingTest, EnteringAnotherSpotResetsTheScene) {
  Arrive();
  Cast(BITE);
  Touch();
  Until(WIN);
  Answers["fishing.area.status"] = R"({"signs":[]})";
  Call("OpenScene", Place("[]"));
  Patiently([] { return !IsSeen("closeButton"); });
  TakeCalls();
  Patiently([] { return IsSeen("closeButton") && !IsSeen("mistRect"); });
  Wait(1);
  EXPECT_EQ(View().Process(), WALKING);
  EXPECT_FALSE(IsSeen("resultView"));
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowErrorToast,期間限定エリアは終了しました"));
  Cast(WAITING);
  Touch();
  Until(WALKING);
}

TEST_F(FishingTest, OnlyOneChumIsActiveAtATime) {
  const std::string end = std::to_string(Time::ToMilliseconds(VeskClock::UtcNow()) + 500'000);
  Arrive(
      Place(Signs("abc"), R"(,"chum":{"isActive":true,"expire":)" + end +
                              R"(,"area":{"code":"fishing_2","name":"みさき"},"item":{"code":"fishing_chum_2010"}})"));
  EXPECT_TRUE(World::FindComponent<FishingFishManager>()->IsChum());
  Tap(*World::FindNode("chumImage")->Find("button"));
  EXPECT_TRUE(IsSeen("chumAlertView")) << "warns that chum is active already";
}
