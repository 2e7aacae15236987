#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// A canvas of a scene with a container that excludes notch and round corners. The container is created if the layout
/// has none.
class YRCanvas final : public Component {
 public:
  Engine::Canvas& Canvas() const { return *_canvas; }
  BaseUIComponent& SafeAreaContainer() const { return *_safeAreaContainer; }
  void Initialize() { AdjustSafeArea(); }
  /// Enlarges the canvas by the covered margins, so that the container keeps the reference size.
  void AdjustSafeArea();

  void Describe(auto& field) {
    field("canvas", _canvas, Optional);
    field("safeArea", _safeAreaContainer, Optional);
  }
  void OnWake() override;

 private:
  WeakRef<Engine::Canvas> _canvas;
  WeakRef<BaseUIComponent> _safeAreaContainer;
};

}  // namespace Halvo
