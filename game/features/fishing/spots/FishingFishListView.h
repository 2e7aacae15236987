#pragma once
// Book with the fish of a spot, in sections.
#include "engine/scene/Layout.h"
#include "engine/ui/Effects.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Picture of a fish, which is a silhouette until the player has caught one. Shows the name while pressed.
class FishingFishItemView final : public BaseUIComponent {
 public:
  using Fish = std::shared_ptr<FishingFishData>;
  Callback<void(const Fish&)> OnTappedFish;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const Fish& fish);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _kingSizeIcon, _rareIcon, _nameBalloon, _nameText, _button);
  }

 private:
  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRImage> _kingSizeIcon, _rareIcon, _nameBalloon;
  WeakRef<YRText> _nameText;
  WeakRef<YRBaseButton> _button;
};

/// Section of the book.
class FishingFishItemContainer final : public BaseUIComponent {
 public:
  Callback<void(const FishingFishItemView::Fish&)> OnTappedFish;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// `kind`: "base" or "popup".
  void ApplyFormat(std::string_view kind, bool isLimitedArea);
  /// `label`: "fish", "limited" or "other".
  void UpdateData(const FishingFishListListData& section, std::string_view label);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _labelBackground, _baseLabel, _limitedLabel, _termText, _progress, _container, _baseLabelImage,
           _limitedFishLabelImage, _otherLabelImage, _tipsImage);
    field("cell", _fishingFishItemViewTemplate);
    field("dotLine", _fishingListDotLineTemplate);
  }

 private:
  void AddDotLines(size_t fish);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<Gradient> _labelBackground;
  WeakRef<YRImage> _baseLabel, _limitedLabel, _tipsImage;
  WeakRef<YRText> _termText, _progress;
  WeakRef<YRGridLayout> _container;
  SpriteRef _baseLabelImage, _limitedFishLabelImage, _otherLabelImage;
  std::shared_ptr<Template> _fishingFishItemViewTemplate, _fishingListDotLineTemplate;
  int _diffMargin = 0;  // height of the section without its grid
};

/// All sections of a spot.
class FishingFishListView final : public BaseUIComponent {
 public:
  Callback<void(const FishingFishItemView::Fish&)> OnTappedFish;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// `kind`: "base" or "limited". Must be called before UpdateData().
  void ApplyFormat(std::string_view kind, const TermData* term);
  void UpdateLimitedAreaTermData(const TermData& term);
  void UpdateData(const FishingFishListData& fish);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _titleLabel, _limitedAreaLabel, _limitedAreaTermText);
    field("baseTitle", _titleLabel_Base);
    field("limitedTitle", _titleLabel_Limited);
    field("section", _fishingFishItemContainerTemplate);
  }

 private:
  void SetPadding(float top);
  void AddSection(const FishingFishListListData* section, std::string_view kind, std::string_view label);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<YRImage> _titleLabel, _limitedAreaLabel;
  WeakRef<YRText> _limitedAreaTermText;
  SpriteRef _titleLabel_Base, _titleLabel_Limited;
  std::vector<float> _paddings{28};
  std::shared_ptr<Template> _fishingFishItemContainerTemplate;
};

}  // namespace Halvo
