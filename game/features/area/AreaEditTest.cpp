// Tests of edit mode: requests, refusals and lost connections.
#include <gmock/gmock.h>

#include "game/area/view/BareArea.h"
#include "game/features/area/AreaTest.h"

using namespace Halvo;
using testing::Contains;

namespace {

class AreaEditTest : public AreaTest {
 protected:
  static constexpr const char *BOX = "furniture_goods_box", *BENCH = "furniture_goods_bench",
                              *LOST = "furniture_goods_lost";

  void SetUp() override {
    AreaTest::SetUp();
    Describe(BOX);
    Put("content/item/furniture/json/furniture_goods_bench.json", R"({"properties": {"direction": [1], "parts": [
        {"wall": [0, 0, 0, 0], "height": 9}, {"wall": [0, 0, 0, 0], "height": 9, "coordinate": {"x": 1}}]}})");
    Enter(Furnished());
    Call("StartEdit");
    TakeCalls();
  }
  /// Returns a garden with a box at 1, 1 and pieces that can't be edited normally: one without description, a bench
  /// that overlaps a box, and one that extends beyond the garden.
  static std::shared_ptr<AreaEnterData> Furnished() {
    auto garden = Garden("me", {"me"});
    Furnish(*garden, "1_1_0", BOX, 7);
    Furnish(*garden, "3_1_0", LOST, 8);
    Furnish(*garden, "11_1_0", BOX, 9);
    Furnish(*garden, "10_1_0", BENCH, 10);
    Furnish(*garden, "27_27_0", BENCH, 11);
    return garden;
  }

  AreaObjectPlacement& Things() { return area->View().Placement; }
  uint64_t Box() { return (*area->Model.Furnitures().Find(Coordinate(1, 1, 0)))->Id; }
  void Move(uint64_t id, Vec3 to, Direction direction = Direction::FrontLeft) {
    Things().BatchMoveObjects({{id, {to, direction}}});
  }
  void PutBox(Vec3 to, Direction direction) {
    EXPECT_EQ(Wait(Things().PutFurniture(UniqueId::Next(), to, BOX, direction, false)).Value, true);
  }
  void PutBench(Vec3 to) {
    EXPECT_EQ(Wait(Things().PutFurniture(UniqueId::Next(), to, BENCH, Direction::FrontLeft, false)).Value, true);
  }
  /// Returns the save request as JSON, without its number.
  std::string Change() {
    const std::string args = Request(area->Save.CreateAreaSaveCommand())->Args();
    const size_t number = args.find("\"_req\"");
    return args.substr(1, number < 2 ? 0 : number - 2);
  }
  static std::string Furniture(const std::string& place, const std::string& move, const std::string& remove) {
    return R"("furnitures":{"place":[)" + place + R"(],"move":[)" + move + R"(],"remove":[)" + remove + "]}";
  }
};

}  // namespace

