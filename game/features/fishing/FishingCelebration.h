#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/features/fishing/IFishingPresenter.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

class FishingAbundanceFish;
class FishingAvatarView;
class FishingFrontUILayer;
class FishingGroundView;
class FishingHud;
class FishingItemGetView;
class FishingResultView;
class FishingShareView;
class FishingSwimFish;
class YRBaseButton;
class YRImage;
class YRUIAvatarView;

/// Shows a catch: its card, how rare it is, how many it were in a row, and what came along. Then it goes into the
/// bucket.
class FishingCelebration final : public Component {
 public:
  void Initialize(WeakRef<ITextureLoader> loader);
  /// The scene has its place among the others.
  void UpdateSortingOrder();
  /// Ends when the player has seen all.
  Task<> Show(FishingCatch caught);
  /// The second fish of a bumper time, ready to be pulled out with the first one.
  std::shared_ptr<FishingAbundanceFish> CreateAbundanceFish(const FishingSwimFish& first,
                                                            const FishingFishData& fish) const;
  /// Nothing has been caught here yet.
  void Reset();
  /// One got away.
  void ResetCombo();
  /// As a touch beside the card. False if no catch is shown.
  bool Continue();

  /// The next thing that came along. False if there is none.
  bool CheckAndShowGetItemResult();
  /// There may be another one behind it.
  void HideItemGetView();

  void Describe(auto& field) {
    FIELDS(field, _resultView, _decoSkel, _comboSkel, _hud, _itemGetView, _uiLayer, _roderaView, _shareView,
           _avatarView, _groundView, _decorationLockAndDoButton, _zoomContainerList, _zoomFrontContainer,
           _moveImageFrontContainer, _titleImage);
  }

 private:
  void ShowResult(const FishingFishData& fish, bool isAbundanceHit);
  void HideResult();
  void ShowDecoration(const std::string& rarity, float y);
  void ShowCombo(float y, double delay);
  /// Until the player goes on, which is possible after so many seconds.
  Task<> Admire(double seconds);
  float DoZoom(float fishScale);
  void HideZoom();
  void ShowItemGetView(const std::string& type, const BaseItemData& item, bool isLastReward);
  void CallRodera(const std::string& type);
  void UpdateBucket();
  void PlayBucket(const std::string& animation);

  WeakRef<FishingResultView> _resultView;
  WeakRef<YRSkel> _decoSkel, _comboSkel;
  WeakRef<FishingHud> _hud;
  WeakRef<FishingItemGetView> _itemGetView;
  WeakRef<FishingFrontUILayer> _uiLayer;
  WeakRef<YRUIAvatarView> _roderaView;
  WeakRef<FishingShareView> _shareView;
  WeakRef<FishingAvatarView> _avatarView;
  WeakRef<FishingGroundView> _groundView;
  WeakRef<YRBaseButton> _decorationLockAndDoButton;
  std::vector<WeakRef<BaseUIComponent>> _zoomContainerList;
  WeakRef<BaseUIComponent> _zoomFrontContainer, _moveImageFrontContainer;
  WeakRef<YRImage> _titleImage;
  WeakRef<ITextureLoader> _textureLoader;

  FishingCatch _caught;
  float _timerY = 0;    // of the bonus time's plate, which goes up while the spot is near
  int _comboCount = 0;  // in a row
  int _fishCount = 0;   // in the bucket
  ScopedSubscription _decoration, _combo;
};

}  // namespace Halvo
