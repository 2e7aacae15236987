// Measures drawing and loading of a garden that is completely full of real furniture and plants. Drawing is compared to
// a plain OpenGL program that draws the same quads.
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/KeyValueStore.h"
#include "engine/device/LocalDevice.h"
#include "engine/motion/Motion.h"
#include "engine/net/Trust.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/PlainGlRenderer.h"
#include "engine/render/Render.h"
#include "engine/render/TextureSource.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/area/model/FrameBudget.h"
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/FoundationBehaviour.h"
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/OuterAreaBehaviour.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SkyBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/Settings.h"
#include "tools/bench/Bench.h"
#include "tools/testserver/TestServer.h"

using namespace Halvo;

namespace {

constexpr int WIDTH = 1136, HEIGHT = 640, SIDE = 28, FURNITURE = 500;
constexpr double FRAME = 1 / 30.0;

constexpr std::array PLANTS{"plant_vegetable_tomato", "plant_flower_tulip", "plant_vegetable_turnip"};
// Pieces that cover one cell each.
constexpr std::array PIECES{"furniture_goods_post-_-1908_standard",
                            "furniture_goods_lamp_pk_2010",
                            "furniture_goods_lamp_yw_2010",
                            "furniture_goods_lamp_bl_2010",
                            "furniture_other_simple-fence_wh_1104",
                            "furniture_other_grass_mini-_-1601_standard",
                            "furniture_furniture_goldenweek-chair-_-1805_campaign",
                            "furniture_furniture_standard-decktable_br_1310",
                            "furniture_goods_vase_gerbera_yw_1111",
                            "furniture_goods_flowerbed-_-1908_standard",
                            "furniture_goods_pottery-art_wh_1104",
                            "furniture_goods_pottery-flower_wh_1104",
                            "furniture_goods_wood-applebasket_lbr_1104",
                            "furniture_goods_wood-orangebasket_lbr_1104",
                            "furniture_goods_wood-flower_pk_1104",
                            "furniture_goods_wood-flower_yw_1104",
                            "furniture_goods_step-_-1908_standard",
                            "furniture_tree_1-_-1908_standard",
                            "furniture_tree_2-_-1908_standard",
                            "furniture_doll_lamb-_-2010_hill",
                            "furniture_admin_stump-_-1908_grandpa"};

/// An area that loads its content from a host, like in the game.
class ServedArea {
 public:
  ServedArea() {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) throw std::runtime_error("TOBUVESK_ASSETS names no folder");
    _served = std::filesystem::path(assets).parent_path() / "host";
    if (!ComponentRegistry::Instance().Find("SpriteRenderer")) RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Files::Remove(_device);
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _device}));
    KeyValueStore::Open(_device + "/preferences.json");
    Trust::SetExtraCertificates(_server.Certificate());
    Settings::Set("contentHost", "localhost:" + std::to_string(_server.Port()));
    Engine::Log::SetLevel(LogLevel::Error);
    std::vector<Vec2> ground;
    for (int i = 0; i < SIDE * SIDE; ++i) ground.push_back({float(i % SIDE), float(i / SIDE)});
    _world.UpdateArea(ground);
  }
  ~ServedArea() {
    _loads.CancelOwned();
    _stage.Destroy();
    World::Step(FRAME);
    Files::Remove(_device);
  }

  Node& Stage() const { return _stage; }

  /// Destroys all objects and clears the memory cache. Downloaded files are kept.
  void Empty() {
    _loads.CancelOwned();
    _loading = 0;
    _garden.ResetObjects(false);
    for (Node* const child : _stage.Children()) {
      if (!child->Get<Camera>()) child->Destroy();
    }
    World::Step(FRAME);
    _loader = nullptr;
    _loader = std::make_unique<ContentLoader>();
  }

  /// Loads only the pictures, each once.
  void LoadPictures() {
    Empty();
    for (const char* const code : PIECES) Load(Picture(_loader->LoadFurnitureAtlas(code, GradeIndetifier::High)));
    for (const char* const code : PLANTS) {
      for (const int level : {3, 4}) Load(Picture(_loader->LoadGrowthContent(code, level, true)));
    }
    Load(Picture(_loader->LoadSoilContent(SoilBehaviour::DEFAULT_CODE)));
    for (const char* const part : {"landsky_1908_standard_am", "foundation_1908_standard",
                                   "foundation_1908_standard_front", "background_1908_standard"}) {
      Load(Picture(_loader->LoadBundleFurniture(std::string("furniture_") + part)));
    }
    while (_loading > 0) World::Step(FRAME);
  }

  void Fill(const std::function<void()>& frame = [] { World::Step(FRAME); }) {
    Empty();
    auto& sky = SkyBehaviour::Create(*_loader);
    auto& foundation = FoundationBehaviour::Create(*_loader);
    auto& behind = Node::Create("behind").Add<OuterAreaBehaviour>();
    behind.SetLoader(*_loader);
    for (Component* const scenery : std::initializer_list<Component*>{&sky, &foundation, &behind}) {
      scenery->Host().SetParent(&_stage);
    }
    for (auto* const done : {&sky.OnSetupComplete, &foundation.OnBaseSetupComplete, &foundation.OnFrontSetupComplete,
                             &behind.OnSetupComplete}) {
      ++_loading;
      *done = [this] { --_loading; };
    }
    Load(sky.UpdateSky("", false));
    Load(foundation.UpdateFoundationTexture("", false));
    Load(behind.UpdateOuterAreaTexture("furniture_background_1908_standard", false));

    std::vector<Task<>> all;
    for (int i = 0; i < SIDE * SIDE; ++i) all.push_back(Plant(i));
    for (int i = 0; i < FURNITURE; ++i) all.push_back(Furnish(i));
    Load(FrameBudget::Run(std::move(all)));
    while (_loading > 0) frame();
  }

 private:
  template <class T> static Task<> Picture(Task<T> load) { co_await load; }
  void Load(Task<> task) {
    ++_loading;
    Start(_loads, Count(std::move(task)));
  }
  Task<> Count(Task<> task) {
    co_await Try(std::move(task));
    --_loading;
  }
  static Vec3 CellOf(int i) { return {float(i % SIDE), float(i / SIDE)}; }
  Task<> Plant(int i) {
    auto& soil = SoilBehaviour::Create(UniqueId::Next(), _world.Grid(), *_loader, "");
    auto& plant =
        PlantBehaviour::Create(UniqueId::Next(), PLANTS[size_t(i) % PLANTS.size()], 3 + i % 2, _world.Grid(), *_loader);
    _garden.Add(CellOf(i), soil);
    _garden.Add(CellOf(i), plant);
    co_await soil.LoadAndApplyImage(false);
    co_await plant.LoadAndApplyImage(false);
  }
  Task<> Furnish(int i) {
    auto& piece = FurnitureBehaviour::Create(UniqueId::Next(), PIECES[size_t(i) % PIECES.size()], Direction(i % 2),
                                             _world.Grid(), *_loader);
    const bool isKnown = co_await piece.LoadMetadataAndCreateParts(false);
    if (!isKnown) throw std::runtime_error("the host has no " + piece.Code());
    _garden.Add(CellOf(i) + Vec3(0, 0, 2), piece);
    co_await piece.LoadAndApplyImage(false, false, false);
  }
  TestReply Serve(const TestRequest& request) const {
    auto file = Files::Read(_served + request.Path.substr(0, request.Path.find('?')));
    return file ? TestReply{.Body = std::move(*file)} : TestReply{.Status = 404};
  }

  const std::string _device = std::filesystem::temp_directory_path() / ("garden" + std::to_string(getpid()));
  std::string _served;
  TestServer _server{[this](const TestRequest& request) { return Serve(request); }};
  std::unique_ptr<ContentLoader> _loader;
  Node& _stage = Node::Create("stage");
  Isometric::World _world{Isometric::Grid({64, 32}, 2), 896, 96, 50};
  AreaGardenView _garden{_world, _stage, _stage};
  int _loading = 0;
  Owner _loads;
};