TEST_F(AreaEditTest, SendsOnlyWhatHasChanged) {
  const std::string removed = R"({"x":1,"y":1,"z":0,"sequence":7})";
  const auto moved = [](const char* to, const char* direction) {
    return "{" + std::string(to) + R"(,"z":0,"fromX":1,"fromY":1,"fromZ":0,"direction":)" + direction +
           R"(,"sequence":7})";
  };
  const struct {
    const char* What;
    std::function<void()> Do;
    std::string Change;
  } cases[]{
      {"nothing", [] {}, ""},
      {"moved",
       [&] {
         Move(Box(), {2, 1});
       },
       Furniture("", moved(R"("x":2,"y":1)", "0"), "")},
      {"turned",
       [&] {
         Move(Box(), {1, 1}, Direction::FrontRight);
       },
       Furniture("", moved(R"("x":1,"y":1)", "1"), "")},
      {"moved and back",
       [&] {
         Move(Box(), {2, 1}), Move(Box(), {1, 1});
       },
       ""},
      {"replaced by the same",
       [&] {
         Things().Remove(Box()), PutBox({1, 1}, Direction::FrontLeft);
       },
       ""},
      {"replaced by one that looks elsewhere",
       [&] {
         Things().Remove(Box()), PutBox({1, 1}, Direction::FrontRight);
       },
       Furniture(R"({"code":"furniture_goods_box","x":1,"y":1,"z":0,"direction":1})", "", removed)},
      {"a plot with its plant",
       [&] {
         Things().Remove((*area->Model.Plants().Find(Coordinate(5, 5, 0)))->Id);
         Things().Remove((*area->Model.Soils().Find(Coordinate(5, 5, 0)))->Id);
       },
       R"("soils":{"place":[],"move":[],"remove":[{"x":5,"y":5,"z":0}]})"},
      {"the sky", [&] { area->Model.ChangeSky("landsky_night"); }, R"("landsky":"landsky_night")"},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.What);
    one.Do();
    EXPECT_EQ(Change(), one.Change);
    EXPECT_EQ(Call("AnyChangeEdit").As<bool>(), !one.Change.empty());
    Call("CancelEdit");
    RunUntil([&] { return area->View().Garden().GetObjectById(Box()); });
    EXPECT_EQ(Change(), "");
  }
}

TEST_F(AreaEditTest, SavesChangesMadeByDragging) {
  auto& view = area->View();
  const auto finger = [](InputEvent::Kind what, Vec2 pixel, int frames = 1) {
    Input::QueueEvent({.Action = what, .Position = pixel});
    RunFrames(frames);
  };
  const auto on = [&](Vec3 cell) { return view.CameraWork.CoordToPosition(cell).Flat(); };
  const auto tap = [&](Vec3 cell) {
    finger(InputEvent::Press, on(cell));
    finger(InputEvent::Release, on(cell));
  };
  const auto drag = [&](Vec3 from, Vec3 to) {
    const Vec2 start = on(from), end = on(to);
    finger(InputEvent::Press, start);
    for (int i = 1; i <= 8; ++i) finger(InputEvent::Move, start + (end - start) * (float(i) / 8));
    finger(InputEvent::Release, end, 20);
  };
  const auto ghosts = [&] { return CellMismatches(view.Garden()) + CellMismatches(view.SelectionGarden()); };
  RunFrames(90);  // waits until the arrival motion has ended
  drag({3, 3}, {5, 3});
  EXPECT_EQ(Change(), "") << "it only looked around";

  tap({1, 1});
  EXPECT_FALSE(Call("IsEditUnsaved").As<bool>());
  drag({1, 1}, {2, 3});
  EXPECT_TRUE(Call("IsEditUnsaved").As<bool>());
  EXPECT_TRUE(view.Manipulator.CurrentCoord()) << "it stays in hand";
  Call("EditRotateFurniture");
  tap({9, 9});
  tap({2, 3});
  drag({2, 3}, {6, 6});  // drops the box onto a plant
  tap({9, 9});
  EXPECT_EQ(ghosts(), "");
  const std::string box =
      Furniture("", R"({"x":2,"y":3,"z":0,"fromX":1,"fromY":1,"fromZ":0,"direction":1,"sequence":7})", "");
  EXPECT_EQ(Change(), box);

  tap({5, 5});  // selects a soil with its plant
  drag({5, 5}, {9, 3});
  Call("StartBulkRemove");
  drag({6, 5}, {7, 5});
  Call("DecideBulkRemove");
  Call("EndEdit");
  EXPECT_EQ(ghosts(), "");
  EXPECT_EQ(view.Garden().All().size(), 4u + 7 * 2);
  EXPECT_EQ(view.SelectionGarden().All().size(), 0u);
  EXPECT_EQ(Change(), box + R"(,"soils":{"place":[],"move":[{"x":9,"y":3,"z":0,"fromX":5,"fromY":5,"fromZ":0}],)"
                            R"("remove":[{"x":6,"y":5,"z":0},{"x":7,"y":5,"z":0}]})");
}

