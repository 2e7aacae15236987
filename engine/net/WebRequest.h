#pragma once
// Web requests. They run on a thread of their own, and their results arrive on the main thread.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/async/AsyncResult.h"
#include "engine/base/Values.h"

namespace Engine {

struct WebReply {
  int Status = 0;  // 0: there was no reply
  std::vector<std::pair<std::string, std::string>> Headers;
  Bytes Body;         // empty if it was written to a file
  std::string Error;  // reason for a failure; empty after success
  // No complete reply was received: network, certificate or disk error. False if the server has answered with an error.
  bool Failed = false;
  bool DiskFull = false;
  /// The server's certificate has expired or isn't valid yet. Mostly this device's clock is wrong.
  bool HasCertificateDateError = false;

  /// Returns a header's value, or null. Ignores upper and lower case.
  const std::string* Header(std::string_view name) const;
};

/// A web request. Copies refer to the same request. It is aborted when the last copy is destroyed.
class WebRequest {
 public:
  /// Throws std::invalid_argument if the method isn't valid.
  WebRequest(std::string method, std::string url);

  /// Throws std::invalid_argument if the name or value isn't valid.
  static void CheckHeader(const std::string& name, const std::string& value);
  /// Adds a header. Headers are sent in the order in which they were added, and may have the same name.
  void Header(const std::string& name, const std::string& value);
  void Body(Bytes body);
  /// Writes the body of a successful reply to a file, which is created or replaced only once it is complete.
  void ToFile(std::string path);
  /// Sets the maximum size of a reply that is kept in memory.
  void Limit(size_t bytes);
  /// Opens a connection for this request alone. Use it after a failure, since the known connections may be dead.
  void UseNewConnection();

  /// Sends the request. The result fails with a CancelledError if the request is aborted. All other errors are in the
  /// reply.
  AsyncResult<WebReply> Send();
  void Abort();

  /// Returns how many bytes of the reply's body have arrived.
  int64_t Received() const;
  float Progress() const;  // 0 to 1

 private:
  class Transfer;
  friend class WebWorker;
  Transfer& Unsent();
  std::shared_ptr<Transfer> _transfer;
};

}  // namespace Engine
