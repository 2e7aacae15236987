#include "game/foundation/qnkit/DelayCaller.h"

namespace QNKit {

using Engine::Clock;

DelayCaller::CallId DelayCaller::DelayCall(Executor executor, double delay, Action action) {
  return Instance().Schedule(executor, Clock::Game, delay, std::move(action));
}
DelayCaller::CallId DelayCaller::DelayCallRealtime(Executor executor, double delay, Action action) {
  return Instance().Schedule(executor, Clock::Real, delay, std::move(action));
}
void DelayCaller::CancelCall(CallId callId) {
  if (callId) Instance()._callIds.erase(*callId);
}

DelayCaller::CallId DelayCaller::Schedule(Executor executor, Clock clock, double delay, Action action) {
  if (!executor || !action) {
    Engine::Log::Error(std::string("DelayCaller._DelayCall : ") + (executor ? "action" : "executor") + " == null");
    return std::nullopt;
  }
  const int id = _callCount = int(unsigned(_callCount) + 1);
  if (!executor->Host().ActiveInTree()) return std::nullopt;
  _callIds.insert(id);
  const auto wait = [caller = Engine::WeakRef(*this), id, clock, delay, action]() -> Engine::Task<> {
    co_await Engine::Seconds(delay, clock);
    if (caller && caller->_callIds.erase(id)) action();
  };
  StartRoutine(*executor, wait);
  return id;
}

void Utility::WaitAction(Engine::Callback<void()> callBack, double waitTime, Engine::Component& component) {
  const auto wait = [callBack, waitTime]() -> Engine::Task<> {
    co_await Engine::Seconds(waitTime);
    callBack();
  };
  StartRoutine(component, wait);
}

}  // namespace QNKit
