#pragma once
#include <unordered_set>

#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Calls later, unless somebody cancels it by its id. A call ends with its executor, or when that is deactivated; then,
/// and if there is nothing to call, there is no id.
class DelayCaller final : public ComponentSingleton<DelayCaller> {
 public:
  using Action = Engine::Callback<void()>;
  using Executor = Engine::WeakRef<Engine::Component>;
  using CallId = std::optional<int>;

  static CallId DelayCall(double delay, Action action) { return DelayCall(Instance(), delay, std::move(action)); }
  static CallId DelayCall(Executor executor, double delay, Action action);
  // On the real clock, which never stands still.
  static CallId DelayCallRealtime(double delay, Action action) {
    return DelayCallRealtime(Instance(), delay, std::move(action));
  }
  static CallId DelayCallRealtime(Executor executor, double delay, Action action);
  static void CancelCall(CallId callId);
  static void Reset() { Instance()._callIds.clear(); }

 private:
  CallId Schedule(Executor executor, Engine::Clock clock, double delay, Action action);

  std::unordered_set<int> _callIds;
  int _callCount = INT32_MIN;
};

namespace InvocationHelper {
/// Nothing happens, and the result is nothing, if there is no callback.
template <class Call, class... A> auto InvokeSafe(const Call& call, A&&... with) {
  using Result = decltype(call(std::forward<A>(with)...));
  return call ? call(std::forward<A>(with)...) : Result();
}
}  // namespace InvocationHelper

namespace Utility {
/// Lost if the component goes first.
void WaitAction(Engine::Callback<void()> callBack, double waitTime, Engine::Component& component);
}  // namespace Utility

}  // namespace QNKit
