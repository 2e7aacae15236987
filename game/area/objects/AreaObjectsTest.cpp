// Tests of the objects in an area: cells, pictures and AreaGardenView.
#include "engine/base/Log.h"
#include "engine/ui/HitShape.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/area/objects/DragSelectors.h"
#include "game/area/objects/FoundationBehaviour.h"
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/LightWallBehaviour.h"
#include "game/area/objects/OuterAreaBehaviour.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SkyBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"
#include "game/content/ContentTest.h"

using namespace Halvo;

namespace {

constexpr const char* BENCH = R"({"properties": {"direction": [1, 1, 1, 0], "parts": [
    {"wall": [1, 0, 0, 0], "height": 16, "sit": true, "sitDirection": 1},
    {"wall": [1, 0, 0, 0], "height": 16, "coordinate": {"x": 1}}]},
  "mc0.p0.back": {"x": 10, "y": -20, "width": 6, "height": 40},
  "mc0.p0.front": {"x": 10, "y": -20, "width": 6, "height": 40, "offsetX": 6},
  "mc1.p1.front": {"width": 3, "height": 3}})";

class AreaObjects : public ContentTest {
 protected:
  AreaObjects() {
    std::vector<Vec2> ground;
    for (int i = 0; i < 28 * 28; ++i) ground.push_back({float(i % 28), float(i / 28)});
    Ground.UpdateAreaSize(ground);
  }

  static FurnitureDescription Read(const std::string& text) {
    const JsonRef json = Json::Parse(text);
    const auto meta = std::make_shared<FurnitureMetadata>(*json);
    return {meta, std::make_shared<FurnitureImageMetadata>(*json, meta->Properties.Parts.size())};
  }
  FurnitureBehaviour& Furniture(const char* description = BENCH, Direction direction = Direction::FrontLeft) {
    return FurnitureBehaviour::Prepare({UniqueId::Next(), "furniture_goods_x", direction, Read(description)}, Grid(),
                                       {});
  }
  SoilBehaviour& Soil() { return SoilBehaviour::Create(UniqueId::Next(), Grid(), {}, ""); }
  PlantBehaviour& Plant() { return PlantBehaviour::Create(UniqueId::Next(), "plant_flower_x", 1, Grid(), {}); }
  const Isometric::Grid& Grid() const { return Ground.Grid(); }
  static std::vector<SpriteRenderer*> Sprites(const Component& object) {
    return object.Host().FindAllInSubtree<SpriteRenderer>();
  }

  Isometric::World Ground{Isometric::Grid({64, 32}, 2), 896, 96, 50};
  Node& Layer = Node::Create("layer");
  AreaGardenView Garden{Ground, Layer, Layer};
};

TEST_F(AreaObjects, AreDrawnRowByRow) {
  const auto order = [](Vec3 cell, InnerOrder inner) { return AreaObjectSorting::SortingOrder(cell, inner) + 32768; };
  int last = -1;
  for (const Vec2 cell : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{2, 0}, Vec2{1, 1}, Vec2{0, 2}}) {
    EXPECT_EQ(order(cell, InnerOrder::Back), ++last * 3);
  }
  EXPECT_EQ(order({27, 0}, InnerOrder::Middle), 378 * 3 + 1);
  EXPECT_EQ(order({27, 1}, InnerOrder::Back), 406 * 3);
  EXPECT_EQ(order({13, 14}, InnerOrder::Back), 392 * 3);
  EXPECT_EQ(order({27, 27, 5}, InnerOrder::Front), 783 * 3 + 2);
  EXPECT_EQ(order({40, 0}, InnerOrder::Back), 0);
}

TEST_F(AreaObjects, FurnitureDescriptionsAreParsed) {
  const auto bench = Read(BENCH);
  EXPECT_EQ(bench.Meta->Properties.Directions, 0b0111);
  EXPECT_EQ(bench.Meta->Properties.Parts[1].Coord, Coordinate(1, 0));
  EXPECT_FALSE(bench.Meta->Properties.IsProduction());
  EXPECT_EQ(Read(R"({"properties": {"direction": [true, null, "1"], "parts": []}})").Meta->Properties.Directions, 5);
  const auto& layers = bench.ImageMeta->ImageMetadata[0][0];
  ASSERT_EQ(layers.size(), 2u);
  EXPECT_EQ(layers[0].Order, InnerOrder::Back);
  EXPECT_EQ(layers[1].Key, "mc0.p0.front");
  EXPECT_TRUE(bench.ImageMeta->ImageMetadata[3][1].empty());
  for (const char* bad :
       {"{}", R"({"properties": {"parts": []}})", R"({"properties": {"direction": [1], "parts": [{}]}})",
        R"({"properties": {"direction": [1], "parts": [{"wall": [1, 0, 0]}]}})",
        R"({"properties": {"direction": ["x"], "parts": []}})",
        R"({"properties": {"direction": [1], "parts": [{"wall": [0, 0, 0, 0]}]}, "mc0.p0.front": 3})"}) {
    EXPECT_THROW(Read(bad), JsonError) << bad;
  }
}

