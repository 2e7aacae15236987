#pragma once
#include "engine/data/Assets.h"

namespace Halvo {

/// Loading may take more of each frame as long as this lives: the player waits for it.
struct HighPriorityLoading {
  HighPriorityLoading() { Assets::HighPriority(true); }
  ~HighPriorityLoading() { Assets::HighPriority(false); }
  HighPriorityLoading(const HighPriorityLoading&) = delete;
};

}  // namespace Halvo
