#pragma once
#include "engine/scene/Node.h"

namespace Engine {

/// Something destroyed, until its memory goes at the end of the frame.
struct Departure {
  std::unique_ptr<TeardownScope> farewell = std::make_unique<TeardownScope>();
  std::unique_ptr<Owner> what;  // a scene, a node with all below it, or one component
  std::vector<Component*> components;
  std::vector<Node*> nodes;
};

/// What the hooks of nodes and components share with the frame.
struct Hooks {
  static inline Component* waking = nullptr;  // whose wake hook is running
  static inline uint64_t age = 0;
  static inline uint64_t changes = 0;  // of the tree
  static inline std::vector<Component*> starting;
};

}  // namespace Engine
