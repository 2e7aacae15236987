#pragma once
// Results of a draw.
#include "game/features/gacha/GachaBonusItem.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Base class with the buttons below a result and the next bonus.
class GachaResultBase : public BaseUIComponent {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  YRThickButton& RetryButton() const { return *_retryButton; }
  YRThickButton& DetailButton() const { return *_detailButton; }
  GachaBonusItem& NextBonusItem() const { return *_nextBonusItem; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _skelRarity, _backButton, _retryButton, _detailButton, _nextBonusItem, _backEffectCanvas);
  }

 protected:
  void Initialize(WeakRef<ITextureLoader> loader);
  void Announce(std::string_view rarity);

  WeakRef<YRSkel> _skelRarity;
  WeakRef<YRThickButton> _backButton, _retryButton, _detailButton;
  WeakRef<GachaBonusItem> _nextBonusItem;
  WeakRef<BaseUIComponent> _backEffectCanvas;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Result that shows the item which the player has chosen.
class GachaResultView final : public GachaResultBase {
 public:
  using GachaResultBase::Initialize;
  void UpdateData(const GachaItemData& item, const GachaListData& gacha);
  void ShowResult();
  void Hide() override;

  void Describe(auto& field) {
    GachaResultBase::Describe(field);
    FIELDS(field, _item, _itemLabel, _crystalUpIcon);
  }

 private:
  void ResetResult();

  WeakRef<ItemThumbnail> _item;
  WeakRef<YRText> _itemLabel;
  WeakRef<GachaCrystalUpIcon> _crystalUpIcon;
  WeakRef<EffectBase> _effectResult;
  std::string _rarity, _gachaName, _gachaCode;
};

/// Cell of an item among several.
class ConsecutiveGachaItem final : public YRBaseButton {
 public:
  void UpdateData(const GachaItemData& item, const std::string& crystalCode, WeakRef<ITextureLoader> loader);
  void Appear(const std::string& rarity);

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _checkIcon, _thumbnail, _crystalUpLabel, _rarityLabel);
  }

 private:
  WeakRef<YRImage> _checkIcon, _crystalUpLabel;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRSkel> _rarityLabel;
};

/// Result of drawing several items at once.
class ConsecutiveGachaResultView final : public GachaResultBase {
 public:
  Callback<void(const std::shared_ptr<BaseItemData>&)> TappedItemInformation;

  void Initialize(WeakRef<ITextureLoader> loader);
  void Reset();
  /// Shows the items one after the other. Ends when all are visible.
  Task<> ShowItems(std::shared_ptr<GachaExchangeData> result);
  void TransitionToResult();

  void Describe(auto& field) {
    GachaResultBase::Describe(field);
    FIELDS(field, _itemList);
  }

 private:
  std::vector<WeakRef<ConsecutiveGachaItem>> _itemList;
  bool _existNextBonus = false;
};

}  // namespace Halvo