TEST_F(AreaEditTest, ShowsChangesOfPlantsAfterEditing) {
  auto& view = area->View();
  view.Manipulator.OnTap({5, 5}, {});
  GridsHarvestData harvest;
  SoilPlantData sown;
  harvest.Code = sown.Code = "me";
  for (const int x : {5, 6}) {
    harvest.Plants.push_back(std::make_shared<GridsHarvestPlantData>());
    std::tie(harvest.Plants.back()->X, harvest.Plants.back()->Y) = std::pair(x, 5);
  }
  sown.Plants.push_back(std::make_shared<PlantPlacementData>());
  std::tie(sown.Plants.back()->X, sown.Plants.back()->Y) = std::pair(6, 5);
  sown.Plants.back()->Plant = Plant(Now() + HOUR);
  Call("OnBroadcastGridsHarvest", std::make_shared<GridsHarvestData>(harvest));
  RunFrames(60);
  view.Manipulator.OnTap({6, 5}, {});
  Call("OnBroadcastSoilPlant", std::make_shared<SoilPlantData>(sown));
  view.Manipulator.OnTap({6, 5}, {});
  EXPECT_TRUE(Call("AnyRemovePlant", false).As<bool>()) << "the plant would be put away without a question";
  RunFrames(60);
  Call("EndEdit");
  Call("SaveEdit", Callback<void()>());  // saves without any changes
  RunUntil([&] { return view.Garden().GetObjectByCoord<PlantBehaviour>(Vec3{6, 5}); });
  EXPECT_FALSE(view.Garden().GetObjectByCoord<PlantBehaviour>(Vec3{5, 5}));
  for (auto& [cell, object] : view.Garden().All()) EXPECT_TRUE(area->Model.HasId(object->Id())) << object->Code();
  EXPECT_EQ(CellMismatches(view.Garden()), "");
}

TEST_F(AreaEditTest, ShowsWhatWasSownOnAPlotThatWasMovedMeanwhile) {
  for (const bool isInHand : {true, false}) {
    SCOPED_TRACE(isInHand);
    auto entered = Furnished();
    entered->Area->Soils["5_5_0"]->Plant = nullptr;
    Enter(entered);
    Call("StartEdit");
    auto& view = area->View();
    view.Manipulator.OnTap({5, 5}, {});
    Call("EditMoveFurniture", 0, -2, 0);
    if (!isInHand) {
      view.Manipulator.OnTap({6, 5}, {});  // another plot takes its place
      Call("EditMoveFurniture", -1, 0, 0);
      view.Manipulator.FinishManipulation();
    }
    const auto sown = std::make_shared<SoilPlantData>();
    sown->Code = "me";
    sown->Plants.push_back(std::make_shared<PlantPlacementData>());
    sown->Plants.back()->X = sown->Plants.back()->Y = 5;
    sown->Plants.back()->Plant = Plant(Now() + HOUR);
    Call("OnBroadcastSoilPlant", sown);
    EXPECT_EQ(CellMismatches(view.Garden()), "");
    view.Manipulator.OnTap({5, 3}, {});
    EXPECT_TRUE(Call("AnyRemovePlant", false).As<bool>()) << "the plant would be put away without a question";
    Call("EndEdit");
    Call("CancelEdit");
    EXPECT_TRUE(view.Garden().GetObjectByCoord<PlantBehaviour>(Vec3{5, 5}));
    EXPECT_EQ(CellMismatches(view.Garden()), "");
  }
}

