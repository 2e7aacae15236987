// Tests of all films of the sample world, with the real cinema scene.
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "game/features/area/AreaTest.h"
#include "game/ui/toolkit/YRThickButton.h"

using namespace Halvo;
using testing::Contains;
using testing::IsSupersetOf;

namespace {

const std::vector<std::string> FILMS{"story00_01", "story01_01", "story01_03", "local_picnic", "event_turnipfair_end"};

class FilmsTest : public AreaTest {
 protected:
  void SetUp() override {
    AreaTest::SetUp();
    if (!area) return;
    root->hasCinema = true;
    Enter(Garden("me", {"me"}));
    RunFrames(60);  // waits until the arrival motion has ended
  }

  /// State that must be the same after a film.
  struct State {
    Vec3 Camera;
    float Zoom;
    std::set<std::string> People;
    bool operator==(const State&) const = default;
  };
  State Now() const {
    State now{area->View().CameraWork.GetCurrentCameraPosition(), area->View().MainCamera().HalfHeight, {}};
    for (const char* const person : {"npc_mary", "npc_nasark", "spine_npc_grandpa"}) {
      if (area->View().GardenAvatarDirector.GetAvatar(person)) now.People.insert(person);
    }
    return now;
  }

  static std::string Film(const std::string& code) { return *Files::Read("sandbox/world/films/" + code + ".json"); }
  void Begin(const std::string& code) {
    TakeCalls();
    _before = Now();
    Call("StartCinema", code, Film(code));
    EXPECT_TRUE(area->Films.IsPlaying());
  }
  /// Plays for at most `seconds` and returns whether the film has ended.
  bool PlaysToItsEnd(double seconds, int frames) {
    for (int i = 0; i < seconds * frames && area->Films.IsPlaying(); ++i) {
      World::Step(1.0 / frames);
      // Characters are loaded on other threads.
      std::this_thread::sleep_for(std::chrono::microseconds(30'000 / frames));
    }
    return !area->Films.IsPlaying();
  }
  static YRThickButton* SkipButton() {
    const auto button = World::FindComponent<YRThickButton>();
    return button && button->Host().Name == "skipButton" ? button : nullptr;
  }
  static void Skip() {
    if (auto* const button = SkipButton()) button->OnClick(Pointer());
  }
  void ExpectFree(const std::string& code) {
    const CallList calls = TakeCalls();
    EXPECT_THAT(calls, IsSupersetOf({"Quest.OnEndCinema", "CommonUI.UnlockScreen"}));
    EXPECT_EQ(std::ranges::count(calls, "Quest.OnEndCinema"), 1);
    const bool isOpening = code == Constant::OPENING_CINEMA_CODE;
    EXPECT_THAT(calls, Contains(isOpening ? "AreaUI.HideCinemaMskUIMotion,True" : "AreaUI.EndCinemaMode,True"));
  }

  State _before;
};

}  // namespace

TEST_F(FilmsTest, EndAtAnyFrameRate) {
  const auto log = Engine::Log::Listen(
      [](const LogEntry& entry) { EXPECT_EQ(entry.Text.find("doesn't go on"), entry.Text.npos) << entry.Text; });
  for (const std::string& code : FILMS) {
    for (const int frames : {10, 30, 60}) {
      SCOPED_TRACE(code + " at " + std::to_string(frames));
      Begin(code);
      EXPECT_TRUE(PlaysToItsEnd(120, frames));
      ExpectFree(code);
      const Asked report = TakeAsked("front.log");
      EXPECT_TRUE(report && report->IsWaitResponse()) << "the film would be repeated if the report got lost";
      if (code == Constant::OPENING_CINEMA_CODE) {
        EXPECT_THAT(std::exchange(root->Entered, {}), testing::ElementsAre("me"));
      } else {
        EXPECT_EQ(Now().Camera, _before.Camera);
        EXPECT_EQ(Now().Zoom, _before.Zoom);
        EXPECT_EQ(Now().People.contains("npc_mary"), false);
      }
      // The film expects this NPC at its usual place.
      area->View().GardenAvatarDirector.RemoveAvatar("spine_npc_grandpa", true);
    }
  }
}

TEST_F(FilmsTest, SkippingLeavesNothingBehind) {
  for (const std::string& code : FILMS) {
    // In these films an NPC stays and waits.
    const bool staysHere = code.starts_with("story0") && code.ends_with("_01");
    for (const double seen : {0.1, 1.0, 4.0, 9.0, 20.0}) {
      SCOPED_TRACE(code + " after " + std::to_string(seen));
      Begin(code);
      if (PlaysToItsEnd(seen, 30)) continue;
      // The cinema scene is loaded on another thread.
      RunUntil([&] { return SkipButton() || !area->Films.IsPlaying(); });
      Skip();
      RunFrames(3);
      Skip();  // the film was removed
      EXPECT_TRUE(PlaysToItsEnd(4, 30));
      if (staysHere) RunUntil([&] { return Now().People.contains("spine_npc_grandpa"); });
      RunFrames(5);
      ExpectFree(code);
      State now = Now();
      EXPECT_EQ(now.People.erase("spine_npc_grandpa"), staysHere);
      EXPECT_EQ(now, _before);
      area->View().GardenAvatarDirector.RemoveAvatar("spine_npc_grandpa", true);
    }
  }
}

/// A film continues while the screen fades to black, and may contain fades itself.
TEST_F(FilmsTest, SkippingFadesToBlackOnce) {
  Call("StartCinema", "fades", R"({"scenes":[
      [{"behavior":"wait","duration":300}], [{"behavior":"effect","type":"fadeIn","duration":0.2}],
      [{"behavior":"effect","type":"fadeOut","duration":0.2}], [{"behavior":"wait","duration":9000}]]})");
  RunUntil([] { return SkipButton(); });
  Skip();
  const auto curtain = World::FindNode("transitionImage")->Get<YRImage>();
  float seen = 0;
  for (int frame = 0; frame < 40; ++frame) {
    World::Step(1 / 30.0);
    ASSERT_GE(curtain->IsActive() ? curtain->Color().a : 0, seen) << frame;
    seen = curtain->Color().a;
  }
  EXPECT_GT(seen, 0.9);
}