TEST_F(AreaObjects, RotationTurnsTheirCells) {
  auto& bench = Furniture();
  const auto at = [&](size_t cell) { return bench.Cells()[cell]->Coord; };
  EXPECT_EQ(at(1), Vec3(1, 0));
  EXPECT_EQ(bench.GetHandlePosition(), Vec3(128, -96));
  EXPECT_EQ(bench.Cells()[0]->SitDirection, Direction::FrontRight);

  bench.SetDirection(Direction::BackRight);
  EXPECT_EQ(at(1), Vec3(-1, 0));
  EXPECT_EQ(bench.Cells()[0]->Wall, (Isometric::Wall{.North = true}));
  EXPECT_EQ(bench.Cells()[0]->SitDirection, Direction::BackLeft);

  AreaObjectGroup group({3, 3});
  group.Add(bench);
  group.SetDirection(Direction::BackRight);
  group.RotateRight();  // skips FrontRight, which this bench does not support
  EXPECT_EQ(bench.Direction(), Direction::FrontLeft);
  group.SetLocalCoord({4, 5, 6});
  EXPECT_EQ(bench.LocalCoord(), Vec3(4, 5, 6));
  bench.Destroy();
  RunFrames(1);
  EXPECT_TRUE(group.Members().empty());
}

TEST_F(AreaObjects, MirroredFurnitureFlipsItsFirstSide) {
  auto& piece = Furniture(R"({"properties": {"direction": [1, 1], "mirrored": true, "parts": [
      {"wall": [0, 0, 0, 0]}, {"wall": [0, 0, 0, 0], "coordinate": {"x": 1}}, {"wall": [0, 0, 0, 0], "height": 7}]},
    "mc0.p0.front": {"x": 5}, "mc1.p2.front": {"x": 8, "height": 30}, "mc1.p2.back": {"x": 9}})",
                          Direction::FrontRight);
  EXPECT_EQ(piece.Cells()[0]->Height, 7);
  EXPECT_EQ(piece.Cells().size(), 3u);
  ASSERT_EQ(Sprites(piece).size(), 2u) << "also what only this side has";
  EXPECT_TRUE(Sprites(piece)[0]->FlipX);
  EXPECT_EQ(Sprites(piece)[0]->Host().Position(), Vec3(-5, -62, 896));
}

TEST_F(AreaObjects, AreSortedByPositionAndHeight) {
  constexpr const char* TILE = R"({"properties": {"direction": [1], "parts": [{"wall": [0, 0, 0, 0]}]},
      "mc0.p0.back": {"x": -64, "y": -34, "width": 128, "height": 76}})";
  SortingLayers::Set({SortingLayerDefine::ALL.begin(), SortingLayerDefine::ALL.end()});
  auto &bench = Furniture(), &tile = Furniture(TILE), &mat = Furniture(TILE), &shelf = Furniture(TILE);
  auto& soil = Soil();
  Garden.Add({5, 5}, bench);
  Garden.Add({7, 5}, tile);
  Garden.Add({5, 6}, soil);
  Garden.Add({3, 5, 1}, mat);
  Garden.Add({5, 5, 40}, shelf);
  const auto front = [](auto&... things) {
    const auto place = [](const Component* thing) {
      const DrawOrder order = Sprites(*thing)[0]->GetDrawOrder();
      return std::tuple(order.SortingLayer, order.Order, -order.Depth);
    };
    return std::ranges::max({static_cast<const Component*>(&things)...}, {}, place);
  };
  EXPECT_EQ(front(bench, tile, soil), &bench) << "it may reach over the floor before it";
  EXPECT_EQ(front(mat, tile, soil), &mat) << "it lies on the other floors, whichever is nearer";
  EXPECT_EQ(front(bench, mat), &bench);
  EXPECT_EQ(front(bench, shelf), &shelf) << "what lies on something is over it";
  tile.SetHeld(true);
  EXPECT_EQ(front(bench, tile, soil, shelf), &tile) << "players see what they hold";
  tile.SetHeld(false);
  EXPECT_EQ(front(bench, tile, soil), &bench);
  auto& plant = Plant();
  AreaObjectGroup plot({9, 9});
  for (IPlaceChangableObject* const member : std::initializer_list<IPlaceChangableObject*>{&plant, &soil}) {
    plot.Add(*member);
  }
  plot.SetHeld(true);
  plot.SetLocalCoord({9, 9, 1});
  EXPECT_EQ(front(plant, soil), &plant);
}

