// Tests of TimelineActionPlayer and AvatarAnimations.
#include <gmock/gmock.h>

#include "game/avatar/timeline/AvatarAnimations.h"
#include "game/avatar/timeline/TimelineActionPlayer.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;
using testing::ElementsAre;

namespace {

/// Listener that records its calls.
struct Actor final : Owner, ITimelineActionListener {
  std::string Name;
  std::vector<std::string>& Log;
  const uint32_t Key = NextSerialKey();
  std::string FailingAction;  // throws during the action with this code

  Actor(std::string name, std::vector<std::string>& log) : Name(std::move(name)), Log(log) {}
  ~Actor() override { CancelOwned(); }
  uint32_t SerialKey() const override { return Key; }
  const std::string& GetCode() const override { return Name; }
  void UpdatePartsPosition(const ITimelineActionInformation& action) override {
    Log.push_back(Name + " " + action.GetActionCode() + std::to_string(action.GetIndex()));
    if (action.GetActionCode() == FailingAction) throw std::runtime_error("fell");
  }
  void EndAction(const std::string& code) override { Log.push_back(Name + " ends " + code); }
};

class TimelineActions : public UITest {
 protected:
  std::vector<std::string> log;
  Owner owner;

  static TimelineActionPlayer& Player() { return TimelineActionPlayer::Instance(); }
  void AddAction(const std::string& code, size_t frames) {
    auto data = std::make_shared<TimelineActionData>();
    data->ActionCode = code;
    data->Front.resize(frames);
    Player().AddAction(code, std::make_shared<TimelineActionInformation>(code, data));
  }
  /// Records the result of the action.
  AsyncResult<ActionResult> Play(Actor& actor, const std::string& code, bool isLoop = false) {
    static constexpr const char* ENDS[]{"played", "replaced", "unknown", "gone"};
    const auto end = Player().Play(actor, code, isLoop);
    end.Then(owner, [this, code](const ActionResult& how) { log.push_back(code + " " + ENDS[int(how)]); });
    return end;
  }
  std::vector<std::string> Steps(int count) {
    log.clear();
    while (count-- > 0) Player().ApplyAction();
    return log;
  }
};

}  // namespace

TEST_F(TimelineActions, AreNoFasterInShortFrames) {
  Actor mei("mei", log);
  AddAction("wave", 9);
  Play(mei, "wave");
  const auto play = [this](int frames, double seconds) {
    log.clear();
    while (frames-- > 0) World::Step(seconds);
    return log.size();
  };
  EXPECT_EQ(play(4, 1.0 / 30), 4u);
  EXPECT_LE(play(20, 1.0 / 240), 4u);
}

TEST_F(TimelineActions, EndRepeatAndAreReplaced) {
  Actor mei("mei", log), ken("ken", log);
  AddAction("wave", 3);
  AddAction("bow", 1);
  AddAction("rest", 0);
  Play(mei, "wave");
  EXPECT_THAT(Steps(4), ElementsAre("mei wave0", "mei wave1", "mei wave2", "mei ends wave", "wave played"));

  Player().Play(mei, "wave", true);
  EXPECT_THAT(Steps(5), ElementsAre("mei wave0", "mei wave1", "mei wave2", "mei wave1", "mei wave2"));
  Play(mei, "wave");
  EXPECT_THAT(Steps(2), ElementsAre("mei wave1", "mei wave2", "mei ends wave", "wave played")) << "it goes on";

  Play(mei, "wave", true);
  Player().Play(ken, "bow", false);
  Play(mei, "rest");
  EXPECT_THAT(Steps(1),
              ElementsAre("wave replaced", "mei rest0", "mei ends rest", "rest played", "ken bow0", "ken ends bow"));
  Play(mei, "../settings");
  EXPECT_THAT(log.back(), "../settings unknown");
}

TEST_F(TimelineActions, ReportTheirEndOnce) {
  Actor mei("mei", log);
  AddAction("wave", 3);
  AddAction("bow", 3);
  AddAction("hop", 1);
  // An action that a listener starts when another one ends is not replaced.
  Player().Play(mei, "wave", false).Then(owner, [&] { Play(mei, "hop"); });
  Play(mei, "bow");
  EXPECT_THAT(Steps(2), ElementsAre("mei hop0", "mei ends hop", "hop played", "bow replaced"));
  {
    Actor removed("gone", log);
    Play(removed, "wave");
    Player().Delete("gone");
    Steps(1);
    EXPECT_THAT(log.front(), "wave gone");
    Play(removed, "bow");
    log.clear();
  }
  EXPECT_THAT(Steps(2), ElementsAre("bow gone"));
}

