#include "sandbox/records/Player.h"

namespace Sandbox {

bool Player::Wears(std::string_view code) const {
  if (!Body) return false;
  return std::ranges::find(Body->Item, code) != Body->Item.end() ||
         (Body->Faceparts && Body->Faceparts->Contains(std::string(code)));
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Player)
