#pragma once

namespace Halvo {

/// The back key of a phone, and Escape.
class BackKey {
 public:
  /// Does what the player would do to get back: presses the button that leaves a page, or closes what lies in front.
  /// False if no finger could reach one.
  static bool GoBack();
};

}  // namespace Halvo
