#pragma once
#include <set>

#include "engine/scene/Layout.h"

namespace Engine {

/// The layout of a scene, and all that it and its templates may show. That is loaded beside the frames, and the
/// templates are made a few in each, so that none is felt when the scene opens.
struct ScenePreload {
  using Thing = std::shared_ptr<void>;
  /// Adds what these paths stand for. Each folder above joins with the kinds that take long.
  using Finder = void (*)(const std::set<std::string>& paths, std::vector<Task<Thing>>& loads);

  std::shared_ptr<const LayoutFile> File;
  std::set<std::string> Paths;         // "ui/coin"
  std::vector<std::string> Templates;  // among them; those that others are made of come later

  /// On any thread. Throws a LayoutError if there is no such layout, or a damaged one.
  static ScenePreload Of(const std::string& layout);
  static void AddFinder(Finder finder);
  /// To be held until the nodes are there.
  Engine::AsyncResult<std::vector<Thing>> Load() const;
};

}  // namespace Engine
