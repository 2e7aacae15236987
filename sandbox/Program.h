#pragma once
// Runs the server as a separate process, for tests.
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>
#include <thread>

#include "engine/base/Files.h"

namespace Sandbox {

/// A server process. The destructor kills it without a warning.
class Program {
 public:
  /// Starts the program `file` with its data in `folder` and more command-line options. Clients find it by Settings().
  /// Without `hasLog`, its standard error is closed.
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
  /// Stops the process until Resume(). Messages that arrive meanwhile are handled after that.
  void Pause() const { kill(_id, SIGSTOP); }
  void Resume() const { kill(_id, SIGCONT); }
  std::string Settings() const { return _folder + "/client.json"; }

 private:
  const std::string _folder;
  pid_t _id = 0;
};

}  // namespace Sandbox
