#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/BalloonTurn.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Balloon that explains the control at which it points, for example why that is locked.
class YRBalloon final : public BaseUIComponent {
 public:
  /// Creates a balloon on a control. With `isLock` it shows a key.
  static YRBalloon& AttachTo(BaseUIComponent& control, std::string_view direction, bool isLock);
  bool IsUseable() const { return _isUseable; }
  void SetUseable(bool val) { _isUseable = val; }
  /// `direction`: side at which it points, "right", "left" or "up". The balloon stays invisible until it is shown.
  void Initialize(std::string_view direction = "right");
  /// The balloon grows with the text.
  void SetText(std::string text);
  void SetTextColor(uint32_t color) { _text->SetColor(color); }
  void SetLockIcon(bool on);
  /// For a balloon that answers a touch: others give way to it, and it disappears after three seconds.
  void SetAutoHide(bool on) { _isAutoHide = on; }
  /// For a balloon that appears by itself: it waits until no other balloon is visible, and disappears after eight
  /// seconds, or after three if others wait.
  void SetTakesTurns(bool on) { _takesTurns = on; }
  void ShowUIMotion(bool doMotion = true, float delay = 0);
  void HideUIMotion(bool doMotion = true);
  void Clean();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _anchorObject, _background, _backgroundUpHalfLeft, _keyIcon, _text, _upBalloon);
  }

 private:
  void FadeIn(float delay);
  void FadeOut(float delay);
  GraphicGroup& CanvasGroup() const { return *_anchorObject->Host().Get<GraphicGroup>(); }

  WeakRef<BaseUIComponent> _anchorObject;
  WeakRef<YRImage> _background, _backgroundUpHalfLeft, _keyIcon;
  WeakRef<YRText> _text;
  SpriteRef _upBalloon;
  std::string _directionKey;
  Vec2 _movePosition;  // position where its movement begins
  bool _isUseable = true, _isAutoHide = false, _takesTurns = false;
  ScopedSubscription _waitToHide;
  BalloonTurn _turn;
};

}  // namespace Halvo
