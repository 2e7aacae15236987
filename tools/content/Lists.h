#pragma once
#include <string>

namespace Content {

/// What the host says about its files, so that clients know which have changed. Comes last.
void MakeLists(const std::string& host);

}  // namespace Content
