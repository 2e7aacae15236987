#pragma once
#include "engine/scene/Node.h"

namespace Engine {

/// Destroyed objects whose memory is freed at the end of the frame.
struct PendingDestruction {
  std::unique_ptr<TeardownScope> scope = std::make_unique<TeardownScope>();
  std::unique_ptr<Owner> what;  // a scene, a node with its descendants, or one component
  std::vector<Component*> components;
  std::vector<Node*> nodes;
};

/// Global state for calling the hooks of components.
struct HookState {
  static inline Component* waking = nullptr;     // component whose OnWake is running
  static inline uint64_t lastCreationIndex = 0;  // creation index of the newest component
  static inline uint64_t changes = 0;            // number of changes to the tree so far
  static inline std::vector<Component*> starting;
};

}  // namespace Engine
