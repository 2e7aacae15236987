#pragma once
#include "game/avatar/balloons/BalloonView.h"

namespace Halvo {

struct BalloonProperty;

/// Speech balloon of a character. In areas it is not a child of the character, so that it is drawn above everything.
/// The character then calls UpdatePosition() and UpdateScale() when it has changed.
class SpeechBalloon {
 public:
  WeakRef<BalloonView> View;  // null if the character has no balloon

  explicit operator bool() const { return bool(View); }
  BalloonView* operator->() const { return View.Get(); }

  /// Makes the balloon a sibling of the speaker.
  void Detach(const Node& speaker, bool worldPositionStays);
  bool IsDetached() const { return _isDetached; }
  // Only affect a detached balloon.
  void UpdatePosition(const Node& speaker) const;
  void UpdateScale(const Node& speaker) const;

  /// Font of films: "A-OTF-UDShinMGoPr6N-DeBold" is the rounded one, all others are the system font.
  void SetFont(std::string_view font) const;
  /// Applies shape, place and size of a film's balloon. The default place of the shape is multiplied by `unit`.
  void Customize(const BalloonProperty& property, const Node& speaker, float unit = 1);

 private:
  bool _isDetached = false;
  float _scale = 1;
  Vec2 _offset;  // offset from the speaker, in the speaker's units
};

}  // namespace Halvo
