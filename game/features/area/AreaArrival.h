#pragma once
#include "game/features/area/AreaLoading.h"

namespace Halvo {

/// Runs the steps after an area is built and the loading screen closes: camera motion, messages of the owner, guidance
/// for new players.
class AreaArrival final : public AreaSubPresenter {
 public:
  using LoadRequest = AreaLoading::LoadRequest;

  using AreaSubPresenter::AreaSubPresenter;
  void Arrive(const LoadRequest& request, bool isOwn);
  void CancelOwnerMemo() { _ownerWaitingMemo.Cancel(); }

 private:
  void StepAside(bool isEnter);
  void ShowOwnersWords();
  void GuideFirstSteps(bool isOwn);
  void SaveFirstGarden();
  Task<> LoadNameLabels();
  void Track(const LoadRequest& request, bool isOwn) const;

  ScopedSubscription _ownerWaitingMemo;
};

}  // namespace Halvo
