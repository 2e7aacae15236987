#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/BalloonTurn.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Balloon beside an icon that hides after some seconds. It moves along with the icon.
class WaitBalloon final : public BaseUIComponent {
 public:
  void SetText(std::string text) { _text->SetText(std::move(text)); }
  void ShowUIMotion(float delay, double seconds);
  /// Shows the balloon at once, because the icon was clicked.
  void ShowNow();
  void HideUIMotion(bool doMotion);
  /// Returns whether the balloon is shown and will hide by itself.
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
