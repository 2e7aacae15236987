#pragma once
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

class ComponentRegistry;

/// The components of this folder, for layouts; and from now on the window's events are input.
void RegisterUiTypes(ComponentRegistry& kinds);

/// What lies under a point.
class Ui {
 public:
  /// Whether the finger is on a graphic that catches touches, also in the frame in which it is lifted.
  static bool IsPointerOver(int finger);
  /// Returns whether the finger's press can be a click, see PointerDispatcher::MayClick().
  static bool MayClick(int finger);
  /// The nodes of all graphics that catch touches there, front to back. In screen pixels.
  static std::vector<Node*> GraphicsAt(Vec2 screen);
  /// The nodes of all active hit shapes at a point of the world, front to back.
  static std::vector<Node*> ShapesAt(Vec2 world);
  /// Returns whether a finger was put down outside of this tree in this frame, which closes menus. Quick second presses
  /// of a double click don't count.
  static bool IsTouchedOutside(const Node& tree);
  /// A point of the screen in the plane of a node below a canvas.
  static Vec2 FromScreen(const Node& node, Vec2 screen);
  static Vec2 ToScreen(const Node& node, Vec2 place);
  /// Returns all visible words of a tree in one line.
  static std::string VisibleText(const Node& tree);
};

}  // namespace Engine
