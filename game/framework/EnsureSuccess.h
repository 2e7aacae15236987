#pragma once
#include "game/framework/SceneCalls.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

/// Waits for an answer and throws a RequestError if its `Success` is false:
///   const auto reply = co_await EnsureSuccess(Send(command), Main());
template <std::derived_from<SuccessData> Reply>
Task<std::shared_ptr<Reply>> EnsureSuccess(Task<std::shared_ptr<Reply>> answer, WeakRef<IMainPresenter> main) {
  auto reply = co_await std::move(answer);
  if (!reply->Success) throw RequestError({.Key = "cluster.notExist"}, main);
  co_return reply;
}

/// Returns whether it is unknown if the server has carried out the request that has failed with this error. Scenes
/// reload their data then.
inline bool IsOutcomeUnknown(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const RequestError& refused) {
    return refused.IsOutcomeUnknown();
  } catch (...) {}
  return false;
}

}  // namespace Halvo
