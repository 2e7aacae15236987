#include "engine/scene/Scenes.h"

#include "engine/async/Background.h"
#include "engine/data/Resources.h"
#include "engine/scene/ScenePreload.h"

namespace Engine {

Task<> Scenes::Prepare(std::string name, Callback<void(float)> progress) {
  const auto read = [](std::string file) { return Background([file] { return LayoutFile::Read(file); }); };
  const auto file = co_await read(std::move(name));
  const auto parts = float(file->Templates.size() + 1);
  if (progress) progress(1 / parts);
  for (size_t i = 0; i < file->Templates.size(); ++i) {
    Template::Load(file->Templates[i]);
    if (progress) progress(float(i + 2) / parts);
    co_await NextFrame();
  }
}

bool Scenes::Has(const std::string& name) { return Resources::Read("layouts/" + name + ".xml").has_value(); }

Task<WeakRef<Scene>> Scenes::Load(std::string name) {
  Engine::AsyncResult<WeakRef<Scene>> opened;
  const auto fail = [opened](std::exception_ptr error) { opened.TryFail(error); };
  const auto open = [opened](const LayoutFile& file) {
    try {
      auto scene = std::make_unique<Scene>(file.Name);
      Build(file, scene->Top());
      opened(World::Open(std::move(scene)));
    } catch (...) {
      opened.TryFail(std::current_exception());
    }
  };
  // Opens the scene in a posted call instead of here, so that OnStart has run when the awaiting task continues.
  const auto go = [open, fail](const ScenePreload& preload) {
    const auto things = preload.Load();
    if (things.Ready()) return open(*preload.File);
    const auto then = [open, file = preload.File](const auto& held) {
      World::Post([open, file, held] { open(*file); });
    };
    things.Then(World::GlobalOwner(), then, fail);
  };
  Background([name] { return ScenePreload::Of(name); }).Then(World::GlobalOwner(), go, fail);
  co_return co_await opened;
}

Task<> Scenes::Unload(WeakRef<Scene> scene) {
  if (scene) World::Unload(*scene);
  co_await NextFrame();
}

std::vector<WeakRef<Scene>> Scenes::All() {
  std::vector<WeakRef<Scene>> all;
  for (auto& scene : World::AllScenes()) all.push_back(*scene);
  all.erase(all.begin());  // the world's own scene
  return all;
}

}  // namespace Engine
