#pragma once
// Finds out what can be touched and read, for tests and for playing without a display.
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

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

/// Returns all visible text below the node, in one line.
inline std::string VisibleText(const Node& node) {
  std::string words;
  for (auto* const text : node.FindAllInSubtree<Text>(false)) {
    if (!text->Get().empty()) words += (words.empty() ? "" : " ") + text->Get();
  }
  std::ranges::replace(words, '\n', ' ');
  return words;
}

}  // namespace Engine
