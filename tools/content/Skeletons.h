#pragma once
#include <string>

namespace Content {

/// Makes the bundles of people of the town and of what avatars wear around themselves: each folder with a
/// "skeleton.json" is one, its drawings are the atlas.
void MakeSkeletons(const std::string& assets, const std::string& host);

}  // namespace Content
