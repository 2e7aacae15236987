#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/BalloonTurn.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Says something beside a sign for a few seconds. It travels with its sign; what is seen of it slides by itself.
class WaitBalloon final : public BaseUIComponent {
 public:
  void SetText(std::string text) { _text->SetText(std::move(text)); }
  void ShowUIMotion(float delay, double seconds);
  /// At once, to somebody who has touched the sign.
  void ShowNow();
  void HideUIMotion(bool doMotion);
  /// It is seen, and goes by itself.
  bool WillAutoHide() const { return _hiding.Active(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _balloon, _text);
  }

 private:
  void Stop();
  void Come(double seconds);
  GraphicGroup& Alpha() const { return *_balloon->Host().Get<GraphicGroup>(); }

  WeakRef<BaseUIComponent> _balloon;
  WeakRef<YRText> _text;
  ScopedSubscription _hiding;
  BalloonTurn _turn;
};

}  // namespace Halvo
