#pragma once
#include "game/core/services/StartUp.h"
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Base of everything that runs behind the loading screen: reports the progress and waits for other scenes.
class AreaProgress : public AreaSubPresenter {
 protected:
  using AreaSubPresenter::AreaSubPresenter;
  ~AreaProgress() = default;

  void Report(const char* text, StartUpProgress progress) const;
  /// Returns whether the scene answers `wanted`. Also true if the scene is not loading or lacks the method, so that
  /// nobody waits for it forever.
  bool HasAnswered(const ProjectScene& scene, MethodName method, bool wanted) const;
  /// Waits until HasAnswered().
  Task<> WaitForAnswer(const ProjectScene& scene, MethodName method, bool wanted);
  /// Waits at most 20 seconds for data from the server. The area opens without it then.
  Task<> WaitWithTimeout(Callback<bool()> isDone);
  Task<> WaitUntilTrue(const ProjectScene& scene, MethodName method);
};

}  // namespace Halvo
