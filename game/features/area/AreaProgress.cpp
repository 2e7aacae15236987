#include "game/features/area/AreaProgress.h"

#include "game/core/services/LocalPreferences.h"

namespace Halvo {

void AreaProgress::Report(const char* text, StartUpProgress progress) const {
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", text);
  LocalPreferences::CurrentStartUpProgress.Set(progress);
}

bool AreaProgress::HasAnswered(const ProjectScene& scene, MethodName method, bool wanted) const {
  const CallValue answer = Reciprocate(scene, method);
  return answer.IsNull() ? Main().IsLoadedScene(scene) || !Main().IsLoadedOrLoadingScene(scene)
                         : answer.Or(!wanted) == wanted;
}

Task<> AreaProgress::WaitForAnswer(const ProjectScene& scene, MethodName method, bool wanted) {
  const auto isAnswered = [&] { return HasAnswered(scene, method, wanted); };
  co_await Until(isAnswered);
}

Task<> AreaProgress::WaitWithTimeout(Callback<bool()> isDone) {
  constexpr double TIMEOUT_SECONDS = 20;
  const double since = World::Now(Clock::Real);
  const auto isAnswered = [&] { return isDone() || World::Now(Clock::Real) - since > TIMEOUT_SECONDS; };
  co_await Until(isAnswered);
}

Task<> AreaProgress::WaitUntilTrue(const ProjectScene& scene, MethodName method) {
  auto waiting = WaitWithTimeout([&] { return HasAnswered(scene, method, true); });
  co_await std::move(waiting);
}

}  // namespace Halvo
