// Tests of harvest times: the panel, the countdown, and the calls to other scenes.
#include "game/core/services/ModeUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/abundance/AbundancePresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;

namespace {

class AbundanceTest : public SceneTest {
 protected:
  static constexpr int64_t NOW = 1'600'000'000'000, MINUTE = 60'000;

  void SetUp() override {
    SceneTest::SetUp();
    Time::SetClock([this] { return Time::FromMilliseconds(_now); });
    VeskClock::Adjust(_now);
    ModeUtility::IsAbundance = false;
  }
  void Pass(int64_t milliseconds) { _now += milliseconds; }
  /// Opens the scene. `details`: JSON fields of the server's reply besides the usual ones.
  void OpenWith(const std::string& details) {
    Answers["abundance.detail"] = R"({"isAvailable":true,"max":10,"baseTime":1800000,)" + details + "}";
    Open("Abundance", "RequestAbundanceDetail");
    view = World::FindComponent<AbundanceView>();
  }
  std::string Running(int64_t left) { return R"("isActive":true,"expire":)" + std::to_string(_now + left); }
  /// Returns a text of the panel.
  std::string Text(const char* path) const { return view->DetailView().Host().Find(path)->Get<YRText>()->Text(); }
  size_t Asked(std::string_view command) {
    return size_t(std::ranges::count_if(Sent, [&](auto& one) { return one.starts_with(command); }));
  }

  WeakRef<AbundanceView> view;

 private:
  int64_t _now = NOW;
};

}  // namespace

TEST_F(AbundanceTest, HarvestsFillTheApple) {
  OpenWith(R"("current":5)");
  EXPECT_THAT(TakeCalls(), AllOf(Contains("InformationUI.SetAbundanceData,True,0.5,False,,False"),
                                 Contains("Area.LoadedAbundance")));
  Call("OpenAbundance");
  EXPECT_EQ(Text("statusText"), "<size=10>収穫物あと<size=18>5</size>個で発動！</size>");
  EXPECT_EQ(Text("termText"), "発動時間 30分");
  EXPECT_FALSE(view->DetailView().StartButton().Enabled());
  const auto harvest = std::make_shared<AbundanceData>();
  harvest->IsAvailable = true;
  harvest->Current = harvest->Max = 10;
  Call("OnGridsHarvest", harvest);
  EXPECT_EQ(Text("statusText"), "<color=#FF7C79>発動できるよ！</color>");
  EXPECT_TRUE(view->DetailView().StartButton().Enabled());
  EXPECT_TRUE(Call("IsMax").Or(false));
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.UpdateAbundanceHarvestCount,1"));
  Call("OpenAbundance");
  EXPECT_FALSE(Call("IsOpen").Or(true));
  EXPECT_THAT(TakeCalls(), Contains("Area.SetNormalMode"));
}

TEST_F(AbundanceTest, AFullAppleBeginsAHarvestTime) {
  OpenWith(R"("current":10)");
  Call("OpenAbundance");
  YRThickButton& button = view->DetailView().StartButton();
  Answers["abundance.start"] = "!cluster.busy";
  button.OnClick(Pointer());
  RunFrames(2);
  EXPECT_TRUE(button.Enabled()) << "enabled again after the error";
  TakeCalls();
  Answers.erase("abundance.start");
  Tap(button);
  Wait(1);
  EXPECT_TRUE(Answer("abundance.start", R"({"isAvailable":true,"max":10,)" + Running(30 * MINUTE) + "}"))
      << "no window covers the button";
  ModeUtility::IsAbundance = true;  // set by the area scene in the game
  Wait(1);
  EXPECT_FALSE(Call("IsOpen").Or(true));
  EXPECT_TRUE(view->StartDecorationView().IsActive());
  EXPECT_THAT(TakeCalls(), AllOf(Contains("Area.SetAbundance,True"), Contains("Area.StartAbundance"),
                                 Contains("InformationUI.ChangeAbundanceTimeMode,True"),
                                 Contains(testing::EndsWith(",あと30:00,"))));
  Wait(5);
  EXPECT_FALSE(view->StartDecorationView().IsActive());
  EXPECT_THAT(TakeCalls(), Contains("Area.AbundanceZoomOutAvatar"));
}

