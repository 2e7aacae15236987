// Measures gestures and paths in a completely full garden.
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/KeyValueStore.h"
#include "engine/device/LocalDevice.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/ui/Ui.h"
#include "game/area/view/BareArea.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/core/services/ModeUtility.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

constexpr int SIDE = 28, FURNITURE = 500;
constexpr double FRAME = 1 / 30.0;

class Stage {
 public:
  explicit Stage(bool isFull) {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) throw std::runtime_error("TOBUVESK_ASSETS names no folder");
    if (!ComponentRegistry::Instance().Find("SpriteRenderer")) RegisterRenderTypes(ComponentRegistry::Instance());
    if (!ComponentRegistry::Instance().Find("Skeleton")) RegisterMotionTypes(ComponentRegistry::Instance());
    if (!ComponentRegistry::Instance().Find("Canvas")) RegisterUiTypes(ComponentRegistry::Instance());
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    KeyValueStore::Open(_folder + "/preferences.json");
    Engine::Log::SetLevel(LogLevel::Error);
    _area = OpenBareArea(_folder, {});
    for (int i = 0; isFull && i < SIDE * SIDE; ++i) {
      const Vec3 cell{float(i % SIDE), float(i / SIDE)};
      _area->Garden().Add(cell, _area->Placement.CreateSoil(UniqueId::Next(), ""));
      _area->Garden().Add(cell, PlantBehaviour::Create(UniqueId::Next(), "plant_flower_x", 1, _area->Grid(), {}));
      if (i % 3 != 1 && _furniture < FURNITURE) Put(cell + Vec3(0, 0, 2)), ++_furniture;
    }
    _area->ConnectWorld();
  }
  ~Stage() {
    ModeUtility::CurrentAreaMode = SelectMode::Normal;
    _area->Host().Destroy();
    World::Step(FRAME);
    Files::Remove(_folder);
  }
  AreaBehaviour& Area() const { return *_area; }

  /// A table that avatars can stand on.
  FurnitureBehaviour& Put(Vec3 cell) {
    static const JsonRef TABLE = Json::Parse(R"({"properties": {"direction": [1, 1, 1, 1], "parts": [
        {"wall": [0, 0, 0, 0], "height": 20, "walk": true}]}})");
    const auto meta = std::make_shared<FurnitureMetadata>(*TABLE);
    const FurnitureDescription description{meta, std::make_shared<FurnitureImageMetadata>(*TABLE, 1)};
    auto& piece = FurnitureBehaviour::Prepare(
        {UniqueId::Next(), "furniture_goods_x", Direction::FrontLeft, description}, _area->Grid(), {});
    _area->Garden().Add(cell, piece);
    return piece;
  }

  void PickUp() {
    Put({5, 5, 200});
    _area->ConnectWorld();
    ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
    _area->Gestures.ChangeSelectMode();
    const Vec3 cell{5, 5, 200}, point = _area->Grid().CoordToPosition(cell);
    if (!_area->Manipulator.OnTap(cell, point) || !_area->Manipulator.OnPointerDown(cell, point)) {
      throw std::runtime_error("the piece is not there");
    }
  }
  void DragTo(Vec3 cell) const {
    const Vec3 pixel = _area->MainCamera().ToScreen(_area->Grid().CoordToPosition(cell));
    _area->Gestures.OnSwipeGesture({.IsTouch = true, .Origin = pixel, .Current = pixel});
  }
  void Drag() const {
    for (int i = 4; i < 24; ++i) DragTo({float(i), 9});
  }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("area" + std::to_string(getpid()));
  WeakRef<AreaBehaviour> _area;
  int _furniture = 0;
};

/// Moves an object by twenty cells, including all markers and the check whether it fits.
const Bench::Row DRAG("drag-step", 1.5, [] {
  Stage full(true), empty(false);
  full.PickUp();
  empty.PickUp();
  return Bench::Compare([&] { full.Drag(); }, [&] { empty.Drag(); }, 60);
});

/// Allocations while the finger moves within one cell.
const Bench::Row DRAG_ALLOCATIONS("drag-allocations", 0, [] {
  Stage stage(true);
  stage.PickUp();
  stage.Drag();
  stage.DragTo({12, 12});
  return Bench::Result{double(Bench::Allocations([&] { stage.DragTo({12, 12}); })), 0};
});

/// Ten avatars start to walk in the same frame, one of them to an unreachable cell. Compared to a frame.
const Bench::Row PATHS("paths-together", 1, [] {
  Stage stage(true);
  stage.Put({27, 27, 200});  // a table too high to climb
  stage.Area().ConnectWorld();
  FolderAvatarLoader sheets;
  AvatarCreator::SetLoader(&sheets);
  AvatarDirector& director = stage.Area().GardenAvatarDirector;
  const auto freeCell = [](int place) { return Vec3(float(place % SIDE), float(place / SIDE), 1); };
  std::vector<std::pair<std::string, Vec3>> walks;
  for (int i = 0; i < 10; ++i) {
    const auto data = std::make_shared<AvatarData>();
    data->Code = "guest" + std::to_string(i);
    data->Body = std::make_shared<BodyData>();
    data->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*data);
    Start(stage.Area(), [&]() -> Task<> { co_await director.AddAvatar(data, freeCell(1 + i * 21), false, false); });
    while (!director.GetAvatar(data->Code)) World::Step(FRAME);
    walks.emplace_back(data->Code, i == 0 ? Vec3(27, 27, 220) : freeCell(SIDE * SIDE - 3 - i * 21));
  }
  double best = 1e9;
  bool isRight = true;  // whether all paths were found except the unreachable one
  for (int turn = 0; turn < 20; ++turn) {
    const auto begin = std::chrono::steady_clock::now();
    size_t standing = 0;
    for (auto& [code, to] : walks) standing += director.MoveAvatar(code, to).Ready();
    best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    isRight &= standing == 1;
  }
  AvatarCreator::SetLoader(nullptr);
  return Bench::Result{isRight ? best : 1e9, FRAME};
});

}  // namespace
