#pragma once
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

class ComponentRegistry;

/// Registers the components of this folder for layouts, and turns the window's events into input.
void RegisterUiTypes(ComponentRegistry& kinds);

/// Hit tests and coordinates.
class Ui {
 public:
  /// Returns whether the finger is on a graphic that catches touches. Still true in the frame in which it is lifted.
  static bool IsPointerOver(int finger);
  /// Returns whether the finger's press can be a click, see PointerDispatcher::MayClick().
  static bool MayClick(int finger);
  /// Returns whether the finger's press quickly repeats the last click at the same place.
  static bool IsRepeat(int finger);
  /// Returns the nodes of all graphics that catch touches at this screen pixel, front to back.
  static std::vector<Node*> GraphicsAt(Vec2 screen);
  /// Returns the nodes of all active HitShape components at a point of the world, front to back.
  static std::vector<Node*> ShapesAt(Vec2 world);
  /// Returns whether a finger was put down outside of this tree in this frame, which closes menus. Quick second presses
  /// of a double click don't count.
  static bool IsTouchedOutside(const Node& tree);
  /// Converts a screen pixel to the plane of a node on a canvas. ToScreen() does the reverse.
  static Vec2 FromScreen(const Node& node, Vec2 screen);
  static Vec2 ToScreen(const Node& node, Vec2 place);
  /// Returns all visible words of a tree in one line.
  static std::string VisibleText(const Node& tree);
};

}  // namespace Engine
