#pragma once
#include <string>

namespace Engine::Files {

/// If `file` exists but can't be read, for example because it is a folder, renames it to FILE.damaged. Otherwise a
/// program that needs the file could never start again.
void MoveAsideUnreadable(const std::string& file);

}  // namespace Engine::Files
