#pragma once

namespace Halvo {

/// Handles the back key of a phone, and Escape.
class BackKey {
 public:
  /// Presses the button that leaves the current page, closes the front window, declines a question or confirms a
  /// message. It never accepts anything. Returns false if there is no such button.
  static bool GoBack();
  /// Returns whether something covers the garden that can't be closed now, or only by a decision.
  static bool IsGardenCovered();
  /// Returns whether the title or a system window, such as the one for a lost connection, covers the garden.
  static bool IsSystemInFront();
};

}  // namespace Halvo
