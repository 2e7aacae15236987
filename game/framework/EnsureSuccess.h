#pragma once
#include "game/framework/SceneCalls.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

/// The answer, if it is a yes: `co_await Agreed(Send(command), Main())`. A no without a reason is a refusal all the
/// same.
template <std::derived_from<SuccessData> Reply>
Task<std::shared_ptr<Reply>> EnsureSuccess(Task<std::shared_ptr<Reply>> answer, WeakRef<IMainPresenter> main) {
  auto reply = co_await std::move(answer);
  if (!reply->Success) throw RequestError({.Key = "cluster.notExist"}, main);
  co_return reply;
}

/// Whether nobody knows what has become of what `Try` has waited for in vain. Then all is asked anew.
inline bool IsOutcomeUnknown(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const RequestError& refused) {
    return refused.IsOutcomeUnknown();
  } catch (...) {}
  return false;
}

}  // namespace Halvo
