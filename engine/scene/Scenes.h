#pragma once
#include "engine/scene/World.h"

namespace Engine {

/// Opens and closes scenes. Several can be open, and load, at the same time.
class Scenes {
 public:
  /// Reads a scene's layout and templates before it is opened. `progress` gets values from 0 to 1.
  static Task<> Prepare(std::string name, Callback<void(float)> progress = nullptr);
  /// Returns whether there is a layout with this name.
  static bool Has(const std::string& name);
  /// Opens a scene. When the awaiting task continues, OnStart of all active components has run. Throws a LayoutError if
  /// the layout is invalid.
  static Task<WeakRef<Scene>> Load(std::string name);
  /// Closes a scene at the end of this frame. The task ends in the next frame.
  static Task<> Unload(WeakRef<Scene> scene);
  static std::vector<WeakRef<Scene>> All();
};

}  // namespace Engine
