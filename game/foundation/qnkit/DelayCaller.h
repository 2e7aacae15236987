#pragma once
#include <unordered_set>

#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Calls functions after a delay. CancelCall() cancels a call by its id. A call is also cancelled when its executor is
/// destroyed or deactivated. The id is null if there is no function or no active executor.
class DelayCaller final : public ComponentSingleton<DelayCaller> {
 public:
  using Action = Engine::Callback<void()>;
  using Executor = Engine::WeakRef<Engine::Component>;
  using CallId = std::optional<int>;

  static CallId DelayCall(double delay, Action action) { return DelayCall(Instance(), delay, std::move(action)); }
  static CallId DelayCall(Executor executor, double delay, Action action);
  // Measure the delay in real time, which continues while the game clock is stopped.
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
/// Calls `call`, or returns a default value if it is empty.
template <class Call, class... A> auto InvokeSafe(const Call& call, A&&... with) {
  using Result = decltype(call(std::forward<A>(with)...));
  return call ? call(std::forward<A>(with)...) : Result();
}
}  // namespace InvocationHelper

namespace Utility {
/// Cancelled when `component` is destroyed or deactivated.
void WaitAction(Engine::Callback<void()> callBack, double waitTime, Engine::Component& component);
}  // namespace Utility

}  // namespace QNKit
