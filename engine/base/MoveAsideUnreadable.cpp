#include "engine/base/MoveAsideUnreadable.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine::Files {

void MoveAsideUnreadable(const std::string& file) {
  try {
    ReadOrThrow(file);
  } catch (const FileError& e) {
    const std::string damaged = file + ".damaged";
    Log::Error(std::string(e.what()) + ". It was renamed to " + damaged);
    Remove(damaged);
    Move(file, damaged);
  }
}

}  // namespace Engine::Files
