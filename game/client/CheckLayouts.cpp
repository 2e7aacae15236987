#include "game/client/CheckLayouts.h"

#include <cstdio>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/scene/Kinds.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"

using namespace Engine;

/// Those of the film editor name components that only its own build has.
static bool IsForEditor(const std::string& name) { return name == "FilmEditor" || name.starts_with("film/"); }

int CheckLayouts() {
  namespace fs = std::filesystem;
  const fs::path folder = Resources::Root() + "/layouts";
  int checked = 0, faults = 0;
  const auto listening = Log::Listen([&](const LogEntry& entry) { faults += entry.Level == LogLevel::Error; });
  for (auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".xml") continue;
    const std::string name = fs::relative(entry.path(), folder).replace_extension().string();
    if (IsForEditor(name) && !Kinds::All().Find("CinemaCreator")) continue;
    ++checked;
    try {
      const auto file = LayoutFile::Read(name);
      if (file->Root.Name == "template") Template::Load(name);
      else Build(*file, Scene(name).Top());
    } catch (const std::exception& e) {
      std::printf("%s\n", e.what());
      ++faults;
    }
  }
  std::printf("%d layouts, %d faults\n", checked, faults);
  return faults;
}
