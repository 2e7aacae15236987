#pragma once
#include "engine/scene/Node.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Enlarges a counter for a moment when an icon lands in it. Can be started again at any time.
class Bounce final : public Component {
 public:
  static void Start(Node& node);
  void OnUpdate(float dt) override;

 private:
  float _time = 1;  // seconds since the start; the initial value means that it isn't running
};

}  // namespace Halvo
