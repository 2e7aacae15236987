#pragma once
#include "engine/data/Assets.h"

namespace Halvo {

/// While one exists, loading assets may take a larger part of each frame. Use it while a loading screen is shown.
struct HighPriorityLoading {
  HighPriorityLoading() { Assets::HighPriority(true); }
  ~HighPriorityLoading() { Assets::HighPriority(false); }
  HighPriorityLoading(const HighPriorityLoading&) = delete;
};

}  // namespace Halvo
