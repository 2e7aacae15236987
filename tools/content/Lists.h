#pragma once
#include <string>

namespace Content {

/// Writes lists of all files on the content host, with which clients find out what has changed. Call it after all other
/// files were made.
void MakeLists(const std::string& host);

}  // namespace Content
