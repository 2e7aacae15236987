#pragma once
#include "engine/motion/Motion.h"
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// How fast it turns, in turns per second.
using LoadingIndicatorSpeedRpsReactiveProperty = ObservableValue<float>;

/// A small picture that turns where something in the area still loads.
class LoadingIndicatorBehaviour final : public Component {
 public:
  static constexpr float DefaultRotationRps = 1.7f;

  LoadingIndicatorSpeedRpsReactiveProperty RotationSpeedRps{DefaultRotationRps};

  /// Who asks for one places it and destroys it.
  static LoadingIndicatorBehaviour& Create();
  void StartLoading();
  void KillLoading();
  void RestartLoading();

  void OnWake() override;

 private:
  void OnRpsChanged(float rps);
  float _rotationDuration = 1 / DefaultRotationRps;
  Tween _rotation;
};

}  // namespace Halvo