class FullGarden {
 public:
  FullGarden() {
    Window::Open({.Width = WIDTH, .Height = HEIGHT, .Hidden = true});
    SortingLayers::Set({SortingLayerDefine::ALL.begin(), SortingLayerDefine::ALL.end()});
    _camera = &Node::Create("eye", &_area.Stage()).Add<Camera>();
    _camera->HalfHeight = 952;  // shows the complete garden
    _camera->Far = 3000;
    _camera->Mask = 1;
    _camera->Host().SetPosition({0, -896});
    _area.Fill();
    for (int i = 0; i < 60; ++i) Frame();  // waits until all textures and their mipmaps are uploaded
    Collect();
  }
  ~FullGarden() { Window::Close(); }

  void Frame() { Bench::DrawFrame(); }
  Node& Stage() const { return _area.Stage(); }
  void Fill(const std::function<void()>& frame) { _area.Fill(frame); }
  const std::vector<Quad>& Quads() const { return _quads; }
  Picture Page(int page) const {
    const Source& source = _pages[size_t(page)];
    if (!source.Array) return {1, 1, {255, 255, 255, 255}};
    const auto [width, height] = Gpu::SizeOf(source.Array);
    return Gpu::Read(source.Array, source.Layer, 0, 0, width, height);
  }

 private:
  struct Source {
    unsigned Array;
    int Layer;
    bool operator==(const Source&) const = default;
  };

