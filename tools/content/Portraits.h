#pragma once
#include "tools/content/SampleWorld.h"

namespace Content {

/// Pictures of the neighbours, who can't take their own: put together from the sheets that the host has by now.
void MakePortraits(const SampleWorld& world, const std::string& host);

}  // namespace Content
