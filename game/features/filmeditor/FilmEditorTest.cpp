// Tests of creating, opening and saving films.
#include "engine/base/Files.h"
#include "game/content/FBSFactory.h"
#include "game/features/filmeditor/CinemaCreator.h"
#include "game/features/filmeditor/FilmText.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

using Step = ScenarioGambitSceneData;

FilmStep Make(
    const std::string& behavior, const std::function<void(Step&)>& fill = [](Step&) {}) {
  auto step = std::make_shared<Step>();
  step->Behavior = behavior;
  fill(*step);
  return step;
}

class FilmEditorTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    if (IsSkipped()) return;
    Open("FilmEditor", "Open");
    editor = World::FindComponent<CinemaCreator>();
    Files::MakeFolder(folder);
  }
  void TearDown() override {
    SceneTest::TearDown();
    Files::Remove(folder);
  }

  /// Returns an element of the editor, whether or not it is visible.
  const Node& Part(const char* path) const { return *editor->Host().Find(path); }
  void Write(const char* field, const std::string& text) const { Write(Part(field), text); }
  static void Write(const Node& field, const std::string& text) {
    const auto& input = *field.Get<YRInputField>();
    input.InputField().Set(text);
    input.OnEndEdit(text);
  }
  void OpenFile(const std::string& path) {
    Tap("loadSourceButton");
    Write("loadFilmView/localPathInputField", path);
    Tap("selectFilmButton");
  }
  /// Returns the text of the error window and closes the window. Empty if there is no error.
  std::string Error() {
    const Node& window = Part("cinemaToolErrorView");
    if (!window.Active()) return {};
    const std::string text = window.Find("errorText")->Get<YRText>()->Text();
    Tap(*window.Find("submitButton"));
    EXPECT_FALSE(window.Active());
    return text;
  }
  std::vector<std::string> Strip() {
    std::vector<std::string> frames;
    for (auto& frame : editor->FrameList()) {
      frames.emplace_back();
      for (auto& button : frame->ButtonList) frames.back() += button->Text() + (button->InValid() ? "? " : " ");
    }
    return frames;
  }

  WeakRef<CinemaCreator> editor;
  const std::string folder = testing::TempDir() + "films" + std::to_string(getpid());
};

}  // namespace

TEST_F(FilmEditorTest, ShowsStepsAndMarksIncompleteOnes) {
  const auto mary = [](auto fill) {
    return [fill](Step& step) {
      step.Code = "npc_mary";
      fill(step);
    };
  };
  editor->SetNpcDic({{"npc_mary", "ながいなまえのはるさん"}});
  const struct {
    FilmStep Step;
    const char* Text;
  } cases[]{
      {Make(""), "--?"},
      {Make("wait", [](Step& step) { step.Duration = 2.9; }), "【待機】\n2"},
      {Make("wait", [](Step& step) { step.Duration = 0; }), "【待機】\n0?"},
      {Make("move", [](Step& step) { step.IsSelf = true, step.X = 5, step.Z = -1; }), "【移動】\n自トブ\n(5, 0, -1)"},
      {Make("leave"), "【退室】\n?"},
      {Make("talk", mary([](Step& step) { step.Message = "12345678"; })), "【話す】\nながいなまえのは…\n12345678"},
      {Make("talk", mary([](Step& step) { step.Message = "123456789"; })), "【話す】\nながいなまえのは…\n12345678…"},
      {Make("talk", mary([](Step&) {})), "【話す】?"},
      {Make("action", mary([](Step& step) { step.ActionCode = "own_dance"; })),
       "【アクション】\nながいなまえのは…\nown_dance"},
      {Make("direction", mary([](Step& step) { step.Direction = 7; })), "【向き】\nながいなまえのは…\n7?"},
      {Make("info", [](Step& step) { step.IsSelf = true; }), "【情報】\n自トブ\n?"},
      {Make("ui"), "【UI】?"},
  };
  const auto film = std::make_shared<ScenarioGambitData>();
  for (auto& [step, text] : cases) film->Scenes.push_back({step});
  editor->UpdateTimeline(film, false);
  for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(Strip()[i], cases[i].Text + std::string(" "));
  EXPECT_TRUE(CinemaToolConstant::Instance().ActionDictionary.Has("own_dance"));
}

TEST_F(FilmEditorTest, StepsAreAddedMovedAndCopied) {
  EXPECT_THAT(Strip(), ElementsAre(""));
  Tap(*editor->FrameList()[0]->Host().Find("container/addButton/button"));
  EXPECT_THAT(Strip(), ElementsAre("--? "));
  const FilmStep step = editor->Data()->Scenes[0][0];
  auto& kinds = World::FindComponent<CinemaBehaviorEditView>()->BehaviorPulldown();
  Tap(kinds);
  Tap(*kinds.Host().FindAllInSubtree<YRPulldownChild>(false).at(1));
  EXPECT_EQ(step->Behavior, "info");
  kinds.Select("wait", true);
  EXPECT_THAT(Strip(), ElementsAre("【待機】\n0 "));  // a new step's duration rounds to 0

  editor->InsertTimelineFrame(0);
  editor->MoveLeftEditButton(step, 0, 0);  // ignored, since this is the first frame
  editor->MoveRightEditButton(step, 0, 0);
  EXPECT_THAT(Strip(), ElementsAre("", "【待機】\n0 "));
  editor->PasteEditButton(0);  // ignored, since nothing was copied
  editor->CopyEditButton(step, 1, 0);
  step->Duration = 50;
  editor->PasteEditButton(0);
  editor->PasteEditButton(0);
  editor->Data()->Scenes[0][0]->Duration = 70;
  editor->DeleteEditButton(step, 1, 0);
  editor->InsertTimelineFrame(0);
  EXPECT_THAT(Strip(), ElementsAre("【待機】\n70 【待機】\n50 ", "", ""));
}