TEST_F(TimelineActions, StopAtOnceOrAfterTheLastFrame) {
  Actor mei("mei", log), ken("ken", log);
  AddAction("wave", 3);
  Play(mei, "wave", true);
  Player().Play(ken, "wave", true);
  Player().Stop("mei", false);
  EXPECT_THAT(Steps(3), testing::Contains("wave played"));
  Play(mei, "wave", true);
  Player().Stop("mei", true);
  Player().Play(mei, "wave", true);  // restarts the action that was stopped
  Player().Stop("mei", true);
  EXPECT_THAT(Steps(1), ElementsAre("wave replaced", "ken wave1", "mei wave0", "mei ends wave"));
}

TEST_F(TimelineActions, ToolsUseTheFrameOfTheAction) {
  Actor mei("mei", log);
  AddAction("dig", 2);
  AddAction("option_dig", 9);
  AddAction("option_cut", 9);
  Player().Play(mei, "dig", true);
  EXPECT_FALSE(Player().Play(mei, "option_dig", true).Ready());
  EXPECT_THAT(Steps(2), ElementsAre("mei dig0", "mei option_dig0", "mei dig1", "mei option_dig1"));
  Player().Play(mei, "option_cut", true);
  EXPECT_THAT(Steps(1), ElementsAre("mei dig1"));
}

TEST_F(TimelineActions, AFailingListenerDoesNotAffectOthers) {
  Actor mei("mei", log), ken("ken", log);
  AddAction("wave", 3);
  mei.FailingAction = "wave";
  Player().Play(mei, "wave", true);
  Player().Play(ken, "wave", true);
  {
    Actor removed("gone", log);
    Player().Play(removed, "wave", true);
  }
  EXPECT_THAT(Steps(1), ElementsAre("mei wave0", "ken wave0"));
}

TEST_F(TimelineActions, MatricesAreDecomposed) {
  struct Case {
    double A, B, C, D;
    Vec2 Scale;
    float Turn, Skew;
  };
  const float atan1 = std::atan(1.f);
  for (const Case& c : std::initializer_list<Case>{{1, 0, 0, 1, {1, 1}, 0, 0},
                                                   {0, 1, -1, 0, {1, 1}, -90, 0},
                                                   {-1, 0, 0, 1, {-1, 1}, 0, 0},
                                                   {0, 0, 0, 2, {0, 2}, 0, 0},
                                                   {2, 0, 0.5, 1, {2, 1}, 26.565052f, atan1 / 4},
                                                   {999, 1, 1, 1, {7, 7}, 7, 7}}) {
    TimelineActionMatrix matrix;
    matrix.A = c.A, matrix.B = c.B, matrix.C = c.C, matrix.D = c.D, matrix.TX = 5, matrix.TY = -3;
    Vec3 position(7, 7), scale(7, 7), rotation(7, 7, 7), skew(7, 7);
    TimelineActionPlayer::CalcMatrix(matrix, position, scale, rotation, skew);
    EXPECT_EQ(position, c.A == 999 ? Vec3(7, 7) : Vec3(5, -3));
    EXPECT_EQ(scale.Flat(), c.Scale);
    EXPECT_FLOAT_EQ(rotation.z, c.Turn);
    EXPECT_FLOAT_EQ(skew.x, c.Skew);
  }
}

TEST_F(TimelineActions, AllPlayableActionsExist) {
  // All actions that AvatarView may play, including variants for clothes, must exist.
  const auto moves = AvatarAnimations::BuiltIn();
  std::vector<std::string> codes = moves->Codes();
  EXPECT_GT(codes.size(), 80u);
  for (const char* code : {"walk_back_hand_fix_front_hand_fix", "stand_front_hand_fix", "sit_seiza_back_hand_fix",
                           "ride_witch_abundance", "wait_npc", "ride_animal_front_hand_fix"}) {
    codes.push_back(code);
  }
  for (const std::string& code : codes) {
    const auto action = moves->Find(code);
    ASSERT_TRUE(action && !action->Front.empty()) << code;
    EXPECT_EQ(action->Front.size(), action->Back.size());
    EXPECT_EQ(action->Front[0].Flames.size(), 11u) << code;
  }
  EXPECT_FALSE(moves->Find("fly") || moves->Find("wave_back_hand_fix") || moves->Find(""));

  // Arms follow the shoulders, and the back view is mirrored.
  const auto sit = moves->Find("sit");
  const auto &first = sit->Front.front(), &last = sit->Front.back();
  EXPECT_NEAR(last.Positions[1].y, 0.2925 - 24 / 180.0, 1e-5);
  EXPECT_NEAR(last.Positions[2].y - first.Positions[2].y, last.Positions[1].y - first.Positions[1].y, 1e-5);
  EXPECT_NEAR(sit->Back.back().Rotations[3].z, -last.Rotations[3].z, 1e-5);
  // A face lasts until the next one.
  const auto hello = moves->Find("action_hello");
  EXPECT_EQ(hello->Front[0].Flags[9] + hello->Front[40].Flags[9], 2) << "smiles";
  EXPECT_EQ(hello->Front[10].Flags[5], 0);
  EXPECT_EQ(hello->Front[20].Flags[5], 1) << "closes its eyes";
}