TEST_F(FilmsTest, SkippingRevertsTheirChanges) {
  auto& view = area->View();
  const std::string sky = view.SkyView().Code();
  Call("StartCinema", "evening", R"({"scenes":[
      [{"behavior":"event","actionCode":"UpdateSky","params":["furniture_landsky_night",false]},
       {"behavior":"event","actionCode":"QuestmotionLockScreen"},
       {"behavior":"event","actionCode":"WaitingMotionLockScreen","params":[-1]}], [{"behavior":"wait","duration":9000}]]})");
  RunUntil([&] { return SkipButton() && view.SkyView().Code() != sky; });
  EXPECT_TRUE(view.Gestures.IsQuestmotionLocked() && view.Gestures.IsWaitingMotionLocked());
  Skip();
  RunUntil([&] { return view.SkyView().Code() == sky; });
  EXPECT_TRUE(area->Films.IsPlaying()) << "the sky changes before the film ends";
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
  EXPECT_FALSE(view.Gestures.IsQuestmotionLocked() || view.Gestures.IsWaitingMotionLocked());

  const State before = Now();
  Call("StartCinema", "goal", R"({"scenes":[[{"behavior":"event","actionCode":"QuestArchiveOpen"}]]})");
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
  World::Step(1);
  World::Step(0.1);
  EXPECT_EQ(Now(), before) << "no close-up starts after the film";
}

TEST_F(FilmsTest, EndWhenThePlayerEntersAnotherArea) {
  Begin("local_picnic");
  PlaysToItsEnd(3, 30);
  Enter(Garden("you", {"me"}));
  EXPECT_FALSE(area->Films.IsPlaying());
  ExpectFree("local_picnic");

  root->SetNewFlag(true);
  Begin("story00_01");  // after this film a new player goes to another area
  Enter(Garden("you", {"me"}));
  EXPECT_TRUE(root->IsNew()) << "the film comes again";
  Call("StartCinema", "story00_01", R"({"scenes":[[{"behavior":"wait","duration":1}]]})");
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
  EXPECT_FALSE(root->IsNew());
}

