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

/// A fishing spot from the side, water left and shore right, and what a touch does there: walk, cast or pull.
///
/// What else the spot consists of are components beside this one.
class FishingView final : public BaseView {
 public:
  void Initialize(const std::string& sceneName, IFishingPresenter& presenter);
  FishingProcess Process() const { return _fishingProcess; }
  /// For pictures of this scene.
  WeakRef<ITextureLoader> Pictures() const { return UITextureLoader(); }

  /// A touch, from the middle of the screen.
  void OnPointerClick(Vec2 tap);
  /// Whether a button may do its work. While the line is out, it pulls the line instead.
  bool CheckFishingProcessAndStep();
  /// Whether nobody minds if other fish come now.
  bool CheckAndSetRequestFishingAreaStatus() const;

  /// Nobody fishes, and nothing swims.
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

  // ---- a touch on the ground
  Task<> Go(Vec2 tap);
  Vec2 AdjustMovePosition(Vec2 tap) const;
  Vec2 AdjustThrowPosition(Vec2 tap) const;

  // ---- what the fish at the buoy does
  void StartCogntion();
  void DoInvestigate();
  void DoBite();
  void DoEscape();
  void UseBait(const FishingSwimFish& fish);
  Task<> SplashOn() const;

  // ---- the pull
  void DoPullUp();
  Task<> DoPullUpProcess();
  Task<> Land(WeakRef<FishingSwimFish> fish);
  Task<> Lose(FishingProcess when, WeakRef<FishingSwimFish> fish);
  Task<> LetGo(FishingProcess when, WeakRef<FishingSwimFish> fish);
  Task<> TellFailure(std::string hash);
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
  bool _isBait = false;  // this cast has cost its bait
  ScopedSubscription _step, _doPullProcess, _nibble, _investigateSplash, _escapeSe;
};

}  // namespace Halvo
