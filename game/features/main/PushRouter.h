#pragma once
#include "game/protocol/PipeCommandList.h"

namespace Halvo {

class MainPresenter;

/// Carries what the server tells without being asked to the scenes that it concerns. They are opened for it.
class PushRouter {
 public:
  explicit PushRouter(MainPresenter& root) : _root(root) {}

  void Receive(const std::string& push, const Json& content);
  /// How the push is read and who hears of it, if it is one of those that go on as they are.
  static const PipeCommandList* GetResponseDataName(std::string_view push);

 private:
  void ReceiveError(const Json& content);
  /// The server asks the client to ask it something.
  void ReceiveRequest(const Json& content);
  void LogInAgain();

  MainPresenter& _root;
};

}  // namespace Halvo
