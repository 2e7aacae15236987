#pragma once
#include "sandbox/Host.h"

namespace Sandbox {

/// The lock on the data folder. Who plays with the same data shall meet, so one server serves them all. One that is
/// started beside it tells its client where that is, and goes on in its place once it ends.
class DataLock {
 public:
  /// Waits until the data is free.
  explicit DataLock(Options& options);
  DataLock(const DataLock&) = delete;
  ~DataLock();
  /// Where the server listens, and beside it which content is there.
  void Tell(const std::string& port);

 private:
  const std::string _path, _contentVersion;
  const int _file;  // locked while this lives
};

}  // namespace Sandbox
