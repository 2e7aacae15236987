#pragma once
#include <functional>
#include <map>

#include "game/protocol/VeskClient.h"

namespace Halvo {

/// Answers the commands whose names begin with ControllerName, with one function for each method. An answer is a whole
/// message, such as "_:{}".
struct BaseApiMock {
  using Method = std::function<std::string(const Json& args)>;

  std::string ControllerName;
  std::map<std::string, Method, std::less<>> Methods;
};

BaseApiMock DressupApiMock();

/// Client without a server, which answers its own commands immediately.
class VeskClientMock final : public VeskClient {
 public:
  void Initialize() override;
  void AddMock(BaseApiMock mock);
  uint32_t Send(const CommandRef& command) override;

 private:
  void Answer(const CommandRef& command, const std::string& frame);
  void SendFollowUp(const std::string& name);

  std::map<std::string, BaseApiMock, std::less<>> _mocks;
};

}  // namespace Halvo
