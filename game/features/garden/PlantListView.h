#pragma once
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/SearchDrawer.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// A plant that can be chosen, or that tells how it will be unlocked.
class PlantListItemView final : public BaseUIComponent {
 public:
  std::string Code;

  YRBaseButton& UpdateData(const GardeningItemData& plant, WeakRef<ITextureLoader> loader);
  /// How many a quest still asks for.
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

/// What can be planted, in a row that comes up from below, with tabs and a search.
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
  /// 0: a text says why there are none.
  void UpdateMaxPage(int maxPage, bool hasSearched = false);
  YRBaseButton& AddThumbnail(const GardeningItemData& plant);
  /// A page has come.
  void Refresh();
  /// It doesn't come. The next movement asks for it again.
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
  // ---- the balloon that tells how a plant is unlocked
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
  WeakRef<PlantListItemView> _currentPlantItemView;  // whose balloon is open
  float _closedY = 0;
};

}  // namespace Halvo
