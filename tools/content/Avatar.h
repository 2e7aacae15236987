#pragma once
#include <string>

namespace Content {

/// Makes the sheets of which people and what they wear are put together, from the drawings in "world/avatar" of the
/// assets: those that the content host serves, and the tools that ship with the client.
void MakeAvatars(const std::string& assets, const std::string& host, const std::string& client);

}  // namespace Content
