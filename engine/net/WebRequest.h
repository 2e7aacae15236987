#pragma once
// Web requests. They run on a thread of their own, and their replies arrive with the other news of a frame.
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
  int Status = 0;  // 0: none came
  std::vector<std::pair<std::string, std::string>> Headers;
  Bytes Body;           // empty if it went into a file
  std::string Error;    // why this is not what was asked for; empty if it is
  bool Failed = false;  // there is no whole reply: the network, a bad certificate, a full disk. Else the server refused
  bool DiskFull = false;
  /// The server's certificate isn't valid at this hour. Mostly the clock here is wrong.
  bool HasCertificateDateError = false;

  /// In any case of letters; null if there is none.
  const std::string* Header(std::string_view name) const;
};

/// One request. Copies are the same request, and when the last one is dropped it is aborted.
class WebRequest {
 public:
  /// Throws std::invalid_argument if the method can't be sent, as Header does.
  WebRequest(std::string method, std::string url);

  /// Throws std::invalid_argument if this can't be sent.
  static void CheckHeader(const std::string& name, const std::string& value);
  /// Headers are sent in this order, a name several times if it is added several times.
  void Header(const std::string& name, const std::string& value);
  void Body(Bytes body);
  /// A good answer goes into this file, which appears, or replaces the old one, when it is complete.
  void ToFile(std::string path);
  /// The largest body that is taken into memory.
  void Limit(size_t bytes);

  /// Fails with a CancelledError if the request is aborted, and with nothing else: see the reply.
  AsyncResult<WebReply> Send();
  void Abort();

  /// Of the reply's body.
  int64_t Received() const;
  float Progress() const;  // 0 to 1

 private:
  class Transfer;
  friend class WebWorker;
  Transfer& Unsent();
  std::shared_ptr<Transfer> _transfer;
};

}  // namespace Engine
