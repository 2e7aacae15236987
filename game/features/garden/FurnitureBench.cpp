// Measures scrolling through all furniture of a player while pictures arrive from a host, and moving one piece in a
// full garden by a held arrow.
#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/data/KeyValueStore.h"
#include "engine/device/LocalDevice.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/features/garden/FurnitureItemListView.h"
#include "game/features/garden/PositionControllerView.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/TestContentHost.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int PIECES = 1000, PAGE = 15;
constexpr float FRAME = 1 / 30.f;

/// A new device with a host for its pictures.
class Host {
 public:
  Host() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    KeyValueStore::Open(_folder + "/preferences.json");
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Engine::Log::SetLevel(LogLevel::Error);
    Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  }
  ~Host() {
    Window::Close();
    Files::Remove(_folder);
  }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("furniture" + std::to_string(getpid()));
  TestContentHost _pictures;
};

class Row {
 public:
  Row() {
    _list.PreparePage = [this](const std::string&, int page) { Give(page); };
    _list.Initialize(_pictures);
    _list.Upper(false);
    Give(1);
    for (int i = 0; i < 60; ++i) World::Step(FRAME);
  }
  ~Row() {
    _canvas.DestroyNow();
    World::Step(FRAME);
  }

  /// Scrolls to the end and back, by more than one cell each frame.
  void Fling() {
    constexpr float SPEED = 2000, LENGTH = 71 * PIECES;
    _way += SPEED * FRAME;
    const float place = std::fmod(_way / LENGTH, 2.f);
    Scroll().SetScrollPosition({place > 1 ? 2 - place : place, 1});
    Bench::DrawFrame();
  }
  /// Scrolls until the pieces of `page` were shown.
  void GoTo(int page) {
    while (_way < float(71 * PAGE * page)) Fling();
    for (int i = 0; i < 90; ++i) World::Step(FRAME);  // loads the new pictures and releases the old ones
  }
  double Alive() { return _pictures.PixelsInMemory(); }

 private:
  static Node& Prepare() {
    Node& canvas = Node::Create("canvas");
    canvas.Add<Canvas>();
    Node::Create("eye", &canvas).Add<Camera>().HalfHeight = 640;
    World::Step(FRAME);
    return canvas;
  }
  static FurnitureItemListView& Make(Node& canvas) {
    auto& list = UIComponentFactory::Make<FurnitureItemListView>("area/FurnitureItemList");
    list.Host().SetParent(&canvas);
    return list;
  }
  YRScroll& Scroll() { return _list.Host().FindAllInSubtree<YRFixedItemHScrollView>().front()->Scroll(); }

  void Give(int page) {
    UserFurnitureTargetListData reply;
    reply.Total = PIECES;
    reply.Maxpage = (PIECES + PAGE - 1) / PAGE;
    for (int i = (page - 1) * PAGE; i < std::min(page * PAGE, PIECES); ++i) {
      auto piece = std::make_shared<FurnitureData>();
      piece->Type = piece->Category = "furniture";
      piece->Code = "furniture_goods_lamp_" + std::to_string(i);
      piece->UsableQuantity = i % 9;
      piece->SetQuantity(9);
      reply.List.push_back(std::move(piece));
    }
    _list.SetFurniture(reply.List, reply, {});
  }

  Host _host;
  Node& _canvas = Prepare();
  CountingTextureLoader _pictures{ITextureLoader::CreateForView()};
  FurnitureItemListView& _list = Make(_canvas);
  float _way = 0;
};

const Bench::Row FLING("furniture-fling", 1.5, [] {
  Row row;
  return Bench::Compare([&] { row.Fling(); }, [] { Bench::DrawFrame(); }, 60);
});

const Bench::Row MEMORY("furniture-list-memory", 1.2, [] {
  Row row;
  row.GoTo(5);
  const double before = row.Alive();
  row.GoTo(50);
  return Bench::Result{row.Alive(), before};
});

// ---- Held arrow

class Garden {
 public:
  static constexpr int SIDE = 28, FURNITURE = 500;

  Garden() {
    Node::Create("root").Add<MainPresenterMock>();
    Start(_loads, [] { return Open(); });
    Wait([] { return AreaBehaviour::Instance() && AreaBehaviour::Instance()->ContentLoader(); });
    AreaBehaviour& area = *AreaBehaviour::Instance();
    area.Prepare();
    std::vector<AreaObjectPlacement::Furniture> pieces;
    for (int i = 0; i < FURNITURE; ++i) {
      const Vec3 cell{float(i % (SIDE - 2)), float(i / (SIDE - 2))};
      pieces.push_back({UniqueId::Next(), cell, "furniture_goods_lamp_pk_2010", Direction::FrontLeft});
    }
    bool done = false;
    Start(_loads, [&]() -> Task<> {
      co_await area.Placement.PutFurnitures(pieces, {}, false);
      done = true;
    });
    Wait([&] { return done; });
    area.ConnectWorld();
    const Vec3 first{0, 0};
    area.Manipulator.SetMoveMode(AreaObjectManipulator::MoveMode::Free);
    area.Manipulator.OnTap(first, area.Grid().CoordToPosition(first));
    if (!area.Manipulator.CurrentCoord()) throw std::runtime_error("no piece is held");

    _arrows.Host().SetParent(&World::FindComponent<Canvas>()->Host());
    _arrows.Initialize();
    _arrows.RequestMoveFurniture = [&area](int x, int y, int z) { area.Manipulator.MoveSelectionBy(x, y, z); };
    area.Manipulator.Restriction.SubscribeToChanges(
        _loads, [this](const AreaEditOperationRestriction& may) { _arrows.ApplyEditMovementRestriction(may); });
  }
  ~Garden() {
    _loads.CancelOwned();
    World::Close();
  }

  /// Moves the piece from one edge to the other and back.
  void HoldArrows(const std::function<void()>& frame) {
    for (const char* const name : {"plusXButton", "minusXButton"}) {
      auto& arrow = *_arrows.Host().Find(name)->Get<EditModeButton>();
      arrow.OnDown(Pointer());
      for (int i = 0; i < 45; ++i) frame();
      arrow.OnUp(Pointer());
    }
  }

 private:
  static Task<> Open() { co_await Scenes::Load("Area"); }
  static void Wait(const auto& done) {
    for (int i = 0; i < 3000 && !done(); ++i) {
      World::Step(FRAME);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // files are read in other threads meanwhile
    }
    if (!done()) throw std::runtime_error("the garden didn't load");
  }

  Host _host;
  Owner _loads;
  PositionControllerView& _arrows = UIComponentFactory::Make<PositionControllerView>("area/PositionController");
};

const Bench::Row ARROW("arrow-stall", 1.5, [] {
  Garden garden;
  return Bench::MeasureLongestFrame([&](auto& frame) { garden.HoldArrows(frame); });
});

}  // namespace
}  // namespace Halvo
