// A call by name through the root presenter, beside a table of functions that is called directly.
#include "game/core/framework/MainPresenterMock.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

int heard = 0;

struct Scenery : BasePresenter {
  std::string name;
  std::string SceneName() const override { return name; }
  void OnInitialize() override {}
  void OnSelectFurnitureCategoryTab(int tab) { heard += tab; }
  void Publish(Calls& calls) override {
    BasePresenter::Publish(calls);
    calls.Add("OnSelectFurnitureCategoryTab", *this, &Scenery::OnSelectFurnitureCategoryTab);
  }
  using BasePresenter::Pipe;
};

Scenery& AllScenes() {
  auto& root = Node::Create("root").Add<MainPresenterMock>();
  Scenery* last = nullptr;
  for (auto& scene : ProjectScene::GetNames()) {
    last = &Node::Create(scene).Add<Scenery>();
    last->name = scene;
    root.OnStartPresenter(Ref<IPresenter>(last));
  }
  return *last;
}

const Bench::Row CALL("call-by-name", [] {
  Scenery& from = AllScenes();
  const auto ours = [&] { from.Pipe(ProjectScene::AreaUI(), "OnSelectFurnitureCategoryTab", 1); };

  std::unordered_map<std::string, std::function<void(const std::vector<Argument>&)>> table;
  const std::string name = "OnSelectFurnitureCategoryTab";
  for (auto& other : ProjectScene::GetNames()) table[other] = nullptr;
  table[name] = [](const std::vector<Argument>& with) { heard += with[0].As<int>(); };
  const auto reference = [&] { table.find(name)->second({Argument(1)}); };
  const auto result = Bench::Compare(ours, reference);
  World::Close();
  return result;
});

const Bench::Row ALLOCATIONS("call-by-name-allocations", [] {
  Scenery& from = AllScenes();
  const auto ours = [&] { from.Pipe(ProjectScene::AreaUI(), "OnSelectFurnitureCategoryTab", 1); };
  const auto arguments = [] { std::vector<Argument>{Argument(1)}; };
  ours();
  const Bench::Result result{double(Bench::Allocations(ours)), double(Bench::Allocations(arguments))};
  World::Close();
  return result;
});

}  // namespace
