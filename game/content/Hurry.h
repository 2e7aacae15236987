#pragma once
#include "engine/data/Assets.h"

namespace Halvo {

/// Loading may take more of each frame as long as this lives: the player waits for it.
struct Hurry {
  Hurry() { Assets::HighPriority(true); }
  ~Hurry() { Assets::HighPriority(false); }
  Hurry(const Hurry&) = delete;
};

}  // namespace Halvo
