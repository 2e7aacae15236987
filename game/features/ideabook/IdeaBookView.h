#pragma once
#include "game/features/ideabook/IdeaBookPopups.h"
#include "game/features/ideabook/IdeaBookTabs.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// A recipe in the list.
class IdeaBookCookingListThumbnail final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const RecipeListItemData& recipe, WeakRef<ITextureLoader> loader);
  void Selected(bool isSelected) {
    _item->SetFrameColor(0xFFFFFF, isSelected).SetBackgroundColor(0xFFFFFF, !isSelected);
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _item, _lockLayer, _makableLabel, _crystalIcon, _questTaskContainer, _rankingPointContainer,
           _questTaskText, _rankingPointText);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _item;
  WeakRef<YRImage> _lockLayer, _makableLabel, _crystalIcon;
  WeakRef<BaseUIComponent> _questTaskContainer, _rankingPointContainer;
  WeakRef<YRText> _questTaskText, _rankingPointText;
};

/// An open book: bookmarks, a list of recipes, and the selected one above it.
class IdeaBookView final : public BaseView {
 public:
  VirtualGrid<IdeaBookCookingListThumbnail, RecipeListItemData> Recipes;

  YRStaminaBar& StaminaBar() const { return *_staminaBar; }
  IdeaBookTabsController& TabsView() const { return *_tabsView; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& HintButton() const { return *_hintButton; }
  YRThickButton& SeriesButton() const { return *_seriesButton; }
  IdeaBookDetailView& DetailView() const { return *_detailView; }
  IdeaBookSeriesPopup& SeriesPopup() const { return *_seriesPopup; }
  IdeaBookProductionPopup& ProductionPopup() const { return *_productionPopup; }
  IdeaBookProductionConfirmPopup& ConfirmPopup() const { return *_confirmPopup; }
  IdeaBookMaterialItemDetailView& MaterialDetail() const { return *_materialDetail; }
  IdeaBookCrystalDetailView& CrystalDetail() const { return *_crystalDetail; }
  using BaseView::UITextureLoader;

  void Initialize(const std::string& sceneName) override;
  void SetTabs(bool isCooking);
  /// Clears the list, for another bookmark or a new search.
  void Open(const std::string& key);
  void SelectThumbnail(const Recipe& recipe);
  void UpdateStamina(const StaminaData& stamina);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _background, _modeTitlePanel, _tabsView, _closeButton, _hintButton, _seriesButton, _staminaBar,
           _recipeScroll, _emptyText, _detailView, _seriesPopup, _productionPopup, _confirmPopup, _materialDetail,
           _crystalDetail);
  }

 private:
  WeakRef<YRImage> _background, _modeTitlePanel;
  WeakRef<IdeaBookTabsController> _tabsView;
  WeakRef<YRThickButton> _closeButton, _hintButton, _seriesButton;
  WeakRef<YRStaminaBar> _staminaBar;
  WeakRef<YRFixedItemHScrollView> _recipeScroll;
  WeakRef<YRText> _emptyText;
  WeakRef<IdeaBookDetailView> _detailView;
  WeakRef<IdeaBookSeriesPopup> _seriesPopup;
  WeakRef<IdeaBookProductionPopup> _productionPopup;
  WeakRef<IdeaBookProductionConfirmPopup> _confirmPopup;
  WeakRef<IdeaBookMaterialItemDetailView> _materialDetail;
  WeakRef<IdeaBookCrystalDetailView> _crystalDetail;
  Recipe _selected;
  bool _isCooking = true;
};

}  // namespace Halvo
