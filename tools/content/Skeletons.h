#pragma once
#include <string>

namespace Content {

/// Makes the bundles of the town's characters, and of effects around avatars. Each folder with a "skeleton.json"
/// becomes a bundle, with its drawings as the atlas.
void MakeSkeletons(const std::string& assets, const std::string& host);

}  // namespace Content