TEST_F(AreaObjects, AreFoundByTheirCells) {
  auto &bench = Furniture(), &later = Furniture();
  EXPECT_TRUE(Garden.Add({5, 5}, bench));
  EXPECT_EQ(Garden.GetObjectByCoord({6, 5}), &bench);
  EXPECT_EQ(Garden.GetCellType({6, 5}), CellType::FurniturePart);
  EXPECT_EQ(Garden.GetObjectByCoord({6, 5, 1}), nullptr);
  EXPECT_EQ(bench.Host().Position(), Vec3(0, -320));

  // An object that overlaps another one is added anyway, and can be removed without affecting the first one.
  EXPECT_FALSE(Garden.Add({6, 5}, later));
  EXPECT_EQ(Garden.GetObjectById(later.Id()), &later);
  EXPECT_EQ(Garden.GetObjectByCoord({6, 5}), &bench);
  EXPECT_EQ(Ground.Count(), 3u);
  bench.SetDirection(Direction::FrontRight);  // changes the bench's cells while it is in the garden
  Garden.RemoveObjectById(later.Id());
  EXPECT_EQ(Ground.Count(), 2u);
  Garden.RemoveObjectById(bench.Id());
  EXPECT_EQ(Ground.Count(), 0u);
  EXPECT_TRUE(Garden.All().empty());

  auto& soil = Soil();
  auto& plant = Plant();
  EXPECT_TRUE(Garden.Add({2, 3}, soil));
  EXPECT_TRUE(Garden.Add({2, 3}, plant));
  EXPECT_EQ(Garden.GetCellType({2, 3}), CellType::Plant);
  EXPECT_EQ(Garden.GetObjectByCoord<SoilBehaviour>({2, 3}), &soil);
  EXPECT_EQ(Garden.All().back().second, &soil);
  Garden.RemoveObjectById(soil.Id());
  EXPECT_EQ(Garden.GetObjectsByCoord({2, 3}).size(), 1u);
  EXPECT_EQ(Ground.Count(), 0u);
  Garden.ResetObjects(true);
  RunFrames(1);
  EXPECT_EQ(Garden.GetObjectByCoord({2, 3}), nullptr);
}

TEST_F(AreaObjects, NeedFreeCells) {
  Garden.Add({4, 4, 100}, Furniture());
  AreaObjectGroup bench({4, 4}), plot({4, 4});
  bench.Add(Furniture());
  plot.Add(Soil());
  bench.SetLocalCoord({4, 4});
  plot.SetLocalCoord({4, 4});
  EXPECT_EQ(Garden.GetObjectIntersection(bench).second, nullptr);
  EXPECT_EQ(Garden.GetObjectIntersection(plot).second, nullptr);
  plot.SetLocalCoord({5, 4, 3});  // a soil needs space for an avatar above it
  EXPECT_EQ(Garden.GetObjectIntersection(plot).first, Vec3(5, 4, 3));
  bench.SetLocalCoord({5, 4, 90});
  EXPECT_NE(Garden.GetObjectIntersection(bench).second, nullptr);
}

/// The server refuses gardens in which avatars would enter a blocked cell.
TEST_F(AreaObjects, MustNotBlockTheEntrance) {
  constexpr const char* FLAT = R"({"properties": {"direction": [1], "parts": [{"wall": [0, 0, 0, 0], "walk": true}]}})";
  Garden.Add({4, 4},
             FurnitureBehaviour::Prepare({UniqueId::Next(), PORTAL, Direction::FrontLeft, Read(FLAT)}, Grid(), {}));
  for (const auto& [description, height, fits] : {std::tuple(BENCH, 96, false), {BENCH, 97, true}, {FLAT, 1, true}}) {
    SCOPED_TRACE(height);
    AreaObjectGroup piece({4, 4});
    piece.Add(Furniture(description));
    piece.SetLocalCoord({4, 4, float(height)});
    EXPECT_EQ(Garden.GetObjectIntersection(piece).second == nullptr, fits);
  }
}

