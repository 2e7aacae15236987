#pragma once
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/SearchDrawer.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Cell of the plant list. A locked plant shows how to unlock it.
class PlantListItemView final : public BaseUIComponent {
 public:
  std::string Code;

  YRBaseButton& UpdateData(const GardeningItemData& plant, WeakRef<ITextureLoader> loader);
  /// Shows how many a quest still needs; nothing if 0.
  void UpdateQuestTaskCount(int count);
  YRBaseButton& UnlockHintButton() const { return *_unlockHintButton; }
  YRElasticImage& UnlockHintBalloon() const { return *_unlockHintBalloon; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _nameText, _thumbnail, _growTimeContainer, _growTimeText, _priceContainer, _priceText,
           _lockLayer, _unlockHintButton, _unlockHintBalloon, _unlockHintText, _questTaskContainer, _questTaskText);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRText> _nameText;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<BaseUIComponent> _growTimeContainer, _priceContainer;
  WeakRef<YRText> _growTimeText, _priceText;
  WeakRef<YRImage> _lockLayer;
  WeakRef<YRBaseButton> _unlockHintButton;
  WeakRef<YRElasticImage> _unlockHintBalloon;
  WeakRef<YRText> _unlockHintText;
  WeakRef<BaseUIComponent> _questTaskContainer;
  WeakRef<YRText> _questTaskText;
};

/// List of available plants, as a row at the lower edge with tabs and a search.
class PlantListView final : public BaseUIComponent {
 public:
  Callback<void(std::string category)> OnSelectCategoryTab;
  Callback<void(std::string category, int page)> PreparePage;
  Callback<void(std::string word)> RequestSearchPlant;
  Callback<void()> OnClose;

  void Initialize(WeakRef<ITextureLoader> textureLoader);
  void ShowUIMotion(Callback<void()> complete);
  void HideUIMotion(bool doMotion);
  void SetPlantCategory(const std::string& category);
  /// `maxPage` 0 shows a text that explains the empty list.
  void UpdateMaxPage(int maxPage, bool hasSearched = false);
  YRBaseButton& AddThumbnail(const GardeningItemData& plant);
  /// Returns whether the cells from `first` on show exactly these plants, and can be updated.
  bool HasThumbnails(size_t first, const DataList<GardeningItemData>& plants) const;
  size_t ThumbnailCount() const { return _itemViewList.size(); }
  YRBaseButton& UpdateThumbnail(size_t index, const GardeningItemData& plant);
  /// Call this after the cells of a page were added.
  void Refresh();
  /// Call this after a page has failed to load, so that scrolling requests it again.
  void ForgetRequest();
  void ResetScrollPageView();
  void UpdateQuestProceedTaskData(const DataList<EventTaskData>& tasks);
  int LoadedPage() const { return _pageController->LoadedPage; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _plantListItemViewTemplate, _background, _searchButton, _closeButton, _searchBackground, _tabsView,
           _balloonContainer);
  }

 private:
  void PreparePageHandler(int page);
  // ---- Balloon that explains how to unlock a plant
  void PlaceBalloon();
  void ShowBalloon(PlantListItemView& item);
  void HideBalloon(bool doMotion);

  WeakRef<PlantListItemView> _plantListItemViewTemplate;
  WeakRef<YRImage> _background;
  WeakRef<YRSelectThickButton> _searchButton;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<SearchDrawer> _searchBackground;
  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<BaseUIComponent> _balloonContainer;
  WeakRef<YRScrollPageViewController> _pageController;
  WeakRef<ITextureLoader> _textureLoader;
  std::vector<WeakRef<PlantListItemView>> _itemViewList;
  WeakRef<PlantListItemView> _currentPlantItemView;  // cell whose balloon is shown
  float _closedY = 0;
};

}  // namespace Halvo
