#pragma once
// Scrollable window with all details of a gacha.
#include "game/features/gacha/GachaBonusItem.h"
#include "game/features/gacha/GachaItemViews.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Grid that creates its cells when they come into sight.
class GachaLazyGrid {
 public:
  using Maker = std::function<BaseUIComponent&(size_t index)>;

  /// Clears the grid. `box`: element that holds the cells, and gets the size of the whole grid. `step`: distance of the
  /// cells.
  void Begin(BaseUIComponent& box, size_t count, int columns, Vec2 step, Maker make);
  /// Creates up to `most` missing cells between two distances from the upper edge. Returns how many more could have
  /// been created.
  int Fill(float from, float to, int most);
  /// Returns null if the cell was not created yet.
  BaseUIComponent* At(size_t index) const { return index < _made.size() ? _made[index].Get() : nullptr; }

 private:
  WeakRef<BaseUIComponent> _box;
  std::vector<WeakRef<BaseUIComponent>> _made;
  int _columns = 1;
  Vec2 _step;
  Maker _make;
};

/// Row with the probability of an item.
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

/// Table with the probabilities of all items in one kind of draw.
class GachaRateTable final : public BaseUIComponent {
 public:
  GachaLazyGrid Rows;

  /// Fills the table. Returns a text with the sums by rarity.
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

/// Bonuses and prices of repeated draws.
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
  /// Sets the gacha. The contents are created when the window is visible.
  void UpdateData(std::shared_ptr<GachaListData> gacha);
  void Show() override;
  /// `isUIMotion`: the window opens automatically instead of by a tap.
  void Show(bool isUIMotion);
  bool IsUIMotion() const { return _isUIMotion; }
  /// Scrolls to the items or to the top.
  void SetSeekPositon(bool isSeekItemList);
  /// Marks an item as owned.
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
