#include "engine/base/MoveAsideUnreadable.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine::Files {

void MoveAsideUnreadable(const std::string& file) {
  try {
    ReadOrThrow(file);
  } catch (const FileError& e) {
    const std::string aside = file + ".damaged";
    Log::Error(std::string(e.what()) + ". It lies in " + aside + " now");
    Remove(aside);
    Move(file, aside);
  }
}

}  // namespace Engine::Files