  /// Collects the quads of all sprites in their draw order.
  void Collect() {
    auto sprites = _area.Stage().FindAllInSubtree<SpriteRenderer>(false);
    const auto behind = [](const SpriteRenderer* a, const SpriteRenderer* b) {
      const DrawOrder x = a->GetDrawOrder(), y = b->GetDrawOrder();
      return std::tuple(x.SortingLayer, x.Order, -x.Depth, a->Host().TreeIndex()) <
             std::tuple(y.SortingLayer, y.Order, -y.Depth, b->Host().TreeIndex());
    };
    std::ranges::sort(sprites, behind);
    for (auto* mesh : _area.Stage().FindAllInSubtree<MeshRenderer>(false)) {
      const auto& points = mesh->Get().Points;
      for (size_t i = 0; i + 3 < points.size(); i += 2) {
        const Vec2 low = points[i + 2].Flat(), high = points[i + 1].Flat();
        Add({0, 0, 1, 1}, {low.x, low.y, high.x - low.x, high.y - low.y}, mesh->Host(), nullptr, 0);
      }
    }
    for (auto* sprite : sprites) {
      if (!sprite->Image) continue;
      const Box area = sprite->Area(), pixels = sprite->Image->Pixels;
      const Vec2 unit = area.Size() / pixels.Size();
      CompressedTextureSource& still = static_cast<CompressedTextureSource&>(*sprite->Image->Source->Source());
      const auto& pieces = still.Package().Pieces;
      if (pieces.empty()) Add(pixels, area, sprite->Host(), &still, 0);
      for (auto& [place, source, sheet] : pieces) {
        const Vec2 at = area.Min() + (place.Min() - pixels.Min()) * unit, size = place.Size() * unit;
        Add(source, {at.x, at.y, size.x, size.y}, sprite->Host(), &still, size_t(sheet));
      }
    }
  }

  void Add(Box pixels, Box area, Node& node, CompressedTextureSource* still, size_t sheet) {
    const Affine way = _camera->GetView({WIDTH, HEIGHT}).ToPixels * node.GetWorldTransform().World;
    Texture::GpuRegion spot{.TexelSize = {1, 1}};
    if (still) {
      const Vec2 shown = way.TransformVector(area.Size());
      spot = still->EnsureUploaded(sheet, pixels.w * pixels.h / std::abs(shown.x * shown.y));
      if (!spot.Array) return;  // the sprite is completely transparent
    }
    const Source source{spot.Array, spot.Layer};
    auto page = std::ranges::find(_pages, source);
    if (page == _pages.end()) page = _pages.insert(page, source);
    Quad& quad = _quads.emplace_back(Quad{int(page - _pages.begin()), {}, {}});
    for (int i = 0; i < 4; ++i) {
      const Vec2 corner{i == 1 || i == 2 ? 1.f : 0.f, i >= 2 ? 1.f : 0.f};
      quad.Corners[i] = way(area.Min() + area.Size() * corner);
      quad.Places[i] = spot.Origin + (pixels.Min() + pixels.Size() * corner) * spot.TexelSize;
    }
  }

  ServedArea _area;
  Camera* _camera = nullptr;
  std::vector<Quad> _quads;
  std::vector<Source> _pages;
};

const Bench::Row DRAW("garden-real", 1.2, [] {
  FullGarden garden;
  PlainGlRenderer bare(garden.Quads(), [&](int page) { return garden.Page(page); }, {WIDTH, HEIGHT});
  return Bench::Compare([&] { garden.Frame(); }, [&] { bare.Frame(); });
});

/// Filling the area from downloaded files, compared to loading its pictures alone.
const Bench::Row FILL("area-fill", 1.5, [] {
  ServedArea area;
  area.Fill();
  return Bench::Compare([&] { area.Fill(); }, [&] { area.LoadPictures(); }, 5);
});

const Bench::Row STALL("area-fill-stall", 2, [] {
  FullGarden garden;
  return Bench::MeasureLongestFrame([&](auto& frame) { garden.Fill(frame); }, 5);
});

/// Longest frame while ten animals are added.
const Bench::Row ANIMALS("animals-stall", 2, [] {
  constexpr std::array KINDS{"blackcat2", "duck", "horse", "husky", "lamb", "loprabbit", "munchkin", "peacock"};
  FullGarden garden;
  FolderAvatarLoader sheets;
  AvatarCreator::SetLoader(&sheets);
  const auto result = Bench::MeasureLongestFrame([&](const std::function<void()>& frame) {
    Node& meadow = Node::Create("meadow", &garden.Stage());
    int missing = 10;
    const auto come = [&](std::string code) -> Task<> {
      const auto data = std::make_shared<FarmAnimalData>();
      data->Code = data->AnimalCode = std::move(code);
      AnimalAvatarCreator creator;
      AnimalAvatarView* const animal = co_await creator.Create(AnimalAvatarView::Make(&meadow), data);
      animal->UpdateScale(200);
      --missing;
    };
    for (int i = 0; i < 10; ++i) Start(meadow, come(std::string("farmanimal_") + KINDS[size_t(i) % KINDS.size()]));
    while (missing > 0) frame();
    for (int i = 0; i < 3; ++i) frame();
    meadow.Destroy();
  });
  AvatarCreator::SetLoader(nullptr);
  return result;
});

const Bench::Row ALLOCATIONS("garden-real-allocations", 0, [] {
  FullGarden garden;
  return Bench::Result{double(Bench::Allocations([&] { garden.Frame(); })), 0};
});

}  // namespace
