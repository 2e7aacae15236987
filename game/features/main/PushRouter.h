#pragma once
#include "game/protocol/PipeCommandList.h"

namespace Halvo {

class MainPresenter;

/// Forwards the server's pushes to the scenes concerned, and opens these if necessary.
class PushRouter {
 public:
  explicit PushRouter(MainPresenter& root) : _root(root) {}

  void Receive(const std::string& push, const Json& content);
  /// Returns how a push is parsed and which scenes receive it. Null if it is unknown or handled in Receive().
  static const PipeCommandList* GetResponseDataName(std::string_view push);

 private:
  void ReceiveError(const Json& content);
  /// Handles "call.request": the server asks the client to send a certain command.
  void ReceiveRequest(const Json& content);
  void LogInAgain();

  MainPresenter& _root;
};

}  // namespace Halvo
