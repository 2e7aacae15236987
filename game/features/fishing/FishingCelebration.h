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

/// Presents a catch: its card, a decoration for rare fish, a badge for every tenth catch in a row, and received items.
/// The fish then flies into the bucket.
class FishingCelebration final : public Component {
 public:
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Called once the sorting order of the scenes is known.
  void UpdateSortingOrder();
  /// Ends when the player has closed everything that belongs to the catch.
  Task<> Show(FishingCatch caught);
  /// Creates the second fish of a bonus time, which leaves the water together with `first`.
  std::shared_ptr<FishingAbundanceFish> CreateAbundanceFish(const FishingSwimFish& first,
                                                            const FishingFishData& fish) const;
  /// Resets the counters and hides everything.
  void Reset();
  /// Counts the catches in a row from 0 again, because a fish has escaped.
  void ResetCombo();
  /// Acts like a tap beside the card. Returns false if no catch is shown.
  bool Continue();

  /// Shows the next received item. Returns false if there is none.
  bool CheckAndShowGetItemResult();
  /// Closes the item window, or shows the next item in it.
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
  /// Waits `seconds` and then for a tap beside the card. Taps show the received items first.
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
  float _timerY = 0;    // y position of the bonus countdown, which moves out of sight during the zoom
  int _comboCount = 0;  // catches in a row
  int _fishCount = 0;   // fish in the bucket
  ScopedSubscription _decoration, _combo;
};

}  // namespace Halvo
