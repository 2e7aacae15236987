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
  const auto over = [&] { return HasAnswered(scene, method, wanted); };
  co_await Until(over);
}

Task<> AreaProgress::WaitWithTimeout(Callback<bool()> isTold) {
  constexpr double PATIENCE = 20;
  const double since = World::Now(Clock::Real);
  const auto over = [&] { return isTold() || World::Now(Clock::Real) - since > PATIENCE; };
  co_await Until(over);
}

Task<> AreaProgress::WaitUntilTrue(const ProjectScene& scene, MethodName method) {
  auto telling = WaitWithTimeout([&] { return HasAnswered(scene, method, true); });
  co_await std::move(telling);
}

}  // namespace Halvo
