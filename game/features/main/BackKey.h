#pragma once

namespace Halvo {

/// The back key of a phone, and Escape.
class BackKey {
 public:
  /// Does what the player would do to get back: presses the button that leaves a page, or closes what lies in front.
  /// False if no finger could reach one.
  static bool GoBack();
  /// A screen lies over the garden that can't be left just now: it is being prepared, or saves something.
  static bool IsInScreen();
};

}  // namespace Halvo
