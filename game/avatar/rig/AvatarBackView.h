#pragma once
#include "game/avatar/rig/AvatarBaseView.h"

namespace Halvo {

/// Back view of an avatar.
class AvatarBackView : public AvatarBaseView {
 public:
  void Sit() override { ShowVariants(_sitDic); }
  void Stand() override { ShowVariants(_standDic); }
  void OnWake() override;
};

}  // namespace Halvo
