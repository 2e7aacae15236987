#pragma once
#include "game/features/gacha/GachaBonusItem.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// One of the two items that the player can choose from.
class GachaSelectItem final : public YRBaseButton {
 public:
  YRImage& CheckIcon() const { return *_checkIcon; }
  ItemThumbnail& Thumbnail() const { return *_thumbnail; }
  YRText& NameLabel() const { return *_nameLabel; }
  YRSkel& RarityLabel() const { return *_rarityLabel; }

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _checkIcon, _thumbnail, _nameLabel, _rarityLabel);
  }

 private:
  WeakRef<YRImage> _checkIcon;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _nameLabel;
  WeakRef<YRSkel> _rarityLabel;
};

/// Lets the player choose one of two items. Index 0 is the left one.
class GachaSelectView final : public BaseUIComponent {
 public:
  Callback<void(int index)> ChoiceThumbnail, TransitionToResult;
  Callback<void(const std::shared_ptr<BaseItemData>&)> TappedItemInformation;

  void Initialize(WeakRef<ITextureLoader> loader);
  void Reset();
  void UpdateData(const GachaExchangeData& result);
  /// Highlights an item and shows its buttons.
  void OnChoiceThumbnail(int index);
  /// Hides the buttons while the server confirms the choice. Called with false if the server has refused it.
  void SetDecided(int index, bool isDecided);
  /// Moves the chosen item to the middle, where the result is shown.
  Task<> OnTransitionToResult(int index);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemList, _choiceButtonList, _itemInformationButtonList, _crystalUpIconList, _selectLabel,
           _attentionText);
  }

 private:
  Task<> Appear(DataList<GachaItemData> items);

  std::vector<WeakRef<GachaSelectItem>> _itemList;
  std::vector<WeakRef<YRThickButton>> _choiceButtonList, _itemInformationButtonList;
  std::vector<WeakRef<GachaCrystalUpIcon>> _crystalUpIconList;
  WeakRef<YRImage> _selectLabel;
  WeakRef<BaseUIComponent> _attentionText;
  WeakRef<ITextureLoader> _textureLoader;
  DataList<GachaItemData> _items;
  ScopedSubscription _appearing;
};

}  // namespace Halvo
