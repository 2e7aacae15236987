#pragma once
#include "game/features/fishing/FishingProcess.h"
#include "game/features/fishing/IFishingPresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

class FishingAvatarView;
class FishingCelebration;
class FishingFishManager;
class FishingGroundView;
class FishingHud;
class FishingItemBar;
class FishingNotice;
class FishingSwimFish;
struct ShoreLines;
class YRImage;

/// View of a fishing spot from the side, with water on the left and the shore on the right. A tap lets the avatar walk,
/// cast or pull in the line.
///
/// The other parts of the spot are components of the same node.
class FishingView final : public BaseView {
 public:
  void Initialize(const std::string& sceneName, IFishingPresenter& presenter);
  FishingProcess Process() const { return _fishingProcess; }
  /// Returns the loader for pictures of this scene.
  WeakRef<ITextureLoader> Pictures() const { return UITextureLoader(); }

  /// Handles a tap. `tap`: position relative to the middle of the screen.
  void OnPointerClick(Vec2 tap);
  /// Returns whether a button may act now. Pulls in the line if it is out, and returns false then.
  bool CheckFishingProcessAndStep();
  /// Returns whether fish may be exchanged now: nobody is pulling, and no fish has noticed the buoy.
  bool CheckAndSetRequestFishingAreaStatus() const;

  /// Cancels the cast and removes all fish.
  void ResetFishingView();
  void OnCloseScene();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _hud, _itemBar, _groundView, _avatarView, _cognitionIcon, _fishContainer, _zoomFrontContainer);
  }

 private:
  FishingFishManager& Fish() const;
  FishingCelebration& Celebration() const;
  const ShoreLines& Shore() const;
  bool IsLineOut() const;

  // ---- Touches on the ground
  Task<> Go(Vec2 tap);
  Vec2 AdjustMovePosition(Vec2 tap) const;
  Vec2 AdjustThrowPosition(Vec2 tap) const;

  // ---- Events of the fish at the buoy
  void StartCogntion();
  void DoInvestigate();
  void DoBite();
  void DoEscape();
  void UseBait(const FishingSwimFish& fish);
  Task<> SplashOn() const;

  // ---- Pulling in the line
  void DoPullUp();
  Task<> DoPullUpProcess();
  Task<> Land(WeakRef<FishingSwimFish> fish);
  Task<> Lose(FishingProcess when, WeakRef<FishingSwimFish> fish);
  Task<> LetGo(FishingProcess when, WeakRef<FishingSwimFish> fish);
  Task<> ReportFailure(std::string hash);
  Task<> AwaitNibble();
  void ResetFish(WeakRef<FishingSwimFish> fish, bool isRetry);

  WeakRef<IFishingPresenter> _presenter;
  WeakRef<FishingHud> _hud;
  WeakRef<FishingItemBar> _itemBar;
  WeakRef<FishingGroundView> _groundView;
  WeakRef<FishingAvatarView> _avatarView;
  WeakRef<FishingNotice> _cognitionIcon;
  WeakRef<BaseUIComponent> _fishContainer, _zoomFrontContainer;

  FishingProcess _fishingProcess = FishingProcess::WALKING;
  bool _isBait = false;  // this cast has used up its bait
  ScopedSubscription _step, _doPullProcess, _nibble, _investigateSplash, _escapeSe;
};

}  // namespace Halvo
