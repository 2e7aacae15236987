#pragma once
#include <string>

namespace Engine::Files {

/// If something stands in a file's place that can't be read, such as a folder, it moves aside and FILE.damaged keeps
/// it: else a program that needs the file could never start again.
void MoveAsideUnreadable(const std::string& file);

}  // namespace Engine::Files
