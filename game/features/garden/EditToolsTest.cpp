// Tests editing the garden, with real touches, a mock Area scene that records all calls, and answers in the server's
// format.
#include <atomic>
#include <thread>

#include "engine/net/Trust.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/Settings.h"
#include "game/features/garden/EditTools.h"
#include "game/features/garden/ToolsTest.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/UITest.h"
#include "tools/testserver/TestServer.h"

using namespace Halvo;

namespace {

struct Root final : MainPresenterMock {
  std::string calls;  // calls to the Area scene, texts of toasts
  bool isHudShown = false;
  OrderedMap<CallValue> garden;
  std::vector<std::shared_ptr<ServerRequestCommand>> sent;

  std::unique_ptr<Halvo::ContentLoader> loader;
  Halvo::ContentLoader* ContentLoader() override { return loader.get(); }
  void PipeScene(PipeCommand command, bool) override {
    const std::string name(std::string_view(command.MethodName));
    if (command.SceneName == "Area" && name != "ClearSingleSelect") calls += name + " ";
    if (command.SceneName == "GlobalUI" && name.ends_with("UIMotion")) isHudShown = name == "ShowUIMotion";
    if (name.ends_with("Toast")) calls += command.Args[0].As<std::string>() + " ";
    if (command.SceneName == "Area") FollowArea(name);
  }
  CallValue ReciprocateScene(const PipeCommand& command) override {
    const auto* const answer = garden.Find(std::string(std::string_view(command.MethodName)));
    return answer ? *answer : CallValue();
  }
  void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override { sent.push_back(std::move(command)); }
};

class EditToolsTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    root = &Node::Create("root").Add<Root>();
    Start(World::GlobalOwner(), [] { return Open(); });
    RunUntil([] { return World::FindComponent<EditTools>(); });
    RunFrames(3);
    World::FindComponent<AreaUIPresenter>()->Call("DidEnterArea");
    tools = World::FindComponent<EditTools>();
    view = World::FindNode("base")->FindAllInSubtree<EditModeView>().front();
    root->sent.clear();
  }
  static Task<> Open() { co_await Scenes::Load("AreaUI"); }

  std::string TakeCalls() { return std::exchange(root->calls, ""); }
  /// Answers the oldest open request.
  void Answer(const std::string& json) {
    ASSERT_FALSE(root->sent.empty());
    const auto command = root->sent.front();
    root->sent.erase(root->sent.begin());
    command->OnExecute(command->ReadReply(*Json::Parse(json)));
  }
  void Call(const char* method, std::vector<CallValue> with = {}) { tools->Call(method, with); }

  void BeginEdit() {
    tools->SetEditMode();
    Answer(R"({"max":30,"value":2})");
    Wait(1);
  }
  void OpenList(const std::string& list, int total) {
    view->ItemList().Upper(true);
    Wait(0.5);
    Answer(R"({"maxpage":1,"page":1,"size":15,"total":)" + std::to_string(total) + R"(,"list":[)" + list + "]}");
    RunFrames(2);
  }
  static std::string Soil(const char* code, int stock) {
    return R"({"code":")" + std::string(code) + R"(","name":"はたけ","category":"soil","stock":)" +
           std::to_string(stock) + R"(,"quantity":5})";
  }
  FurnitureItemView& Cell(const char* code) {
    return *view->Host()
                .Find("itemList")
                ->FindAllInSubtree<FurnitureItemView>()
                .at(0)
                ->Host()
                .Parent()
                ->Find(code)
                ->Get<FurnitureItemView>();
  }
  std::string SoilCount() const { return view->Host().Find("countTextContainer/soilCountText")->Get<YRText>()->Text(); }

  Root* root = nullptr;
  WeakRef<EditTools> tools;
  EditModeView* view = nullptr;
};

}  // namespace

TEST_F(EditToolsTest, GardenReceivesTouchesBetweenTools) {
  BeginEdit();
  std::string over;
  for (const Node* node : Ui::GraphicsAt(Screen::Size() / 2)) over += node->DebugName() + " ";
  EXPECT_EQ(over, "");

  const auto& bar = view->ActionController();
  const Node& chosen = *bar.Host().Find("modePulldown/freeMoveButton");
  Tap(chosen);
  Wait(0.3);
  EXPECT_TRUE(bar.IsOpen());
  SendTouch(InputEvent::Press, chosen, -300);
  SendTouch(InputEvent::Release, chosen, -300);
  EXPECT_TRUE(bar.IsOpen());
  Tap(chosen);
  EXPECT_FALSE(bar.IsOpen()) << "tapping the selected entry closes the menu";
}

