#include "engine/scene/ScenePreload.h"

#include <chrono>

#include "engine/base/Files.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::vector<ScenePreload::Finder>& Finders() {
  static std::vector<ScenePreload::Finder> finders;
  return finders;
}

void AddPaths(const LayoutElement& element, std::set<std::string>& to) {
  const auto add = [&to](std::string_view text) {
    if (text.find('/') != text.npos && text.front() != '#' && text.find('\n') == text.npos) to.emplace(text);
  };
  add(element.Text);
  for (auto& [name, text] : element.Attributes) {
    if (name != "at") add(text);
  }
  for (auto& child : element.Children) AddPaths(child, to);
}

/// Creates the templates, those used by others first. Spends at most a few milliseconds per frame on it.
Task<> MakeTemplates(std::vector<std::string> names, std::vector<ScenePreload::Asset>& made) {
  using Time = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds SHARE(4);
  auto start = Time::now();
  for (auto name = names.rbegin(); name != names.rend(); ++name) {
    if (!Assets::HasHighPriority() && Time::now() - start > SHARE) {
      co_await NextFrame();
      start = Time::now();
    }
    try {
      made.push_back(std::const_pointer_cast<Template>(Template::Load(*name)));
    } catch (const std::exception&) {}  // reported when the scene is created
  }
}

}  // namespace

ScenePreload ScenePreload::Of(const std::string& layout) {
  ScenePreload preload{LayoutFile::Read(layout), {}};
  std::vector<std::shared_ptr<const LayoutFile>> files{preload.File};
  while (!files.empty()) {
    std::set<std::string> named;
    AddPaths(std::exchange(files.back(), {})->Root, named);
    files.pop_back();
    for (auto& path : named) {
      if (!preload.Paths.insert(path).second || !Files::IsSafePath(path)) continue;
      auto text = Resources::Read("layouts/" + path + ".xml");  // any field may contain the name of a template
      if (!text) continue;
      try {
        files.push_back(LayoutFile::Parse(path, std::move(*text)));
        preload.Templates.push_back(path);
      } catch (const LayoutError&) {}  // reported when the scene is created
    }
  }
  return preload;
}

void ScenePreload::AddFinder(Finder finder) {
  if (std::ranges::find(Finders(), finder) == Finders().end()) Finders().push_back(finder);
}

AsyncResult<std::vector<ScenePreload::Asset>> ScenePreload::Load() const {
  std::vector<Task<Asset>> loads;
  for (const Finder find : Finders()) find(Paths, loads);
  Engine::AsyncResult<std::vector<Asset>> loaded;
  const auto all = std::make_shared<std::vector<Task<Asset>>>(std::move(loads));
  Start(World::GlobalOwner(), [all, loaded, templates = Templates]() -> Task<> {
    // Missing assets don't prevent the scene from opening; they are reported when its nodes are created.
    auto things = co_await Try(All(std::move(*all)));
    if (!things) things.Value.emplace();
    co_await MakeTemplates(templates, *things);
    loaded(std::move(*things));
  });
  return loaded;
}

}  // namespace Engine