TEST_F(AreaObjects, DraggingSelectsCells) {
  MultiCellSelector cells;
  std::string events;
  const auto record = [&](const char* what) {
    return [&events, what](Vec3 cell) { events += what + std::to_string(int(cell.x)); };
  };
  cells.StartMultiSelect(3, {.Predicate = [](Vec3 cell) { return cell.x < 9; },
                             .OnSelected = record("+"),
                             .OnDeselected = record("-"),
                             .OnSelectingCountChanged = {},
                             .OnReset = {},
                             .OnLimitOver = record("!")});
  const auto drag = [&](std::initializer_list<int> path) {
    events.clear();
    cells.BeginSequence({float(*path.begin()), 0});
    for (const int x : path) cells.OnPointerMove({float(x), 0});
    cells.EndSequence();
    return events;
  };
  EXPECT_EQ(drag({1, 1, 2, 9, 1}), "+1+2");
  EXPECT_EQ(drag({2, 3, 1}), "-2-1");
  EXPECT_EQ(drag({9, 1}), "");
  EXPECT_EQ(drag({1, 2, 3, 4}), "+1+2+3!4");
  cells.UpdateLimit(4);
  EXPECT_EQ(drag({4}), "+4");
  cells.Reset();
  EXPECT_EQ(cells.GetLastSelectedCode(), std::nullopt);

  auto& bench = Furniture();
  Garden.Add({5, 5}, bench);
  MultiAreaObjectSelector objects;
  objects.StartMultiSelect(Garden, 9,
                           {.Predicate = [](Vec3) { return true; },
                            .OnSelected = {},
                            .OnDeselected = {},
                            .OnSelectingCountChanged = {},
                            .OnReset = {},
                            .OnLimitOver = {}});
  objects.BeginSequence({5, 5});
  objects.OnPointerMove({6, 5});
  objects.OnPointerMove({7, 5});
  EXPECT_EQ(objects.GetSelectedCount(), 1);
}

TEST_F(AreaObjects, LightWallsFollowTheFrontEdge) {
  const std::vector<Vec3> row{{0, 0}, {1, 0}};
  const auto edge = LightWallBehaviour::FrontEdge(row, Grid());
  EXPECT_EQ(edge, (std::vector{Vec3(-64, -32), Vec3(0, -64), Vec3(64, -96), Vec3(128, -64)}));
  auto& wall = LightWallBehaviour::Create("wall", Grid(), "Info", 0);
  wall.UpdateMesh(row);
  EXPECT_EQ(wall.Host().Get<MeshRenderer>()->Get().Points.size(), 8u) << "two straight faces";
  wall.Clear();
  EXPECT_TRUE(wall.Host().Get<MeshRenderer>()->Get().Points.empty());
}

// ---- With a content host

TEST_F(AreaObjects, FurnitureLoadsItsPictures) {
  Put("content/item/furniture/json/furniture_goods_a.json", BENCH);
  Put("content/item/furniture/object/2x/furniture_goods_a.png", Png(20, 60));
  Put("content/item/furniture/json/furniture_goods_b.json", "{}");
  ContentLoader loader;
  int complete = 0;
  auto& good =
      FurnitureBehaviour::Create(1, "furniture_goods_a", Direction::FrontLeft, Grid(), loader, [&] { ++complete; });
  ASSERT_EQ(Wait(good.LoadMetadataAndCreateParts(false)).Value, true);
  good.SetLocalCoord({1, 0, 10});
  Wait(good.LoadAndApplyImage(true, false, false));
  EXPECT_EQ(complete, 1);
  const auto sprites = Sprites(good);
  ASSERT_EQ(sprites.size(), 2u);
  EXPECT_EQ(sprites[1]->Image->Pixels, (Box{6, 20, 6, 40}));
  EXPECT_EQ(sprites[1]->Host().Position(), Vec3(10, -52, 886));
  EXPECT_EQ(sprites[1]->Order - sprites[0]->Order, 2);

  good.SetDirection(Direction::FrontRight);
  RunFrames(1);
  ASSERT_EQ(Sprites(good).size(), 1u);
  EXPECT_TRUE(Sprites(good)[0]->Image) << "it shows its other side at once";

  // A description that is missing or invalid leaves no furniture and logs one error.
  for (const char* code : {"furniture_goods_b", "furniture_goods_unknown"}) {
    auto& bad = FurnitureBehaviour::Create(2, code, Direction::FrontLeft, Grid(), loader);
    EXPECT_EQ(Wait(bad.LoadMetadataAndCreateParts(false)).Value, false);
    EXPECT_TRUE(bad.Cells().empty());
  }
}

