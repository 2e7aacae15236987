#pragma once
#include "game/core/services/StartUp.h"
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// What happens behind the loading screen: it tells the player how far it is, and may wait for other scenes.
class AreaProgress : public AreaSubPresenter {
 protected:
  using AreaSubPresenter::AreaSubPresenter;
  ~AreaProgress() = default;

  void Report(const char* text, StartUpProgress progress) const;
  /// Who isn't there, and doesn't come, holds nobody up.
  bool HasAnswered(const ProjectScene& scene, MethodName method, bool wanted) const;
  /// Once a frame, until the other scene answers so.
  Task<> WaitForAnswer(const ProjectScene& scene, MethodName method, bool wanted);
  /// For what the server has to say. If it doesn't for long, the player gets into the garden without it.
  Task<> WaitWithTimeout(Callback<bool()> isTold);
  Task<> WaitUntilTrue(const ProjectScene& scene, MethodName method);
};

}  // namespace Halvo
