// Tests of the film editor's constants, fields and JSON.
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "game/features/filmeditor/CinemaBehaviorEditView.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;
using testing::ElementsAre;
using Step = ScenarioGambitSceneData;

static std::shared_ptr<Step> Read(const std::string& json) {
  const auto film = ReadResponse<ScenarioGambitData>(*Json::Parse(R"({"scenes":[[)" + json + "]]}"));
  return film->Scenes.at(0).at(0);
}

class FilmFieldsTest : public ControlTest {
 protected:
  static CinemaToolConstant& Words() { return CinemaToolConstant::Instance(); }

  /// Shows a step in the panel. Whenever the panel opens a list, `chosen` is selected there.
  std::shared_ptr<Step> Edit(std::shared_ptr<Step> step) {
    if (!panel) {
      panel = FromLayout<CinemaBehaviorEditView>("film/Behavior");
      panel->OnTappedSelectorButton = [this](const std::string& type, const std::string& current, auto choose) {
        asked = type + ":" + current;
        choose(chosen, Words().GetLabel(type, chosen));
      };
      panel->OnUpdateData = [this] { ++changes; };
      panel->Initialize();
    }
    panel->UpdateData(step);
    RunFrames(1);
    return step;
  }
  template <class T> T& Field(const char* id) {
    for (T* const field : panel->Host().FindAllInSubtree<T>(false)) {
      if (field->Host().ActiveInTree() && field->Host().Name == id) return *field;
    }
    throw std::runtime_error(std::string("there is no field ") + id);
  }
  void Choose(const char* field, std::string code) {
    chosen = std::move(code);
    Field<ButtonEditComponent>(field).Button().OnTappedHandler(Pointer());
  }

  WeakRef<CinemaBehaviorEditView> panel;
  std::string asked, chosen;
  int changes = 0;
};

TEST_F(FilmFieldsTest, StepsOfAllFilmsRoundTrip) {
  for (const char* const code : {"event_turnipfair_end", "local_picnic", "story00_01", "story01_01", "story01_03"}) {
    const auto film = ReadResponse<ScenarioGambitData>(
        *Json::Parse(*Files::Read("sandbox/world/films/" + std::string(code) + ".json")));
    ASSERT_FALSE(film->Scenes.empty());
    for (const auto& scene : film->Scenes) {
      for (const auto& step : scene) EXPECT_EQ(ToJson(*Read(Words().GetParam(*step))), ToJson(*step)) << code;
    }
  }
}

TEST_F(FilmFieldsTest, StepsAreWrittenInTheFormatOfFilms) {
  const struct {
    const char *Step, *Written;
  } cases[] = {
      {R"({"behavior":"move","isSelf":true,"targetCode":"x","type":"npc","delay":1,"duration":0.5,"x":3,"y":5,"direction":1})",
       R"({"behavior":"move","isSelf":true,"delay":1.00,"duration":0.50,"x":3,"y":5,"z":0,"direction":1})"},
      {R"({"behavior":"effect","type":"fadeIn","duration":0.44})",
       R"({"behavior":"effect","type":"fadeIn","delay":0.00})"},
      {R"({"behavior":"talk","type":"npc","targetCode":"a","message":"\"は\\い\"\n\t","balloon":{"type":"heart_s","isReverse":true}})",
       R"({"behavior":"talk","type":"npc","targetCode":"a","delay":0.00,"displayName":"","message":"\"は\\い\"\n\u0009",)"
       R"("balloon":{"type":"heart_s","x":0.00,"y":0.00,"isReverse":true}})"},
      {R"({"behavior":"join","type":"npc","targetCode":"a","skin":"s","items":["b","c"]})",
       R"({"behavior":"join","delay":0.00,"x":0,"y":0,"z":0,"direction":0,"targetCode":"a","skin":"s","items":["b","c"]})"},
      {R"({"behavior":"dance"})", ""},
  };
  for (const auto& [step, written] : cases) EXPECT_EQ(Words().GetParam(*Read(step)), written);
}