TEST_F(AreaObjects, PlantsShowTheirLatestLevel) {
  Put("content/item/plant/json/plant_flower_a.json",
      R"({"level2": {"y": -30, "width": 9, "height": 30}, "level3": {"y": -50, "width": 9, "height": 50}})");
  Put("content/item/plant/object/2x/plant_flower_a_level2.png", Png(9, 30));
  Put("content/item/plant/object/2x/plant_flower_a_level3.png", Png(9, 50));
  ContentLoader loader;
  auto& plant = PlantBehaviour::Create(1, "plant_flower_a", 3, Grid(), loader);
  Owner owner;
  const TaskHandle older = Start(owner, plant.LoadAndApplyImage(false));
  plant.SetGrowthLevel(7);
  Wait(plant.LoadAndApplyImage(false));
  RunUntil([&] { return !older.Active(); });
  const auto* const sprite = Sprites(plant)[0];
  EXPECT_EQ(sprite->Image->Size(), Vec2(9, 50));
  EXPECT_EQ(plant.Host().Position().y, -32);
  EXPECT_FLOAT_EQ(sprite->Overrides.Number(MaterialProperties::HeightSeed), 0.8f);

  plant.SetDisplayState(DisplayState::CanNotPut);
  EXPECT_EQ(sprite->Overrides.GetColour(MaterialProperties::Tint), Colour(1, 0, 0, 1));
  EXPECT_TRUE(sprite->Overrides.Has(MaterialProperties::Phase)) << "it goes on swaying";

  plant.SetDisplayState(DisplayState::Selected);
  RunFrames(3);
  EXPECT_GT(plant.Host().Scale().x, 1) << "it hops when it is chosen";
}

TEST_F(AreaObjects, PlantsAreTouchedOnlyOnVisiblePixels) {
  Put("content/item/plant/json/plant_flower_b.json", R"({"level3": {"y": -80, "width": 60, "height": 80}})");
  Picture flower(60, 80);  // a flower with a thin stalk
  flower.Paste(25, 0, Picture(10, 80, {0, 255, 0, 255}));
  flower.Paste(0, 60, Picture(60, 20, {255, 0, 0, 255}));
  Put("content/item/plant/object/2x/plant_flower_b_level3.png", flower.ToPng());
  ContentLoader loader;
  auto& plant = PlantBehaviour::Create(1, "plant_flower_b", 7, Grid(), loader);
  Wait(plant.LoadAndApplyImage(false));
  const auto isTouched = [&](Vec2 fromFoot) {
    return plant.Host().Get<HitShape>()->Contains((plant.Host().WorldPosition() + Vec3(fromFoot.x, fromFoot.y)).Flat());
  };
  EXPECT_TRUE(isTouched({0, 10}));
  EXPECT_TRUE(isTouched({-25, 70}));
  EXPECT_FALSE(isTouched({-25, 10})) << "a field may be seen there";
}

TEST_F(AreaObjects, TheGroundLoadsEvenIfPicturesAreMissing) {
  Put("content/item/furniture/json/furniture_foundation_a.json",
      R"({"base": {"x": 5, "y": 3}, "front": {"x": 0, "y": 0}})");
  Put("content/item/furniture/object/1x/furniture_foundation_a.png", Png(8));
  ContentLoader loader;
  auto& ground = FoundationBehaviour::Create(loader);
  int base = 0, front = 0;
  ground.OnBaseSetupComplete = [&] { ++base; };
  ground.OnFrontSetupComplete = [&] { ++front; };
  Owner owner;
  Start(owner, ground.UpdateFoundationTexture("furniture_foundation_missing", false));
  Wait(ground.UpdateFoundationTexture("furniture_foundation_a", false));  // replaces the update above
  RunUntil([&] { return base + front == 2; });
  const auto shown = Sprites(ground);
  ASSERT_EQ(shown.size(), 1u) << "the front can't be had";
  EXPECT_EQ(shown[0]->Host().Position(), Vec3(10, -890));
  EXPECT_EQ(shown[0]->Image->Size(), Vec2(16, 6));
  Wait(ground.UpdateFoundationTexture("", false));  // the default ground does not exist here either
  RunUntil([&] { return base == 2 && front == 2; });
  EXPECT_TRUE(Sprites(ground).empty());
}

