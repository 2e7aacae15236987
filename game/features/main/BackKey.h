#pragma once

namespace Halvo {

/// The back key of a phone, and Escape.
class BackKey {
 public:
  /// Does what the player would do to get back: presses the button that leaves a page, or closes what lies in front.
  /// False if no finger could reach one.
  static bool GoBack();
  /// Something lies over the garden: it may only tell something, or it can't be left just now.
  static bool IsInScreen();
  /// Presses the button that decides, like OK, if there is but one.
  static void GiveOnlyAnswer();
};

}  // namespace Halvo
