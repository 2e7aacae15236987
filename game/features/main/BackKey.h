#pragma once

namespace Halvo {

/// The back key of a phone, and Escape.
class BackKey {
 public:
  /// Does what the player would do to get back: presses the button that leaves a page, closes what lies in front, says
  /// no to a question, or that a message has been read. It never decides anything. False if no finger could reach one.
  static bool GoBack();
  /// Something lies over the garden that can't be left just now, or only by a choice.
  static bool IsGardenCovered();
};

}  // namespace Halvo