TEST_F(AbundanceTest, TheRemainingTimeIsShown) {
  OpenWith(Running(150 * MINUTE));
  EXPECT_THAT(TakeCalls(), Contains(testing::EndsWith("あと2時間,")));
  ModeUtility::IsAbundance = true;
  Pass(149 * MINUTE + 15'000);
  Wait(2.2);
  const std::string last = "<color=#FFDF5C>まもなく終了</color>,";
  EXPECT_THAT(TakeCalls(),
              AllOf(Contains(testing::EndsWith(last + "まもなく終了！")), Contains(testing::EndsWith(last))));
  Call("OpenAbundance");
  Pass(MINUTE);
  Wait(1.1);
  EXPECT_THAT(TakeCalls(), Contains("Area.SetAbundance,False"));
  EXPECT_EQ(Text("statusText"), "<color=#FF7C79>終了しました</color>");
  EXPECT_EQ(Asked("abundance.detail"), 1U);
  Answers["abundance.detail"] = R"({"isAvailable":true,"max":10})";
  Call("CloseAbundance", true, true);
  EXPECT_EQ(Asked("abundance.detail"), 2U);
}

TEST_F(AbundanceTest, EventsProlongTheHarvestTime) {
  const auto event = [&](int64_t effect) {
    return R"("event":{"effectTime":)" + std::to_string(effect) + R"(,"term":{"end":)" + std::to_string(NOW + MINUTE) +
           "}}";
  };
  OpenWith(Running(1'205'000) + "," + event(10 * MINUTE) + R"(,"isEventApplied":true)");
  EXPECT_THAT(TakeCalls(), Contains("InformationUI.SetAbundanceData,False,0.5,True,ほうさく中！,False"));
  EXPECT_EQ(Text("bonusView/bonusTimeText"), "<size=16>+</size>10分");

  const auto status = std::make_shared<AbundanceData>();
  status->IsAvailable = status->IsEvent = true;
  Answers["abundance.detail"] = R"({"isAvailable":true,"max":10,)" + event(90 * MINUTE) + "}";
  Call("RequestAbundanceDetail");
  EXPECT_EQ(Text("bonusView/bonusTimeText"), "<size=16>+</size>1時間");
  Sent.clear();
  Call("UpdateStatus", status);
  EXPECT_EQ(Asked("abundance.detail"), 0U);
  Answers["abundance.detail"] = R"({"isAvailable":true,"max":10})";
  Pass(2 * MINUTE);
  Wait(3);
  EXPECT_EQ(Asked("abundance.detail"), 1U) << "requested once, at the end of the event";
  EXPECT_FALSE(Call("IsBonus").Or(true));
}

TEST_F(AbundanceTest, AnEventThatStartsLaterAlsoEnds) {
  OpenWith(R"("current":5)");
  const auto event = std::make_shared<AbundanceDetailEventData>();
  event->EffectTime = MINUTE;
  event->Term = std::make_shared<TermData>();
  event->Term->End = double(NOW + MINUTE);
  Call("OnAbundanceEvent", event);
  EXPECT_TRUE(Call("IsBonus").Or(false));
  Wait(2);
  EXPECT_EQ(Asked("abundance.detail"), 1U);
  Pass(2 * MINUTE);
  Wait(2);
  EXPECT_EQ(Asked("abundance.detail"), 2U);
  EXPECT_FALSE(Call("IsBonus").Or(true));
}

TEST_F(AbundanceTest, ReportsTheEndOfLoadingAfterAnError) {
  Answers["abundance.detail"] = "!cluster.busy";
  Open("Abundance", "RequestAbundanceDetail");
  EXPECT_THAT(TakeCalls(), Contains("Area.LoadedAbundance"));
  EXPECT_FALSE(Call("IsMax").Or(true));
}
