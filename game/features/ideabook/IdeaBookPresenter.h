#pragma once
#include "game/area/objects/CounterPresenter.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/ideabook/IdeaBookView.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// A page of the recipe list.
struct RecipePage : ResponseData {
  DataList<RecipeListItemData> List;
  int32_t Page = 0, Size = 0, Total = 0, Maxpage = 0;
};

/// The book of recipes that opens at a stove or a workbench. Cooking and crafting have different texts and colours.
class IdeaBookPresenter : public CounterPresenter {
 public:
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- Called by other scenes
  void OpenIdeaBook(IdeaBookOpenData data);
  void ResetIdeaBookRepetition() { _hasData = false; }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    CounterPresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Page = std::shared_ptr<RecipePage>;

  void ShowView() override { _view->ShowUIMotion(); }
  void HideView() override;
  void CloseOnLowMemory() override;

  bool IsCooking() const { return _furniture.FurnitureCode.find("kitchen") != std::string::npos; }
  std::string Type() const { return IsCooking() ? "cooking" : "craft"; }
  const PreferenceKey<std::string>& History() const;

  void Load(const std::string& category);
  Task<Page> RequestItemList(std::string category, std::vector<std::string> series, int page, int size) const;
  void OnList(const Page& page);
  void SelectMakeItem(const Recipe& recipe);
  QuestTasks ProceedingTasks() const;
  Task<> RequestRecipeList();
  void ConfirmRecipeMakebulk(int count);
  Task<> RequestRecipeMake(Recipe recipe, int count);
  void ShowPocket();

  WeakRef<IdeaBookView> _view;
  PagedSource<RecipePage> _recipes{*this, 20, 0.3};
  IdeaBookOpenData _furniture;
  std::string _category;
  std::vector<std::string> _selectSeries;  // recipes of the selected series; empty: all recipes
  std::shared_ptr<RecipeSeriesListData> _seriesListData;
  Recipe _selected;
  bool _firstOpen = true, _hasData = false, _comesAgain = false;
  std::string _firstRecipe;
  std::string _wanted;  // dish or crystal for which a quest has led the player here
  ModalOpener _series, _hints, _confirm, _material, _crystal;
  ScopedSubscription _askingSeries, _making;
};

}  // namespace Halvo
