#pragma once
// All about a gacha, to scroll through.
#include "game/features/gacha/GachaBonusItem.h"
#include "game/features/gacha/GachaItemViews.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// A long list of which only what has been looked at is made.
class GachaLazyGrid {
 public:
  using Maker = std::function<BaseUIComponent&(size_t index)>;

  /// Into an element that is as high as all of them from now on.
  void Begin(BaseUIComponent& box, size_t count, int columns, Vec2 step, Maker make);
  /// Makes up to so many that lie between these depths below the box's upper edge, and tells how many are left to it.
  int Fill(float from, float to, int most);
  /// Null if it isn't made yet.
  BaseUIComponent* At(size_t index) const { return index < _made.size() ? _made[index].Get() : nullptr; }

 private:
  WeakRef<BaseUIComponent> _box;
  std::vector<WeakRef<BaseUIComponent>> _made;
  int _columns = 1;
  Vec2 _step;
  Maker _make;
};

/// How often a thing comes.
class GachaItemRate final : public BaseUIComponent {
 public:
  void UpdateData(const GachaItemData& item, const GachaItemRateData* rate);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemName, _normalItemRate, _ensureItemRate);
  }

 private:
  WeakRef<YRText> _itemName, _normalItemRate, _ensureItemRate;
};

/// How often each thing comes, in one kind of draw.
class GachaRateTable final : public BaseUIComponent {
 public:
  GachaLazyGrid Rows;

  /// The totals of each rarity, as a text.
  std::string UpdateData(const std::shared_ptr<GachaListData>& gacha, bool isConsecutive);
  float Top() const { return -_rateContainer->Y(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _rateContainer, _rateEnsureLabel);
  }

 private:
  WeakRef<BaseUIComponent> _rateContainer;
  WeakRef<YRText> _rateEnsureLabel;
};

/// What those get who go on drawing, and what it costs them.
class GachaDetailBonusView final : public BaseUIComponent {
 public:
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnItemThumbnail;

  void UpdateData(const GachaListData& gacha, WeakRef<ITextureLoader> loader);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _onItemBackground, _noItemBackground, _noItemEventBackground, _onItemContainer, _bonusItemList,
           _priceContainer, _priceTextList);
  }

 private:
  void ShowPrices(const GachaListData& gacha);
  void ShowBonuses(const GachaListData& gacha, WeakRef<ITextureLoader> loader);

  WeakRef<YRImage> _onItemBackground, _noItemBackground, _noItemEventBackground, _priceContainer;
  WeakRef<BaseUIComponent> _onItemContainer;
  WeakRef<YRHorizontalLayout> _bonusItemList;
  WeakRef<YRVerticalLayout> _priceTextList;
};

class GachaDetailWindow final : public BaseUIComponent {
 public:
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnItemThumbnail;
  Callback<void(bool isUIMotion)> OnClose;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Seen when it is shown the next time.
  void UpdateData(std::shared_ptr<GachaListData> gacha);
  void Show() override;
  /// Whether it has come by itself.
  void Show(bool isUIMotion);
  bool IsUIMotion() const { return _isUIMotion; }
  /// To the things that there are, or to the beginning.
  void SetSeekPositon(bool isSeekItemList);
  /// The player has got it.
  void UpdateGetItemData(std::string_view code);
  void OnUpdate(float dt) override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _bannerImage, _gachaDetailBonusView, _scroll, _itemListTitle, _itemListTitleLine,
           _sampleImageTitle, _sampleImageTitleLine, _sampleImage, _sampleImageContainer, _itemRateTitle,
           _itemRateTitleLine, _itemTotalRateText, _itemRateBackground, _itemRateConsecutiveTitle,
           _itemRateConsecutiveTitleLine, _itemTotalRateConsecutiveText, _itemRateConsecutiveBackground,
           _precautionTitle, _precautionTitleLine, _precautionText, _closeButton);
  }

 private:
  void Fill();
  void ShowPictures();
  void ShowItems();
  void ShowRates(YRText& totals, GachaRateTable& table, bool isConsecutive);
  void SetContent();
  std::string Precautions() const;
  void SetGrownText(YRText& text, std::string words);

  WeakRef<YRVerticalLayout> _container;
  WeakRef<YRScroll> _scroll;
  WeakRef<GachaDetailBonusView> _gachaDetailBonusView;
  WeakRef<YRImage> _bannerImage, _itemListTitleLine, _sampleImageTitleLine, _sampleImage, _sampleImageContainer,
      _itemRateTitleLine, _itemRateConsecutiveTitleLine, _precautionTitleLine;
  WeakRef<YRText> _itemListTitle, _sampleImageTitle, _itemRateTitle, _itemTotalRateText, _itemRateConsecutiveTitle,
      _itemTotalRateConsecutiveText, _precautionTitle, _precautionText;
  WeakRef<GachaRateTable> _itemRateBackground, _itemRateConsecutiveBackground;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<BaseUIComponent> _itemContainer;
  WeakRef<ITextureLoader> _textureLoader;
  GachaLazyGrid _items;
  std::shared_ptr<GachaListData> _gacha;
  bool _isFilled = false, _isUIMotion = false;
};

}  // namespace Halvo
