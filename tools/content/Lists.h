#pragma once
#include <string>

namespace Content {

/// Writes lists of all files on the content host, with which clients find out what has changed. Call it after all
/// others.
void MakeLists(const std::string& host);

}  // namespace Content
