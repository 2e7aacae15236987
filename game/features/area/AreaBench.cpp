// Measures finding all changes after editing a completely full garden.
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"
#include "engine/ui/Ui.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr int PIECES = 1000, SIDE = 28;

/// A garden in which every piece has changed: half of them were turned, the others swapped places with equal ones.
class Garden {
 public:
  Garden() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    auto& root = _all.Add<MainPresenterMock>();
    Start(_all, [this]() -> Task<> { _scene = co_await Scenes::Load("Area"); });
    while (!root.IsLoadedScene(ProjectScene::Area())) World::Step(FRAME);
    _area = World::FindComponent<AreaPresenter>();
    _area->View().Prepare();

    std::vector<std::pair<std::shared_ptr<FurnitureModel>, Coordinate>> models;
    for (int i = 0; i < PIECES; ++i) {
      const Coordinate cell(i % SIDE, i / SIDE % SIDE, i / SIDE / SIDE * 40);
      const auto model =
          std::make_shared<FurnitureModel>(UniqueId::Next(), "furniture_goods_" + std::to_string(i % 50));
      models.emplace_back(model, cell);
      Pieces.push_back({model->Code, cell.X, cell.Y, cell.Z, 0});
      Put(model->Id, Pieces.back(), Direction::FrontLeft);
    }
    _area->Model.PutFurnituresData(models);
    _area->Save.Begin();
    for (int i = 0; i < PIECES; ++i) {
      _area->View().Placement.Remove(models[i].first->Id);
      Put(i % 2 ? models[i].first->Id : UniqueId::Next(), Pieces[i], Direction::FrontRight);
    }
    const auto change = Change().Furniture;
    if (change.Move.size() + change.Remove.size() != PIECES) throw std::logic_error("not all have changed");
  }
  ~Garden() {
    _all.Destroy();
    Start(World::GlobalOwner(), Scenes::Unload(_scene));
    for (int i = 0; i < 3; ++i) World::Step(FRAME);
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  AreaSaveCommand Change() const { return _area->Save.CreateAreaSaveCommand(); }

  std::vector<AreaSaveCommandPlaceData> Pieces;

 private:
  static constexpr double FRAME = 1 / 30.0;

  void Put(uint64_t id, const AreaSaveCommandPlaceData& piece, Direction direction) {
    static const JsonRef BOX = Json::Parse(R"({"properties": {"direction": [1, 1, 1, 1], "parts": [
        {"wall": [0, 0, 0, 0], "height": 20}]}})");
    const auto meta = std::make_shared<FurnitureMetadata>(*BOX);
    const FurnitureDescription description{meta, std::make_shared<FurnitureImageMetadata>(*BOX, 1)};
    auto& view = FurnitureBehaviour::Prepare({id, piece.Code, direction, description}, _area->View().Grid(), {});
    _area->View().Garden().Add(Coordinate(piece.X, piece.Y, piece.Z).ToVector3(), view);
  }

  const std::string _folder = std::filesystem::temp_directory_path() / ("save" + std::to_string(getpid()));
  Node& _all = Node::Create("stage");
  WeakRef<Scene> _scene;
  WeakRef<AreaPresenter> _area;
};

/// Time for finding the changes, compared to sorting the same pieces.
const Bench::Row SAVE_DIFFERENCE("save-difference", 4, [] {
  Garden garden;
  std::vector<const AreaSaveCommandPlaceData*> pieces;
  for (auto& piece : garden.Pieces) pieces.push_back(&piece);
  const auto key = [](const AreaSaveCommandPlaceData* piece) {
    return std::tie(piece->Code, piece->X, piece->Y, piece->Z, piece->Direction);
  };
  return Bench::Compare([&] { garden.Change(); },
                        [&] {
                          auto sorted = pieces;
                          std::ranges::sort(sorted, {}, key);
                        });
});

}  // namespace
}  // namespace Halvo