TEST_F(AreaEditTest, CopiesAreOnlyPlacedWhereTheyFit) {
  const auto copy = [&](Vec3 from, int x, int y) {
    area->View().Manipulator.OnTap(from, {});
    Call("ContinuousPutFurniture", x, y);
    Call("EndEdit");
    return std::exchange(root->calls, {});
  };
  const auto refused = Contains("CommonUI.ShowErrorToast,そこには複製できません");
  EXPECT_THAT(copy({1, 1}, 1, 0), Contains("AreaUI.OnEditFurniturePut,furniture_goods_box"));
  const std::string copied = Change();
  EXPECT_EQ(copied, Furniture(R"({"code":"furniture_goods_box","x":2,"y":1,"z":0,"direction":0})", "", ""));
  EXPECT_THAT(copy({2, 1}, 1, 0), refused) << "a piece that can't be shown stands there";
  EXPECT_THAT(copy({1, 1}, 1, 0), refused);

  PutBench({25, 9});
  const std::string before = Change();
  EXPECT_THAT(copy({25, 9}, 1, 0), refused) << "half of it would lie outside";
  EXPECT_EQ(Change(), before);
}

TEST_F(AreaEditTest, ContinuesWithRefusedChanges) {
  Move(Box(), {2, 1});
  PutBox({4, 1}, Direction::FrontLeft);
  area->Model.ChangeSky("landsky_night");
  const std::string change = Change();
  Call("EndEdit");
  Call("SaveEdit", Callback<void()>());
  EXPECT_TRUE(ShutdownBlocker::Any()) << "who closes the window now would lose it";
  const auto save = AwaitAsked("area.save");
  EXPECT_FALSE(Call("IsSaveLate").As<bool>()) << "the program waits that long when it ends";
  World::Step(3);
  EXPECT_TRUE(Call("IsSaveLate").As<bool>());
  Refuse(save);
  EXPECT_FALSE(Call("IsSaveLate").As<bool>());
  EXPECT_FALSE(ShutdownBlocker::Any());
  EXPECT_THAT(TakeCalls(),
              testing::IsSupersetOf({"CommonUI.ReleaseLoading,True", "AreaUI.DidEnterArea",
                                     "CommonUI.ShowErrorToast,保存できませんでした", "AreaUI.ContinueEdit"}));
  EXPECT_EQ(Change(), change) << "the player keeps the work";
  Call("StartEdit");
  EXPECT_EQ(Change(), change);
  Call("EndEdit");
  Call("CancelEdit");
  EXPECT_EQ(Change(), "");
  EXPECT_TRUE(area->View().Garden().GetObjectByCoord(Vec3{1, 1}));
  EXPECT_FALSE(area->View().Garden().GetObjectByCoord(Vec3{4, 1}));
  EXPECT_TRUE(area->IsEndAreaEnterProcess());
}

TEST_F(AreaEditTest, BulkRemovalIncludesThePlantsOfSoils) {
  auto& chosen = area->View().MultiSelect.Objects;
  Call("StartBulkRemove");
  EXPECT_FALSE(Call("AnyRemovePlant", true).As<bool>());
  for (const Vec3 cell : {Vec3(1, 1), Vec3(5, 5)}) chosen.Add(cell);
  EXPECT_TRUE(Call("AnyRemovePlant", true).As<bool>());
  EXPECT_THAT(TakeCalls(), Contains("AreaUI.EnableBulkRemoveDecideButton"));
  Call("DecideBulkRemove");
  EXPECT_EQ(Change(), R"("furnitures":{"place":[],"move":[],"remove":[{"x":1,"y":1,"z":0,"sequence":7}]},)"
                      R"("soils":{"place":[],"move":[],"remove":[{"x":5,"y":5,"z":0}]})");
  Call("CancelEdit");
  RunUntil([&] { return area->View().Garden().GetObjectById(Box()); });
  EXPECT_EQ(Change(), "");
}

