#include "game/ui/toolkit/VeskScrollBehaviour.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

VeskScrollBehaviour& VeskScrollBehaviour::SetScrollBarColor(Colour bar, Colour handle) {
  for (auto& track : {_horizontalScrollBar, _verticalScrollBar}) track->Host().Get<Image>()->Tint = bar;
  for (auto& thumb : {_handleHorizontalComponent, _handleVerticalComponent}) thumb->Tint = handle;
  return *this;
}

REGISTER_COMPONENT(VeskScrollBehaviour);

}  // namespace Halvo
