#include "sandbox/DataLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/MoveAsideUnreadable.h"

namespace Sandbox {

static constexpr const char* CONTENT = ".content";

static int Open(const std::string& file) {
  Files::MoveAsideUnreadable(file);
  return open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
}

DataLock::DataLock(Options& options)
    : _path(options.Data + "/port"), _contentVersion(Host::ContentVersion(options)), _file(Open(_path)) {
  int taken = 0;
  constexpr int A_WHILE = 20;  // tenths of a second; a server writes down its port soon after its start
  for (int tries = 0; flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; usleep(100'000)) {
    const auto port = ParseNumber<int>(Files::Read(_path).value_or(""));
    if (!port && ++tries == A_WHILE) {
      Engine::Log::Warning("another server uses this data but doesn't tell its port; waiting until it ends");
    }
    if (!port || *port == taken) continue;
    taken = *port;
    const std::string found = "another server uses this data, on port " + std::to_string(taken);
    Engine::Log::Info(found +
                      (options.Settings.empty() ? "; waiting until it ends" : "; the game connects to that one"));
    if (options.Settings.empty()) continue;
    const std::string version = Files::Read(_path + CONTENT).value_or(_contentVersion);
    Files::Write(options.Settings, Host::ClientSettings(options, Identity::Load(options.Data), taken, version));
  }
  WritePort("");
  if (options.Port == 0) options.Port = taken;
}

DataLock::~DataLock() { close(_file); }

void DataLock::WritePort(const std::string& port) {
  if (!port.empty()) Files::Write(_path + CONTENT, _contentVersion);
  if (ftruncate(_file, 0) != 0 || pwrite(_file, port.data(), port.size(), 0) != ssize_t(port.size())) {
    Engine::Log::Warning("other servers won't find this one");
  }
}

}  // namespace Sandbox