TEST_F(EditToolsTest, HeldArrowAccelerates) {
  auto& arrows = view->PositionController();
  std::string steps;
  arrows.RequestMoveFurniture = [&](int x, int y, int z) {
    steps += std::to_string(x) + std::to_string(y) + std::to_string(z) + " ";
  };
  BeginEdit();
  Call("OnStartManipulation");
  arrows.ShowVerticalController();
  Wait(0.5);
  const Node& up = *arrows.Host().Find("plusZButton");
  SendTouch(InputEvent::Press, up);
  Wait(0.35);
  EXPECT_EQ(std::exchange(steps, ""), "001 002 003 004 ");
  Wait(1);
  EXPECT_EQ(std::ranges::count(steps, ' '), 25);
  steps.clear();
  arrows.ApplyEditMovementRestriction({.PositiveZ = false});
  Wait(1);
  EXPECT_EQ(steps, "");
  SendTouch(InputEvent::Release, up);
}

TEST_F(EditToolsTest, ArrowsCopyAllPiecesExceptPortals) {
  auto& arrows = view->PositionController();
  BeginEdit();
  view->ActionController().OnSelectContinuousPutButton();  // no piece is held
  std::string copied;
  arrows.RequestContinuousPutFurniture = [&](int x, int) { copied += x > 0 ? "copy " : "back "; };
  for (const char* const code : {"soil_a", "furniture_portal_garden", "soil_b"}) {
    Call("OnStartManipulation");
    Call("SelectAreaFurniture", {code, false});
    Wait(0.5);
    Tap(*arrows.Host().Find("plusXButton"));
    copied += std::string(code) + " ";
  }
  EXPECT_EQ(copied, "copy soil_a furniture_portal_garden copy soil_b ");
}

TEST_F(EditToolsTest, ArrowCopiesPieceOnceItsCountIsLoaded) {
  BeginEdit();
  root->garden["GetCurrentSelectFurnitureCode"] = std::string("soil_a");
  TakeCalls();
  // A held arrow repeats this call.
  for (int i = 0; i < 2; ++i) view->PositionController().RequestContinuousPutFurniture(1, 0);
  EXPECT_EQ(TakeCalls(), "");
  ASSERT_EQ(root->sent.size(), 1u);
  Answer(R"({"maxpage":1,"page":1,"size":1,"total":1,"list":[)" + Soil("soil_a", 1) + "]}");
  RunFrames(2);
  EXPECT_NE(TakeCalls().find("ContinuousPutFurniture "), std::string::npos);
}

TEST_F(EditToolsTest, LateCountIsShownOnlyForHeldPiece) {
  BeginEdit();
  for (const std::string held : {"", "soil_b"}) {
    const std::string code = held.empty() ? "soil_a" : held;
    Call("SelectAreaFurniture", {code, true});
    Wait(0.6);
    root->garden["GetCurrentSelectFurnitureCode"] = held;
    Answer(R"({"maxpage":1,"page":1,"size":1,"total":1,"list":[)" + Soil(code.c_str(), 0) + "]}");
    RunFrames(2);
    EXPECT_EQ(view->SelectedItemBalloon().SelectedItemCode, held);
  }
}

TEST_F(EditToolsTest, BalloonGivesOnlyThePieceThatItShows) {
  BeginEdit();
  OpenList(Soil("soil_a", 1), 1);
  Tap(Cell("soil_a"));
  Wait(1);
  Call("SelectAreaFurniture", {"soil_b", true});
  EXPECT_EQ(view->SelectedItemBalloon().SelectedItemCode, "") << "the record of soil_b isn't known yet";
  TakeCalls();
  Call("OnEditFurniturePut", {"soil_b"});
  EXPECT_EQ(TakeCalls(), "所持している分は全て使用されています EditRemoveFurniture CancelEditPreparingFurniture ");
}

TEST_F(EditToolsTest, SoilsAreCountedAfterALostAnswer) {
  tools->SetEditMode();
  root->sent.clear();
  EXPECT_EQ(SoilCount(), "");
  Refetch();
  Answer(R"({"max":30,"value":2})");
  EXPECT_EQ(SoilCount(), "28");
}

