#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Row for one kind of fish in the bucket.
class FishingBucketItem final : public BaseUIComponent {
 public:
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const FishingFishSumData& fish);
  YRBaseButton& Button() const { return *_button; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _sumText, _maxSizeText, _kingSizeBalloon, _newRecordBalloon, _newIcon, _thumbnail, _maxSizeContainer,
           _button);
  }

 private:
  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRText> _sumText, _maxSizeText;
  WeakRef<YRImage> _kingSizeBalloon, _newRecordBalloon, _newIcon, _maxSizeContainer;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRBaseButton> _button;
};

/// Bucket: list of everything that was caught during this visit.
class FishingBucketView final : public BaseUIComponent {
 public:
  /// Catches by code; the latest catch is last.
  using Catches = OrderedMap<std::shared_ptr<FishingFishSumData>>;

  Callback<void(const std::shared_ptr<FishingFishSumData>&)> OnTappedFish;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(int todaySum, int currentSum, const Catches& catches);
  YRBaseButton& CloseButton() const { return *_closeButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _scroll, _scrollContainer, _todaySumText, _currentSumText, _emptyContainer,
           _listContainer);
  }

 private:
  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<YRText> _todaySumText, _currentSumText;
  WeakRef<BaseUIComponent> _emptyContainer;
  WeakRef<YRImage> _listContainer;
};

}  // namespace Halvo