TEST_F(FilmEditorTest, CharactersJoinWithTheirItems) {
  const FilmStep step = Make("join", [](Step& join) { join.Code = "npc_mary"; });
  const auto film = editor->Data();
  film->Scenes = {{step}};
  editor->UpdateTimeline(film, false);
  editor->EditButtonTapped(step, 0, 0);
  editor->OnTappedOptionEditButton("items", step);
  Write("behaviorItemsEditView/textEdit/inputField", "cloth_a\n\ncloth_b\n");
  EXPECT_THAT(step->Items, ElementsAre("cloth_a", "cloth_b"));
}

TEST_F(FilmEditorTest, AFilmIsOpenedChangedSavedAndPlayed) {
  const std::string sample = "sandbox/world/films/event_turnipfair_end.json";
  OpenFile(sample);
  EXPECT_THAT(Strip(), ElementsAre(""));  // the film isn't opened yet, since it belongs to another area
  EXPECT_EQ(World::FindNode("cinemaAreaCodeText")->Get<YRText>()->Text(), "シネマのエリアコード： event_turnipfair");
  Tap(Part("loadFilmConfirmView/submitButton"));
  EXPECT_EQ(Strip().size(), 21u);
  EXPECT_TRUE(editor->CheckValue()) << "the last step, which sends all characters back, needs no fields";

  const FilmStep line = editor->Data()->Scenes[3][0];
  editor->EditButtonTapped(line, 3, 0);
  Write(*World::FindNode("messageEdit")->Find("inputField"), "はじまるよ");
  EXPECT_THAT(Strip()[3], HasSubstr("はじまるよ"));

  Tap("saveFilmButton");
  EXPECT_EQ(Error(), "シネマデータに不整合があります。");
  Write("cinemaJsonView/outputPathInputField", folder);
  Tap("saveJsonButton");
  Tap("saveBinButton");
  EXPECT_THAT(Files::List(folder), ElementsAre("event_turnipfair_end.bin", "event_turnipfair_end.json"));
  const auto saved = ReadFilm(*Files::Read(folder + "/event_turnipfair_end.json"));
  EXPECT_EQ(saved->Scenes[3][0]->Message, "はじまるよ");
  EXPECT_EQ(saved->Scenes.size(), 20u);
  const auto table = FBSFactory::ReadScenarioGambitData(*Files::Read(folder + "/event_turnipfair_end.bin"));
  EXPECT_EQ(WriteFilm(*table), WriteFilm(*saved));

  Tap(Part("cinemaJsonView/closeButton"));
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowToast,event_turnipfair_end.jsonを ほぞんしました"));
  Tap("playButton");
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("Area.PreviewCinemaJob")));
}

TEST_F(FilmEditorTest, ShowsErrorsAndKeepsTheFilm) {
  Write("cinemaInformationEditView/idInputField", "mine");
  const auto film = editor->Data();
  const std::pair<const char*, const char*> files[]{
      {"はるさん", "フィルムとして よめませんでした"},
      {"[1, 2]", "フィルムとして よめませんでした"},
      {R"({"scenes": [[{"behavior": "fly"}]]})", "しらない ことばが あります： fly"},
      {nullptr, "ファイルが見つかりませんでした"},
  };
  for (auto& [text, error] : files) {
    if (text) Files::Write(folder + "/bad.json", text);
    else Files::Remove(folder + "/bad.json");
    OpenFile(folder + "/bad.json");
    EXPECT_EQ(Error(), error);
    EXPECT_EQ(editor->Data(), film);
  }
  // The user can decline a film of another area.
  Files::Write(folder + "/other.json", R"({"id": "other", "areaCode": "hill", "scenes": [[]]})");
  OpenFile(folder + "/other.json");
  Tap(Part("loadFilmConfirmView/closeButton"));
  EXPECT_EQ(editor->Data(), film);

  Files::Write(folder + "/inner/kept", "");
  const std::tuple<std::string, const char*, const char*> places[]{
      {folder + "/nowhere", "mine", "出力先のパスが正しくありません"},
      {"", "mine", "出力先のパスが正しくありません"},
      {folder + "/inner", "../mine", "コードに ファイルの なまえに できない もじが あります"},
      {"/proc", "mine", "ほぞんできませんでした"},
  };
  Tap("saveFilmButton");
  for (auto& [place, id, error] : places) {
    film->Id = id;
    Write("cinemaJsonView/outputPathInputField", place);
    for (const char* const button : {"saveJsonButton", "saveBinButton"}) {
      Tap(button);
      EXPECT_EQ(Error(), error) << place;
    }
  }
  EXPECT_THAT(Files::List(folder), ElementsAre("other.json"));

  film->Id = "mine";
  film->Scenes = {{Make("talk", [](Step& step) {
    step.Message = "やあ";
    step.Balloon = std::make_shared<BalloonProperty>();
  })}};
  Write("cinemaJsonView/outputPathInputField", folder);
  Tap("saveBinButton");
  EXPECT_EQ(Error(), "ふきだしの ばしょ（x と y）が\nきまって いません： やあ");
}