TEST_F(AreaObjects, MissingPicturesAreRequestedAgain) {
  ContentLoader loader;
  auto& soil = SoilBehaviour::Create(1, Grid(), loader, "soil_late");
  auto& plant = PlantBehaviour::Create(2, "plant_late", 3, Grid(), loader);
  auto& bench =
      FurnitureBehaviour::Prepare({3, "furniture_goods_late", Direction::FrontLeft, Read(BENCH)}, Grid(), loader);
  auto& ground = FoundationBehaviour::Create(loader);
  Wait(soil.LoadAndApplyImage(false));
  Wait(plant.LoadAndApplyImage(false));
  Wait(bench.LoadAndApplyImage(false, false, false));
  Wait(ground.UpdateFoundationTexture("furniture_foundation_late", false));
  const auto isShown = [](const Component& object) {
    const auto sprites = Sprites(object);
    return !sprites.empty() && sprites[0]->Image;
  };
  EXPECT_FALSE(isShown(soil) || isShown(plant) || isShown(bench) || isShown(ground));

  Put("content/item/soil/object/2x/soil_late.png", Png(8));
  Put("content/item/plant/json/plant_late.json", R"({"level2": {"width": 9, "height": 50}})");
  Put("content/item/plant/object/2x/plant_late_level2.png", Png(9, 50));
  Put("content/item/furniture/object/2x/furniture_goods_late.png", Png(20, 60));
  Put("content/item/furniture/json/furniture_foundation_late.json", R"({"base": {}})");
  RunUntil([&] { return isShown(soil) && isShown(plant) && isShown(bench); });
  Put("content/item/furniture/object/1x/furniture_foundation_late.png", Png(8));
  RunUntil([&] { return isShown(ground); });
}

TEST_F(AreaObjects, TheSkyHasAColourGradient) {
  Put("content/item/furniture/json/furniture_landsky_a.json", R"({"am": {"color": [
      {"rampPoint": 10}, {"r": 255, "rampPoint": 90}, {"rampPoint": 40}, {"rampPoint": 0}]}})");
  ContentLoader loader;
  auto& sky = SkyBehaviour::Create(loader);
  Wait(sky.UpdateSky("furniture_landsky_a", false));
  sky.UpdateTimeSlot(TimeSlot::Am);
  sky.UpdateTimeSlot(TimeSlot::Pm);  // this sky has no night picture, so the current one stays
  const Mesh& band = sky.Host().Get<MeshRenderer>()->Get();
  ASSERT_EQ(band.Points.size(), 6u) << "of three colours";
  EXPECT_EQ(band.Points[0], Vec3(-6144, 1956));
  EXPECT_EQ(band.Colours[0], Colour(1, 0, 0, 1));
  EXPECT_FLOAT_EQ(band.Points[2].y, -3376 + 5332 * 0.4f);
  EXPECT_FLOAT_EQ(band.Points.back().y, -3376) << "no gap below the last colour";
  EXPECT_EQ(band.Triangles.size(), 12u);
}

TEST_F(AreaObjects, AnimalsAroundTheGardenAreAnimated) {
  Files::Write(Folder + "/Mock/Skel/hare/hare_SkeletonData.json", R"({"bones": [{"name": "root"}], "animations": {
      "waiting_1": {"length": 0.1}, "jump": {"length": 0.1}, "waiting_2": {"length": 0.1}}})");
  ContentLoader loader;
  auto& forest = Node::Create("forest").Add<OuterAreaBehaviour>();
  forest.SetLoader(loader);
  forest.SetAnimal("hare", "default", 40, {5, 6}, true);
  const auto find = [&] {
    const auto all = forest.Host().FindAllInSubtree<Skeleton>();
    return all.empty() ? nullptr : all.front();
  };
  RunUntil([&] { return find() != nullptr; });
  Skeleton& hare = *find();
  EXPECT_EQ(hare.Order, 1000);
  std::vector<std::string> played;
  hare.Started.Subscribe(forest, [&](const Track& track) { played.push_back(track.Name); });
  RunFrames(30);
  ASSERT_GE(played.size(), 4u);
  EXPECT_NE(played[0], played[1]);
  EXPECT_EQ(played[0], played[2]);
  EXPECT_EQ(std::ranges::count(played, "jump"), 0);
  forest.PauseAnimation();
  EXPECT_EQ(hare.Speed, 0);
  forest.Reset();
  EXPECT_EQ(find(), nullptr);
}

}  // namespace
