#pragma once
// For tests: the server as a program of its own.
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>
#include <thread>

#include "engine/base/Files.h"

namespace Sandbox {

/// Serves until this goes, and then ends without a warning.
class Program {
 public:
  /// Its file, the folder where it keeps what it knows, and what it is told besides. Clients find it by Settings().
  /// Some start it without a place for its log.
  Program(const std::string& file, const std::string& folder, std::vector<std::string> options, bool hasLog = true)
      : _folder(folder) {
    Engine::Files::MakeFolder(folder);
    Engine::Files::Remove(Settings());
    options.insert(options.begin(), {file, "--data", folder, "--settings", Settings()});
    std::vector<char*> words;
    for (auto& word : options) words.push_back(word.data());
    words.push_back(nullptr);
    posix_spawn_file_actions_t before;
    posix_spawn_file_actions_init(&before);
    if (!hasLog) posix_spawn_file_actions_addclose(&before, STDERR_FILENO);
    const int fault = posix_spawn(&_id, file.c_str(), &before, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&before);
    if (fault != 0) throw std::runtime_error("cannot start " + file);
    for (int i = 0; i < 3000 && !Engine::Files::Exists(Settings()); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
  Program(const Program&) = delete;
  ~Program() {
    kill(_id, SIGKILL);
    waitpid(_id, nullptr, 0);
  }
  /// Stands still. What it is told meanwhile it hears when it goes on.
  void Freeze() const { kill(_id, SIGSTOP); }
  void GoOn() const { kill(_id, SIGCONT); }
  std::string Settings() const { return _folder + "/client.json"; }

 private:
  const std::string _folder;
  pid_t _id = 0;
};

}  // namespace Sandbox
