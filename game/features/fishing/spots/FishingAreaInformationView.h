#pragma once
#include "engine/ui/GraphicGroup.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

/// Panel of a fishing spot with its picture, rewards and state.
class FishingAreaInformationView final : public BaseUIComponent {
 public:
  YRThickButton& SubmitButton() const { return *_submitButton; }
  YRBaseButton& FishInfoButton() const { return *_fishInfoButton; }
  YRBaseButton& RewardsButton() const { return *_rewardsButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const FishingAreaData& spot);
  /// Shows for a few seconds how a locked spot is unlocked.
  void ShowUnlockConditionBalloon(float delay);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _submitButton, _fishInfoButton, _fishButton, _specialFishButton, _rewardsButton, _thumbnail,
           _titleImage, _areaImage, _lockLayer, _unlockConditionBalloon, _unlockConditionText, _timeBar, _background,
           _backgroundBase, _backgroundLimited, _useChumIcon, _newIcon, _limitedRewardIcon);
  }

 private:
  void ShowTerm(const TermData* term);
  GraphicGroup& UnlockConditionCanvasGroup() const { return *_unlockConditionBalloon->Host().Get<GraphicGroup>(); }

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRThickButton> _submitButton;
  WeakRef<YRBaseButton> _fishInfoButton, _rewardsButton;
  SpriteRef _fishButton, _specialFishButton, _backgroundBase, _backgroundLimited;
  WeakRef<ItemThumbnail> _thumbnail;  // picture of the first reward
  WeakRef<YRImage> _titleImage, _areaImage, _unlockConditionBalloon, _background, _useChumIcon, _newIcon,
      _limitedRewardIcon;
  WeakRef<InteractiveUIComponent> _lockLayer;
  WeakRef<YRText> _unlockConditionText;
  WeakRef<YRTimeBar> _timeBar;
};

}  // namespace Halvo
