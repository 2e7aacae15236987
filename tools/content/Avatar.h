#pragma once
#include <string>

namespace Content {

/// Makes the sheets of which people and what they wear are put together, from the drawings in "world/avatar" of the
/// assets: those that the content host serves.
void MakeAvatars(const std::string& assets, const std::string& host);
/// Those that ship with the client: tools, and what a person needs at least.
void MakeShippedAvatars(const std::string& assets, const std::string& client);

}  // namespace Content
