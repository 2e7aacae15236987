#include "game/framework/YRCanvas.h"

#include "engine/scene/Kinds.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRCanvas::AdjustSafeArea() {
  using View = ViewConfiguration;
  const Vec2 min{View::SafeAreaLeft(), View::SafeAreaBottom()}, max{View::SafeAreaRight(), View::SafeAreaTop()};
  _safeAreaContainer->UIRect().SetOffsets(min, -max);
  _canvas->SetReference(View::BaseReferenceResolution + min + max);
}

LAYOUT_KIND(YRCanvas);

}  // namespace Halvo
