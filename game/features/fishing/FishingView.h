#pragma once
#include "game/features/fishing/FishingCelebration.h"
#include "game/features/fishing/FishingProcess.h"
#include "game/features/fishing/IFishingPresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// A fishing spot from the side, water left and shore right, and what a touch does there: walk, cast or pull.
///
/// Its parts are components beside it on the same node and find each other there: Host().Get<FishingCelebration>().
class FishingView final : public BaseView {
 public:
  FishingProcess Process() const { return _fishingProcess; }
  IFishingPresenter& Presenter() const { return *_presenter; }
  /// For pictures of this scene.
  Ref<ITextureLoader> Pictures() const { return UITextureLoader(); }

  void Initialize(const std::string& sceneName, IFishingPresenter& presenter);
  /// In the space of the ground.
  void OnPointerClick(Vec2 tap);
  /// Whether a button may do its work. While the line is out, it pulls the line instead.
  bool CheckFishingProcessAndStep();
  bool CheckAndSetRequestFishingAreaStatus() const;

  /// Nobody fishes, and nothing swims.
  void ResetFishingView();
  void OnCloseScene();

 private:
  Ref<IFishingPresenter> _presenter;
  FishingProcess _fishingProcess = FishingProcess::WALKING;
};

}  // namespace Halvo
