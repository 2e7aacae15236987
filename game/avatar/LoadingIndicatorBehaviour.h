#pragma once
#include "engine/motion/Motion.h"
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Rotations per second.
using LoadingIndicatorSpeedRpsReactiveProperty = ObservableValue<float>;

/// Rotating icon for objects in the area that are still loading.
class LoadingIndicatorBehaviour final : public Component {
 public:
  static constexpr float DefaultRotationRps = 1.7f;

  LoadingIndicatorSpeedRpsReactiveProperty RotationSpeedRps{DefaultRotationRps};

  /// Creates an icon, which the caller places and destroys.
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