TEST_F(EditToolsTest, PlacedAndRemovedPiecesAreCounted) {
  BeginEdit();
  TakeCalls();
  // The arrow is still held, although the last copy couldn't be placed.
  view->PositionController().RequestContinuousPutFurniture(1, 0);
  EXPECT_EQ(TakeCalls(), "");
  EXPECT_EQ(SoilCount(), "28");
  OpenList(Soil("soil_a", 1) + "," + Soil("soil_b", 0), 2);
  TakeCalls();
  Tap(Cell("soil_b"));
  Wait(0.3);
  EXPECT_EQ(TakeCalls(), "所持している分は全て使用されています ");
  Tap(Cell("soil_a"));
  Wait(0.3);
  EXPECT_EQ(TakeCalls(), "EditPutSoil ");
  Wait(0.5);
  EXPECT_EQ(TakeCalls(), "EndSelectFurnitureList ");
  EXPECT_EQ(view->SelectedItemBalloon().SelectedItemCode, "soil_a");

  Call("OnEditFurniturePut", {"soil_a"});
  EXPECT_EQ(SoilCount(), "29");
  EXPECT_EQ(TakeCalls(), "CancelEditPreparingFurniture ");  // no piece of this kind is left
  OrderedMap<int> removed;
  removed["soil_a"] = 1;
  removed["soil_b"] = 2;
  Call("OnEditFurnitureRemoved", {removed});
  EXPECT_EQ(SoilCount(), "26");
  EXPECT_EQ(TakeCalls(), "PrepareFurniture ");  // ready to be placed again
  for (const char* code : {"soil_b", "soil_b", "soil_a"}) Call("OnEditFurniturePut", {code});
  TakeCalls();
  removed = {};
  removed["soil_c"] = -1;  // as if another piece had been placed
  Call("OnEditFurnitureRemoved", {removed});
  EXPECT_EQ(SoilCount(), "30");
}

TEST_F(EditToolsTest, PieceLoadedDuringDragIsPlacedAtFinger) {
  std::atomic<int> loadedFiles = 0;
  const TestServer host([&](const TestRequest& request) {
    const int index = request.Path.find("box1") == request.Path.npos ? 0 : 1;
    while (loadedFiles <= index) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return TestReply{
        .Body = R"({"properties": {"direction": [1, 1, 1, 1], "parts": [{"wall": [0, 0, 0, 0], "height": 20}]}})"};
  });
  Trust::SetExtraCertificates(host.Certificate());
  const std::string before = Settings::Text("contentHost");
  Settings::Set("contentHost", "localhost:" + std::to_string(host.Port()));
  root->loader = std::make_unique<ContentLoader>();
  BeginEdit();
  ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
  const auto box = [](const std::string& code) {
    return R"({"code":")" + code + R"(","name":"はこ","category":"goods","stock":2,"quantity":2})";
  };
  OpenList(box("furniture_box0") + "," + box("furniture_box1"), 2);
  const Node& balloon = view->SelectedItemBalloon().Host();
  for (const bool isReleased : {false, true}) {
    if (isReleased) view->ItemList().Upper(true), Wait(1);
    Tap(Cell(isReleased ? "furniture_box1" : "furniture_box0"));
    Wait(1);
    SendTouch(InputEvent::Press, balloon);
    SendTouch(InputEvent::Move, balloon, 300);
    if (isReleased) SendTouch(InputEvent::Release, balloon, 300), SendTouch(InputEvent::Press, balloon);
    TakeCalls();
    ++loadedFiles;
    RunUntil([&] { return root->calls.starts_with("EditPutFurniture "); });
    RunFrames(2);
    const std::string pulled = "EditStartPullOutFurniture EditPullOutFurniture ";
    EXPECT_EQ(TakeCalls(), "EditPutFurniture " + (isReleased ? "" : pulled));
    SendTouch(InputEvent::Release, balloon);
  }
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  Settings::Set("contentHost", before);
}

