// Compares calls by name through the root presenter with direct calls through a table of functions.
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "game/framework/MainPresenterMock.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

int calls = 0;

struct Scenery : BasePresenter {
  std::string name;
  std::string SceneName() const override { return name; }
  void OnInitialize() override {}
  void OnSelectFurnitureCategoryTab(int tab) { calls += tab; }
  void Publish(MethodTable& methods) override {
    BasePresenter::Publish(methods);
    methods.Add("OnSelectFurnitureCategoryTab", *this, &Scenery::OnSelectFurnitureCategoryTab);
  }
  using BasePresenter::Pipe;
};

/// All scenes with their presenters, on a temporary device for their log files.
class AllScenes {
 public:
  AllScenes() {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    auto& root = Node::Create("root").Add<MainPresenterMock>();
    for (auto& scene : ProjectScene::GetNames()) {
      _last = &Node::Create(scene).Add<Scenery>();
      _last->name = scene;
      root.OnStartPresenter(WeakRef<IPresenter>(_last));
    }
  }
  ~AllScenes() {
    World::Close();
    Device::Use(nullptr);
    Files::Remove(_folder);
  }
  void Call() { _last->Pipe(ProjectScene::AreaUI(), "OnSelectFurnitureCategoryTab", 1); }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("calls" + std::to_string(getpid()));
  Scenery* _last = nullptr;
};

const Bench::Row CALL("call-by-name", 3, [] {
  AllScenes scenes;
  const auto ours = [&] { scenes.Call(); };

  std::unordered_map<std::string, std::function<void(const std::vector<CallValue>&)>> table;
  const std::string name = "OnSelectFurnitureCategoryTab";
  for (auto& other : ProjectScene::GetNames()) table[other] = nullptr;
  table[name] = [](const std::vector<CallValue>& with) { calls += with[0].As<int>(); };
  const auto reference = [&] { table.find(name)->second({CallValue(1)}); };
  return Bench::Compare(ours, reference);
});

const Bench::Row ALLOCATIONS("call-by-name-allocations", 1, [] {
  AllScenes scenes;
  const auto ours = [&] { scenes.Call(); };
  const auto arguments = [] { std::vector<CallValue>{CallValue(1)}; };
  ours();
  return Bench::Result{double(Bench::Allocations(ours)), double(Bench::Allocations(arguments))};
});

}  // namespace
