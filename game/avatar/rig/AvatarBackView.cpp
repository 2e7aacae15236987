#include "game/avatar/rig/AvatarBackView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void AvatarBackView::OnWake() {
  _directionPrefix = "b";
  SetPoseLayers({"b_body", "b_bodyOutFront", "b_bodyOutBack", "b_allbodyOutBack", "b_rightArmUpper", "b_leftLeg",
                 "b_rightLeg", "b_backHair", "b_leftHandOutFront", "b_leftHandOutBack"});
  AvatarBaseView::OnWake();
}

REGISTER_COMPONENT(AvatarBackView);

}  // namespace Halvo