TEST_F(AreaEditTest, SavesAgainAfterAReconnect) {
  Move(Box(), {2, 1});
  Call("EndEdit");
  bool isBack = false;
  Call("SaveEdit", Callback<void()>([&] { isBack = true; }));
  const auto calls = [this](const char* name) {
    return std::ranges::count_if(root->calls, [&](auto& call) { return call.starts_with(name); });
  };
  const auto reconnect = [&](const std::shared_ptr<AreaEnterData>& now) {
    AwaitAsked("area.save")->Fail({.Key = "disconnected"});
    EXPECT_GT(calls("CommonUI.HoldLoading"), calls("CommonUI.ReleaseLoading")) << "the next day would begin";
    EXPECT_FALSE(area->View().Garden().GetObjectByCoord(Vec3{1, 1})) << "the player has moved it";
    Call("OnReconnect", now);
  };
  auto now = Furnished();
  now->Users.push_back(MakeAvatar("you"));
  reconnect(now);  // as if the server had not received the change
  reconnect(now);
  EXPECT_THAT(root->calls, Contains("GlobalUI.SetAreaUserCount,2"));

  Furnish(*now, "2_1_0", BOX, 7);  // as if the server had applied the change, but the reply was lost
  now->Area->Furnitures.Remove("1_1_0");
  reconnect(now);
  AwaitGarden();
  EXPECT_TRUE(isBack);
  EXPECT_FALSE(TakeAsked("area.save"));
  EXPECT_TRUE(area->View().Garden().GetObjectByCoord(Vec3{2, 1}));
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
  Call("OnReconnect", now);
  EXPECT_TRUE(area->IsEndAreaEnterProcess()) << "there is nothing to build anew";
}

TEST_F(AreaEditTest, KnowsWhetherReplacedSoilsWereSaved) {
  const Coordinate cell(5, 5, 0);
  Things().Remove((*area->Model.Plants().Find(cell))->Id);
  Things().Remove((*area->Model.Soils().Find(cell))->Id);
  Things().PutSoil(UniqueId::Next(), cell.ToVector3(), "soil_basic", false);
  Call("EndEdit");
  Call("SaveEdit", Callback<void()>());
  const auto now = Furnished();
  for (const bool isSaved : {false, true}) {
    AwaitAsked("area.save")->Fail({.Key = "disconnected"});
    if (isSaved) now->Area->Soils["5_5_0"]->Plant = nullptr;
    Call("OnReconnect", now);
  }
  AwaitGarden();
  EXPECT_FALSE(TakeAsked("area.save"));
}

TEST_F(AreaEditTest, AppliesADesignWhoseReplyWasLost) {
  Call("ReplaceDesign", std::string("official"), std::string("sea"), false);
  AwaitAsked("design.replace")->Fail({.Key = "design.notExist"});
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"CommonUI.ReleaseLoading,True", "GlobalUI.RecoveryEnterArea",
                                                  "CommonUI.ShowErrorToast,設計図が存在しません"}));
  Call("ReplaceDesign", std::string("official"), std::string("sea"), false);
  AwaitAsked("design.replace")->Fail({.Key = "cluster.timeout"});
  TakeCalls();
  Call("OnReconnect", Furnished());
  AwaitGarden();
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
}

TEST_F(AreaEditTest, RebuildsTheGardenIfTheServerSavedItDifferently) {
  Move(Box(), {2, 1});
  Call("EndEdit");
  bool isBack = false;
  Call("SaveEdit", Callback<void()>([&] { isBack = true; }));
  AreaUpdateData saved;
  saved.Area = Furnished()->Area;
  saved.Area->Furnitures.Remove("1_1_0");
  saved.Area->Furnitures["2_1_0"] = std::make_shared<FurnitureData>();
  saved.Area->Furnitures["2_1_0"]->Code = BOX;
  Answer(AwaitAsked("area.save"), saved);
  AwaitGarden();
  EXPECT_TRUE(isBack);
  EXPECT_TRUE(area->View().Garden().GetObjectByCoord(Vec3{2, 1}));
  EXPECT_TRUE(area->View().SelfAvatarView);
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));

  Call("StartEdit");
  Call("EndEdit");
  Call("SaveEdit", Callback<void()>());
  RunFrames(30);
  EXPECT_FALSE(TakeAsked("area.save"));  // nothing has changed
}
