#include "game/framework/YRCanvas.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRCanvas::OnWake() {
  if (!_canvas) _canvas = Host().Get<Engine::Canvas>();
  if (_safeAreaContainer) return;
  Node& area = Node::Create("SafeArea", &_canvas->Host());
  area.Rectangle().SetAnchors({0, 0}, {1, 1});
  _safeAreaContainer = area.Add<BaseUIComponent>();
}

void YRCanvas::AdjustSafeArea() {
  using View = ViewConfiguration;
  const Vec2 min{View::SafeAreaLeft(), View::SafeAreaBottom()}, max{View::SafeAreaRight(), View::SafeAreaTop()};
  _safeAreaContainer->UIRect().SetOffsets(min, -max);
  _canvas->SetReference(View::BaseReferenceResolution + min + max);
}

REGISTER_COMPONENT(YRCanvas);

}  // namespace Halvo
