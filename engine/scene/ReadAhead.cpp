#include "engine/scene/ReadAhead.h"

#include "engine/base/Files.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::vector<ReadAhead::Finder>& Finders() {
  static std::vector<ReadAhead::Finder> finders;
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

}  // namespace

ReadAhead ReadAhead::Of(const std::string& layout) {
  ReadAhead ahead{LayoutFile::Read(layout), {}};
  std::vector<std::shared_ptr<const LayoutFile>> files{ahead.File};
  while (!files.empty()) {
    std::set<std::string> named;
    AddPaths(std::exchange(files.back(), {})->Root, named);
    files.pop_back();
    for (auto& path : named) {
      if (!ahead.Paths.insert(path).second || !Files::SafeName(path)) continue;
      auto text = Resources::Read("layouts/" + path + ".xml");  // any field may name a template
      if (!text) continue;
      try {
        files.push_back(LayoutFile::Parse(path, std::move(*text)));
      } catch (const LayoutError&) {}  // whoever makes its nodes tells it
    }
  }
  return ahead;
}

void ReadAhead::Join(Finder finder) {
  if (std::ranges::find(Finders(), finder) == Finders().end()) Finders().push_back(finder);
}

Load<std::vector<ReadAhead::Thing>> ReadAhead::Load() const {
  std::vector<Task<Thing>> loads;
  for (const Finder find : Finders()) find(Paths, loads);
  Engine::Load<std::vector<Thing>> loaded;
  const auto all = std::make_shared<std::vector<Task<Thing>>>(std::move(loads));
  Start(World::Root(), [all, loaded]() -> Task<> { loaded(co_await All(std::move(*all))); });
  return loaded;
}

}  // namespace Engine
