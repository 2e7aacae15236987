#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/BalloonTurn.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Explains the control that it points at, perhaps why that is locked.
class YRBalloon final : public BaseUIComponent {
 public:
  /// One of that control, with a key if it tells why that is locked.
  static YRBalloon& AttachTo(BaseUIComponent& control, std::string_view direction, bool isLock);
  bool IsUseable() const { return _isUseable; }
  void SetUseable(bool val) { _isUseable = val; }
  /// Where it points: "right", "left" or "up". It is invisible until it is shown.
  void Initialize(std::string_view direction = "right");
  /// Its body grows with the text.
  void SetText(std::string text);
  void SetTextColor(uint32_t color) { _text->SetColor(color); }
  void SetLockIcon(bool on);
  /// It goes by itself after a while.
  void SetAutoHide(bool on) { _isAutoHide = on; }
  /// It comes by itself, so it waits for its turn, and makes room once others wait.
  void SetTakesTurns(bool on) { _takesTurns = on; }
  void ShowUIMotion(bool doMotion = true, float delay = 0);
  void HideUIMotion(bool doMotion = true);
  void Clean();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _anchorObject, _background, _backgroundUpHalfLeft, _keyIcon, _text, _upBalloon);
  }

 private:
  void Come(float delay);
  void Leave(float delay);
  GraphicGroup& CanvasGroup() const { return *_anchorObject->Host().Get<GraphicGroup>(); }

  WeakRef<BaseUIComponent> _anchorObject;
  WeakRef<YRImage> _background, _backgroundUpHalfLeft, _keyIcon;
  WeakRef<YRText> _text;
  SpriteRef _upBalloon;
  std::string _directionKey;
  Vec2 _movePosition;  // where it comes from
  bool _isUseable = true, _isAutoHide = false, _takesTurns = false;
  ScopedSubscription _makingRoom;
  BalloonTurn _turn;
};

}  // namespace Halvo
