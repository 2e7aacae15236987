#pragma once
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// One canvas of a scene, with a container that no notch covers. Where the layout has none, it makes one.
class YRCanvas final : public Component {
 public:
  Engine::Canvas& Canvas() const { return *_canvas; }
  BaseUIComponent& SafeAreaContainer() const { return *_safeAreaContainer; }
  void Initialize() { AdjustSafeArea(); }
  /// The container keeps the reference size; the canvas grows around it.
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
