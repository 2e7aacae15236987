#pragma once
#include "tools/content/SampleWorld.h"

namespace Content {

/// Makes portraits of the computer players, who can't take photos themselves. Uses the sheets that the host already
/// has.
void MakePortraits(const SampleWorld& world, const std::string& host);

}  // namespace Content
