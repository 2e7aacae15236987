#pragma once
#include "engine/scene/Layout.h"
#include "game/features/fishing/spots/FishingAreaInformationView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Horizontal list of all fishing spots.
class FishingAreaListView final : public BaseUIComponent {
 public:
  Callback<void(const std::shared_ptr<FishingAreaData>&)> OnGotoArea;
  Callback<void(const std::string& code)> OnFishInfo, OnRewards;

  YRBaseButton& FaqButton() const { return *_faqButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const FishingAreaListData& spots);
  void ShowUnlockConditionBalloon(float delay);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _head, _faqButton);
    field("spot", _fishingAreaInformationViewTemplate);
  }

 private:
  void Add(const std::shared_ptr<FishingAreaData>& spot);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _scrollContainer;
  WeakRef<BaseUIComponent> _head;  // title and help button
  WeakRef<YRBaseButton> _faqButton;
  std::shared_ptr<Template> _fishingAreaInformationViewTemplate;
  std::vector<WeakRef<FishingAreaInformationView>> _fishingAreaInformationViewList;
};

}  // namespace Halvo
