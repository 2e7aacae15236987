#include "game/client/CheckLayouts.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"

using namespace Engine;

/// Layouts of the film editor name components that exist only in builds with the editor.
static bool IsForEditor(const std::string& name) { return name == "FilmEditor" || name.starts_with("film/"); }

/// Reports pictures with borders that are drawn without slicing in other proportions, since that distorts their
/// corners.
static void ReportStretched(const std::string& layout, const Node& top) {
  constexpr float SEEN = 1.1f;
  for (const auto* const image : top.FindAllInSubtree<Image>()) {
    const SpriteRef& picture = image->Picture;
    if (!picture || picture->Border == Margins() || image->Draw.Mode != Fill::Simple || image->KeepAspect) continue;
    const Vec2 shown = image->Area().Size(), drawn = picture->Pixels.Size();
    if (shown.x <= 0 || shown.y <= 0) continue;  // templates without a size get it where they are used
    const float wider = shown.x * drawn.y / (shown.y * drawn.x);
    if (std::max(wider, 1 / wider) < SEEN) continue;
    Log::Error(layout + ": " + image->Host().DebugName() + " stretches the corners of " + picture->Name +
               ": draw=\"sliced\" is missing");
  }
}

int CheckLayouts() {
  namespace fs = std::filesystem;
  const fs::path folder = Resources::Root() + "/layouts";
  int checked = 0, faults = 0;
  const auto listening = Log::Listen([&](const LogEntry& entry) { faults += entry.Level == LogLevel::Error; });
  for (auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".xml") continue;
    const std::string name = fs::relative(entry.path(), folder).replace_extension().string();
    if (IsForEditor(name) && !ComponentRegistry::Instance().Find("CinemaCreator")) continue;
    ++checked;
    try {
      const auto file = LayoutFile::Read(name);
      if (file->Root.Name == "template") {
        ReportStretched(name, Template::Load(name)->Original());
      } else {
        Scene scene(name);
        Build(*file, scene.Top());
        ReportStretched(name, scene.Top());
      }
    } catch (const std::exception& e) {
      std::printf("%s\n", e.what());
      ++faults;
    }
  }
  std::printf("%d layouts, %d errors\n", checked, faults);
  return faults;
}
