#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// What somebody wears, and what goes with it.
class Outfit {
 public:
  /// What there is too much of.
  enum class Limit { None, Head, Effect, Other, HandFix };

  static bool IsFacepart(std::string_view code) { return code.starts_with("faceparts"); }
  static bool Wears(const BodyData& body, const std::string& code);
  static bool IsEmpty(const BodyData& body);
  /// Whether this can be worn besides.
  static Limit LimitOf(const BodyData& body, const std::string& code);
  /// What it takes the place of comes off.
  static void PutOn(AvatarData& avatar, const std::string& code);
  static void TakeOff(BodyData& body, const std::string& code);
  static void TakeOffAll(BodyData& body);
  /// A tap on a piece. Nothing changes beyond a limit.
  static Limit Toggle(AvatarData& avatar, const std::string& code);
};

}  // namespace Halvo
