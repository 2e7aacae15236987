#include "game/ui/toolkit/VeskScrollBehaviour.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

VeskScrollBehaviour& VeskScrollBehaviour::SetScrollBarColor(Colour bar, Colour handle) {
  for (auto& track : {_horizontalScrollBar, _verticalScrollBar}) track->Host().Get<Image>()->Tint = bar;
  for (auto& thumb : {_handleHorizontalComponent, _handleVerticalComponent}) thumb->Tint = handle;
  return *this;
}

LAYOUT_KIND(VeskScrollBehaviour);

}  // namespace Halvo
