#pragma once
// Finds out what can be touched, for tests and for playing without a display.
#include "engine/ui/Pointer.h"

namespace Engine {

/// Returns the node that handles touches on this node: itself, an ancestor or null.
inline const Node* FindTouchTarget(const Node* node) {
  for (; node; node = node->Parent()) {
    for (auto& component : node->Components()) {
      const auto* const listener = dynamic_cast<const PointerListener*>(component.get());
      if (listener && listener->HandledEvents() & (PointerListener::Click | PointerListener::Down)) return node;
    }
  }
  return nullptr;
}

}  // namespace Engine
