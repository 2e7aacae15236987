#pragma once
#include <string>

namespace Content {

/// Makes the sheets of avatars and their clothes for the content host, from the drawings in "world/avatar".
void MakeAvatars(const std::string& assets, const std::string& host);
/// Makes the sheets that ship with the client: tools, and the minimum for drawing any avatar.
void MakeShippedAvatars(const std::string& assets, const std::string& client);

}  // namespace Content
