#pragma once
#include "sandbox/Host.h"

namespace Sandbox {

/// Who plays with the same data shall meet, so one server serves them all. One that is started beside it tells its
/// client where that is, and goes on in its place once it ends.
class Place {
 public:
  /// Waits until the data is free.
  explicit Place(Options& options);
  Place(const Place&) = delete;
  ~Place();
  /// Where the server listens.
  void Tell(const std::string& port);

 private:
  const std::string _path;
  const int _file;  // locked while this lives
};

}  // namespace Sandbox
