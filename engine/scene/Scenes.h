#pragma once
#include "engine/scene/World.h"

namespace Engine {

/// Scenes come from layouts and lie beside each other. Several may load at once.
class Scenes {
 public:
  /// Reads its files ahead. The progress goes from 0 to 1.
  static Task<> Prepare(std::string name, Callback<void(float)> progress = nullptr);
  /// Whether there is a layout for it.
  static bool Has(const std::string& name);
  /// When the awaiting flow goes on, all its components have woken and started. A broken layout throws a LayoutError.
  static Task<WeakRef<Scene>> Load(std::string name);
  /// Its destroy hooks run at the end of this frame. Ends in the next one.
  static Task<> Unload(WeakRef<Scene> scene);
  static std::vector<WeakRef<Scene>> All();
};

}  // namespace Engine
