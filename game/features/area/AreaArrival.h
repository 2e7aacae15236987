#pragma once
#include "game/features/area/AreaLoading.h"

namespace Halvo {

/// The area stands and the loading screen is gone: the player hears who is there, what its owner says and what to do
/// first, and may begin.
class AreaArrival final : public AreaSubPresenter {
 public:
  using Wish = AreaLoading::LoadRequest;

  using AreaSubPresenter::AreaSubPresenter;
  void Arrive(const Wish& place, bool isOwn);
  void CancelOwnerMemo() { _ownerWaitingMemo.Cancel(); }

 private:
  void StepAside(bool isEnter);
  void ShowOwnersWords();
  void GuideFirstSteps(bool isOwn);
  void SaveFirstGarden();
  Task<> LoadNameLabels();
  void Track(const Wish& place, bool isOwn) const;

  ScopedSubscription _ownerWaitingMemo;
};

}  // namespace Halvo