TEST_F(EditToolsTest, DraggingSceneryOutOfTheListUsesIt) {
  BeginEdit();
  OpenList(R"({"code":"landsky_day","name":"そら","category":"landsky","quantity":2})", 1);
  const auto sky = std::make_shared<FurnitureData>();
  sky->Code = "landsky_day";
  sky->Category = "landsky";
  TakeCalls();
  view->ItemList().OnPullOutFurniture(sky, {300, 200});
  EXPECT_EQ(TakeCalls(), "EditPutReplacementFurniture ZoomCameraMin ");
  view->ItemList().OnPullOutFurniture(sky, {300, 200});
  EXPECT_EQ(TakeCalls(), "") << "dragging never removes the scenery in use";
}

TEST_F(EditToolsTest, TrunkRoomDeselectsPiece) {
  BeginEdit();
  OpenList(Soil("soil_a", 1), 1);
  Tap(Cell("soil_a"));
  Wait(1);
  EXPECT_EQ(view->SelectedItemBalloon().SelectedItemCode, "soil_a");
  TakeCalls();
  Call("OnSelectFurinuteCategoryTab", {"all", "", true});
  EXPECT_EQ(view->SelectedItemBalloon().SelectedItemCode, "");
  EXPECT_EQ(TakeCalls(), "CancelEditPreparingFurniture LeaveLandscape ");
  const auto isHintShown = [&] { return view->Host().Find("descriptionContainer")->Active(); };
  Wait(1);
  EXPECT_FALSE(isHintShown()) << "the hint was about the deselected piece";
  view->ShowItemList();
  Wait(1);
  Call("OnSelectFurinuteCategoryTab", {"all", "", true});
  Wait(1);
  EXPECT_TRUE(isHintShown()) << "the hint is about the list";
}

TEST_F(EditToolsTest, OnlyLatestRequestedListIsShown) {
  BeginEdit();
  view->ItemList().Upper(true);
  Wait(0.4);  // the first list is requested once the row has risen
  Call("OnSelectFurinuteCategoryTab", {"soil", "", false});
  Call("OnSelectFurinuteCategoryTab", {"tree", "", false});
  Wait(0.3);
  ASSERT_EQ(root->sent.size(), 2u);  // the request between them was too early and was replaced by the last one
  Answer(R"({"maxpage":1,"page":1,"size":15,"total":1,"list":[)" + Soil("soil_a", 1) + "]}");
  RunFrames(2);
  EXPECT_TRUE(view->ItemList().Host().FindAllInSubtree<FurnitureItemView>().size() == 1);  // only the template
  Answer(R"({"maxpage":1,"page":1,"size":15,"total":1,"list":[)" + Soil("soil_b", 1) + "]}");
  RunFrames(2);
  EXPECT_EQ(view->ItemList().Host().FindAllInSubtree<FurnitureItemView>().size(), 2u);
}

TEST_F(EditToolsTest, EndingAsksWhetherToSave) {
  BeginEdit();
  TakeCalls();
  view->SubmitButton().OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "EndEdit CancelEdit ");  // without changes there is no question
  EXPECT_TRUE(root->isHudShown);
  Wait(1);
  EXPECT_FALSE(view->IsActive());

  BeginEdit();
  EXPECT_FALSE(root->isHudShown);
  TakeCalls();
  root->garden["AnyChangeEdit"] = true;
  view->SubmitButton().OnClick(Pointer());
  const Node& question = *World::FindNode("actionContinueConfirm");
  question.Find("closeButton")->Get<YRBaseButton>()->OnClick(Pointer());
  EXPECT_FALSE(question.Active());
  EXPECT_EQ(TakeCalls(), "");
  view->SubmitButton().OnClick(Pointer());
  Wait(0.2);
  Tap(*question.Find("continueButton"));
  EXPECT_EQ(TakeCalls(), "EndEdit SaveEdit ");
  EXPECT_TRUE(root->isHudShown);
}

TEST_F(EditToolsTest, RemovingPlantsAsksFirst) {
  BeginEdit();
  TakeCalls();
  root->garden["AnyRemovePlant"] = true;
  const auto remove = [&] { view->ActionController().OnSelectRemoveButton(); };
  remove();
  EXPECT_EQ(TakeCalls(), "");
  const Node& question = *World::FindNode("actionContinueConfirm");
  Wait(0.2);
  Tap(*question.Find("checkboxAlertPlantRemove"));
  Tap(*question.Find("continueButton"));
  EXPECT_EQ(TakeCalls(), "EditRemoveFurniture ");
  remove();  // the checkbox prevents a second question
  EXPECT_EQ(TakeCalls(), "EditRemoveFurniture ");
}
