#pragma once
// Windows over the cooking and the crafting book.
#include "game/features/ideabook/IdeaBookDetailView.h"
#include "game/ui/toolkit/YRItemWindow.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/windows/MaterialHints.h"

namespace Halvo {

class IdeaBookSeriesPopupButton final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const std::string& title, const std::string& icon, WeakRef<ITextureLoader> loader);
  void Selected(bool isSelected);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _selectOutline, _face, _thumbnail, _title);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _selectOutline, _face, _thumbnail;
  WeakRef<YRText> _title;
};

/// Filter for a series of recipes.
class IdeaBookSeriesPopup final : public BaseUIComponent {
 public:
  Callback<void(const std::vector<std::string>& recipes)> SelectSeries;  // an empty list stands for all recipes

  YRThickButton& CloseButton() const { return *_closeButton; }
  /// Shows these series, and "all", which is selected.
  void Reset(bool isCooking, WeakRef<ITextureLoader> loader);
  void UpdateData(const RecipeSeriesListData& series);
  /// Selects "all" again, after another tab was chosen.
  void SelectAll() {
    if (_allButton) Select(*_allButton);
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContent, _closeButton);
  }

 private:
  void Add(const std::string& title, const std::string& icon, std::vector<std::string> recipes);
  void Select(IdeaBookSeriesPopupButton& button);
  void Refresh();

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContent;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<IdeaBookSeriesPopupButton> _allButton, _selectedButton;
  WeakRef<ITextureLoader> _textureLoader;
};

/// A coloured frame around a window, like the one of the page below.
class IdeaBookRim final : public BaseUIComponent {
 public:
  void SetMode(bool isRecommended) const;
};

/// Window that explains where to get an ingredient.
class IdeaBookProductionPopup final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  IdeaBookRim& Background() const { return *_background; }
  void OnSelectItem(const RecipeListItemData& recipe, WeakRef<ITextureLoader> loader) {
    constexpr float ROW = 55, FRAME = 30;
    SetSize(Width(), FRAME + ROW * float(recipe.Materials.size()));
    _hintView->ShowMaterials(recipe.Materials, ROW, std::move(loader));
  }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _hintView, _background);
  }

 private:
  WeakRef<YRThickButton> _closeButton;
  WeakRef<MaterialHints> _hintView;
  WeakRef<IdeaBookRim> _background;
};

class IdeaBookProductionConfirmPopup final : public BaseUIComponent {
 public:
  IdeaBookRim& Background() const { return *_background; }
  void UpdateData(const RecipeListItemData& recipe, int quantity, Callback<void()> onExecute,
                  Callback<void()> onCancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _confirmText, _excuteButton, _cancelButton, _background);
  }

 private:
  WeakRef<YRText> _nameText, _confirmText;
  WeakRef<YRThickButton> _excuteButton, _cancelButton;
  WeakRef<IdeaBookRim> _background;
};

/// An ingredient.
class IdeaBookMaterialItemDetailView final : public YRItemWindow {
 public:
  IdeaBookRim& Background() const { return *_background; }
  void Describe(auto& field) {
    YRItemWindow::Describe(field);
    FIELDS(field, _background);
  }

 private:
  WeakRef<IdeaBookRim> _background;
};

}  // namespace Halvo
