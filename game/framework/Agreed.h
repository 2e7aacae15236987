#pragma once
#include "game/framework/SceneCalls.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

/// The answer, if it is a yes: `co_await Agreed(Send(command), Main())`. A no without a reason is a refusal all the
/// same.
template <std::derived_from<SuccessData> Reply>
Task<std::shared_ptr<Reply>> Agreed(Task<std::shared_ptr<Reply>> answer, Ref<IMainPresenter> main) {
  auto reply = co_await std::move(answer);
  if (!reply->Success) throw RefusedError({.Key = "cluster.notExist"}, main);
  co_return reply;
}

/// Whether nobody knows what has become of what `Try` has waited for in vain. Then all is asked anew.
inline bool IsLost(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const RefusedError& refused) {
    return refused.IsLost();
  } catch (...) {}
  return false;
}

}  // namespace Halvo