TEST_F(FilmsTest, InvalidFilmsEnd) {
  constexpr const char* BROKEN[]{
      "no film", "{}", R"({"scenes":[[{"behavior":"fly","targetCode":"npc_nobody"}], [null], []]})",
      R"({"scenes":[[{"behavior":"talk","targetCode":"npc_nobody","message":"?"}],
                    [{"behavior":"move","targetCode":"npc_nobody","x":3,"y":3},{"behavior":"join","targetCode":"npc_nobody"}],
                    [{"behavior":"camera","type":"move","targetCode":"npc_nobody"},{"behavior":"effect","type":"burn"}]]})",
      R"({"scenes":[[{"behavior":"ui","type":"hideSkip"}],[{"behavior":"wait","duration":1e12}]]})"};
  for (const char* const film : BROKEN) {
    SCOPED_TRACE(film);
    TakeCalls();
    Call("StartCinema", "broken", film);
    EXPECT_TRUE(PlaysToItsEnd(70, 10));
    EXPECT_THAT(TakeCalls(), IsSupersetOf({"Quest.OnEndCinema", "CommonUI.UnlockScreen"}));
  }
  ContentTest::Answer("content/cinema/script/late.bin", {.Silent = true});
  Call("StartCinema", "late", "");
  EXPECT_TRUE(PlaysToItsEnd(16, 10)) << "films end even if their file doesn't load";
  Call("StartCinema", "late", "");
  Call("SkipWaitInitialize");  // meant for the previous film
  Call("SkipEndCinema", "late");
  EXPECT_FALSE(area->Films.IsPlaying());

  Call("StartCinema", "story00_01", "");
  Call("SkipEndCinema", "story00_01");
  EXPECT_TRUE(LocalPreferences::MissedOpening.Get()) << "it ended before it began";
  Call("StartCinema", "story00_01", R"({"scenes":[[{"behavior":"wait","duration":1}]]})");
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
  EXPECT_FALSE(LocalPreferences::MissedOpening.Get());
}

TEST_F(FilmsTest, JsonReplacesADamagedBinaryFile) {
  ContentTest::Answer("content/cinema/script/torn.bin", {.Body = "torn"});
  ContentTest::Answer("content/cinema/script/torn.json",
                      {.Body = R"({"scenes":[[{"behavior":"wait","duration":9000}]]})"});
  Call("StartCinema", "torn", "");
  RunUntil([] { return SkipButton(); });
  Skip();
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
}

TEST_F(FilmsTest, KeepTheTownspeopleOfTheArea) {
  const auto& director = area->View().GardenAvatarDirector;
  Start(World::GlobalOwner(), [this]() -> Task<> {
    co_await area->View().GardenAvatarDirector.AddNPC("npc_mary", {}, {3, 3}, Direction::FrontRight);
  });
  RunUntil([&] { return director.GetAvatar("npc_mary"); });
  const auto* const mary = director.GetAvatar("npc_mary");
  for (const double seen : {120.0, 12.0}) {
    Begin("local_picnic");
    if (!PlaysToItsEnd(seen, 30)) Skip();
    EXPECT_TRUE(PlaysToItsEnd(4, 30));
    ASSERT_EQ(director.GetAvatar("npc_mary"), mary);
    EXPECT_TRUE(mary->Host().Active());
    EXPECT_EQ(mary->Coord(), Vec3(3, 3));
  }
}

TEST_F(FilmsTest, HideOtherPlayers) {
  Call("SetCommunicationEnable", true);
  const auto joins = [this](const char* person) {
    const auto joined = std::make_shared<AreaUserJoinData>();
    joined->User = MakeAvatar(person);
    Call("OnBroadcastAreaUserJoin", joined);
    const std::string key = std::string("user-") + person;
    const auto& director = area->View().GardenAvatarDirector;
    RunUntil([&] {
      return director.GetAvatar(key) && area->View().GardenSyncAreaAvatarManager.GetSyncData(key)->AvatarView;
    });
    return director.GetAvatar(key);
  };
  const AreaAvatarView* const early = joins("early");
  Begin("local_picnic");
  RunUntil([&] { return !early->Host().Active(); });
  const AreaAvatarView* const late = joins("late");
  EXPECT_FALSE(late->Host().Active());
  Skip();
  EXPECT_TRUE(PlaysToItsEnd(4, 30));
  EXPECT_TRUE(early->Host().Active() && late->Host().Active());
}

TEST_F(FilmsTest, PreviewsDontLeaveTheScreenDark) {
  root->hasCinema = false;  // records calls to the cinema scene
  Call("PreviewCinemaJob", ReadResponse<ScenarioGambitData>(*Json::Parse(
                               R"({"scenes": [[{"sceneId": 1, "behavior": "effect", "type": "fadeIn"}]]})")));
  RunFrames(3);
  EXPECT_THAT(TakeCalls(), Contains("Cinema.HideCinemaUI"));
}
