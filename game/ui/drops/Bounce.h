#pragma once
#include "engine/scene/Node.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Lets a counter swell for a moment when something lands in it. It may land often.
class Bounce final : public Component {
 public:
  static void Start(Node& node);
  void OnUpdate(float dt) override;

 private:
  float _time = 1;  // seconds; at rest
};

}  // namespace Halvo
