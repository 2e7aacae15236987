#pragma once
#include "sandbox/Host.h"

namespace Sandbox {

/// Lock on the data folder. Players with the same data are to meet, so a single server serves them all. A second server
/// tells its client the address of the first, waits until the first has ended, and then takes over.
class DataLock {
 public:
  /// Waits until no other server uses the data.
  explicit DataLock(Options& options);
  DataLock(const DataLock&) = delete;
  ~DataLock();
  /// Writes down this server's port and content version for other servers.
  void WritePort(const std::string& port);

 private:
  const std::string _path, _contentVersion;
  const int _file;  // file that is locked while this object exists
};

}  // namespace Sandbox