TEST_F(FilmFieldsTest, EveryKindHasItsFields) {
  for (const auto& [kind, keys] : Words().ValidateDictionary) {
    const auto step = Edit(std::make_shared<Step>());
    panel->BehaviorPulldown().Select(kind, true);
    EXPECT_EQ(step->Behavior, kind);
    EXPECT_GT(panel->Height(), 40) << kind;
  }
  const auto step = Edit(Read(R"({"behavior":"move","isSelf":true,"x":3})"));
  panel->BehaviorPulldown().Select("ui", true);
  EXPECT_EQ(step->Type, "hideSkip");
  EXPECT_TRUE(step->IsSelf && step->X == 3) << "the fields of the former type are kept";
  panel->BehaviorPulldown().Select("", true);
  EXPECT_EQ(step->Behavior, "");
}

TEST_F(FilmFieldsTest, EditingChangesTheStep) {
  Words().TargetDictionary = {{"npc_mary", "はるさん"}};
  const auto talk = Edit(Read(R"({"behavior":"talk","isSelf":true,"delay":12,"balloon":{"isReverse":true}})"));
  EXPECT_EQ(talk->DisplayMs, 4000);
  EXPECT_EQ(talk->Delay, 10);
  Choose("targetEdit", "npc_mary");
  EXPECT_EQ(asked, "target:self");
  EXPECT_TRUE(!talk->IsSelf && talk->Code == "npc_mary" && talk->Type == "npc");
  changes = 0;
  Choose("targetEdit", CinemaToolConstant::SELF);
  EXPECT_EQ(changes, 1);

  Choose("typeEdit", "normal_s");  // type of the balloon, which is reversed
  EXPECT_FLOAT_EQ(float(*talk->Balloon->X), 0.65f);
  EXPECT_FLOAT_EQ(float(*talk->Balloon->Y), 1.4f);
  talk->Code = "spine_npc_bear";
  Choose("typeEdit", "normal_s");
  EXPECT_FLOAT_EQ(float(*talk->Balloon->X), 1);

  const auto join = Edit(Read(R"({"behavior":"join","isSelf":true})"));
  Field<TextEditComponent>("joinTargetEdit").InputField().OnEndEdit("npc_new");
  EXPECT_TRUE(join->Code == "npc_new" && !join->IsSelf);
  EXPECT_TRUE(Words().TargetDictionary.Has("npc_new")) << "the new character is offered as a target";
}

TEST_F(FilmFieldsTest, TheStepperCountsInFractions) {
  auto& stepper = FromLayout<CinemaEditStepper>("film/Stepper");
  std::vector<float> counts;
  stepper.OnChangeCount = [&](float count) { counts.push_back(count); };
  stepper.Initialize(0.1f, 1).SetRange(0, 10, true).SetCount(9.9f);
  EXPECT_THAT(counts, ElementsAre(0, 9.9f));
  stepper.SetRange(0, 10, false);
  EXPECT_EQ(counts.size(), 2) << "not reported, since the value is the same";

  auto& plus = *stepper.Host().Find("plusButton");
  SendTouch(InputEvent::Press, plus);
  Wait(1);
  SendTouch(InputEvent::Release, plus);
  EXPECT_THAT(counts, ElementsAre(0, 9.9f, 10, 10)) << "a held button stops at the limit";
}

TEST_F(FilmFieldsTest, TheListReturnsTheTappedItem) {
  auto& list = FromLayout<BehaviorEditSelectorView>("film/Selector");
  std::string calls;
  list.HideAction = [&] { calls += " closed"; };
  list.Initialize();
  list.SetItemData({{"a", "あ"}, {"none", ""}, {"b", "い"}},
                   [&](const std::string& code, const std::string& label) { calls += code + label; });
  list.UpdateData("b");
  list.Show();
  RunFrames(2);
  const auto items = list.Host().FindAllInSubtree<BehaviorEditSelectorItem>();
  ASSERT_EQ(items.size(), 2);
  EXPECT_TRUE(!items[0]->Button().IsSelected() && items[1]->Button().IsSelected());
  Tap(items[0]->Button());
  EXPECT_EQ(calls, "aあ closed");
  EXPECT_FALSE(list.IsActive());
}
