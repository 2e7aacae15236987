#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Rules for which clothes can be worn together.
class Outfit {
 public:
  /// The limit that a further piece would exceed.
  enum class Limit { None, Head, Effect, Other, HandFix };

  static bool IsFacepart(std::string_view code) { return code.starts_with("faceparts"); }
  static bool Wears(const BodyData& body, const std::string& code);
  static bool IsEmpty(const BodyData& body);
  /// Returns the limit that prevents wearing this as well, or None.
  static Limit LimitOf(const BodyData& body, const std::string& code);
  /// Puts a piece on and takes off those that it replaces.
  static void PutOn(AvatarData& avatar, const std::string& code);
  static void TakeOff(BodyData& body, const std::string& code);
  static void TakeOffAll(BodyData& body);
  /// Puts a piece on, or takes it off if it is worn. Returns the limit that prevented it, or None.
  static Limit Toggle(AvatarData& avatar, const std::string& code);
};

}  // namespace Halvo
