#pragma once
#include <set>

#include "engine/scene/Layout.h"

namespace Engine {

/// Loads a scene's layout, its templates and the assets that they name before the scene opens. Assets load in the
/// background, and templates are created over several frames, so that opening the scene doesn't cause a stall.
struct ScenePreload {
  using Asset = std::shared_ptr<void>;
  /// Function that adds tasks to load the assets with these paths. Engine folders register one for each type that loads
  /// slowly.
  using Finder = void (*)(const std::set<std::string>& paths, std::vector<Task<Asset>>& loads);

  std::shared_ptr<const LayoutFile> File;
  std::set<std::string> Paths;         // all asset paths in the layout and its templates, such as "ui/coin"
  std::vector<std::string> Templates;  // names of templates, each before the templates that it uses

  /// Reads the layout and its templates. Thread-safe. Throws a LayoutError if the layout is missing or damaged.
  static ScenePreload Of(const std::string& layout);
  static void AddFinder(Finder finder);
  /// Loads the assets and templates. Keep the result until the scene's nodes exist, so that nothing is unloaded again.
  Engine::AsyncResult<std::vector<Asset>> Load() const;
};

}  // namespace Engine
