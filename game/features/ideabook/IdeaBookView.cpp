#include "game/features/ideabook/IdeaBookView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

using View = ViewConfiguration;

void IdeaBookCookingListThumbnail::UpdateData(const RecipeListItemData& recipe, WeakRef<ITextureLoader> loader) {
  _item->LoadItem(recipe, loader);
  const bool isMakable = std::ranges::all_of(recipe.Materials, [](auto& one) { return one->Quantity >= one->Value; });
  SetVisible(*_lockLayer, recipe.IsLocked);
  SetVisible(*_makableLabel, isMakable && !recipe.IsLocked);
  SetVisible(*_questTaskContainer, recipe.QuestTaskCount >= 1);
  _questTaskText->MeshTextCharacterSpacing(-3.23f).SetText(std::to_string(recipe.QuestTaskCount));
  SetVisible(*_rankingPointContainer, recipe.RankingPoint >= 1);
  _rankingPointText->SetText(std::to_string(recipe.RankingPoint));
  if (recipe.TargetReward) {
    Pictures::ShowItem(*_crystalIcon, "crystal_badge_" + recipe.TargetReward->EffectItemRarity, std::move(loader));
  }
  SetVisible(*_crystalIcon, recipe.TargetReward != nullptr);
}

// ---- IdeaBookView

void IdeaBookView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  Recipes.Initialize(*_recipeScroll, "ideabook/IdeaBookCookingListThumbnail",
                     {.Gap = {10, 0}, .Left = 6, .Right = 6, .Top = 13});
  Recipes.Fill = [this](IdeaBookCookingListThumbnail& cell, const Recipe& recipe) {
    cell.UpdateData(*recipe, UITextureLoader());
    cell.Selected(recipe == _selected);
  };
  _detailView->Initialize(UITextureLoader());
  _materialDetail->Initialize(UITextureLoader());
  HideUIMotion(false);
}

void IdeaBookView::SetTabs(bool isCooking) {
  _isCooking = isCooking;
  _tabsView->SetTabList({{"history", "りれき"},
                         {"recommend", "おすすめ"},
                         isCooking ? std::pair("cooking", "レシピ") : std::pair("craft", "カタログ")});
  _tabsView->UpdateSelectTab("history");
  _emptyText->SetText(isCooking ? "レシピがありません" : "カタログがありません");
}

void IdeaBookView::Open(const std::string& key) {
  constexpr float LEFT = 9, ALL = 384, BESIDE_SERIES = 88;
  const bool isRecommended = key == "recommend", hasSeries = !isRecommended && key != "history";
  const float x = hasSeries ? BESIDE_SERIES : LEFT;
  SetVisible(*_seriesButton, hasSeries);
  _recipeScroll->SetPosition(x, _recipeScroll->Y());
  _recipeScroll->Initialize(LEFT + ALL - x, _recipeScroll->Height());
  Recipes.Clear();
  _selected = nullptr;
  _detailView->Reset();
  _detailView->SetMode(_isCooking, isRecommended);
  for (const IdeaBookRim* rim :
       {&_confirmPopup->Background(), &_productionPopup->Background(), &_materialDetail->Background()}) {
    rim->SetMode(isRecommended);
  }
}

void IdeaBookView::SelectThumbnail(const Recipe& recipe) {
  const Recipe before = std::exchange(_selected, recipe);
  if (auto* const cell = Recipes.CellOf(before)) cell->Selected(false);
  if (auto* const cell = Recipes.CellOf(recipe)) cell->Selected(true);
}

void IdeaBookView::UpdateStamina(const StaminaData& stamina) {
  _staminaBar->UpdateData(stamina);
  _detailView->UpdateStamina(stamina);
}

void IdeaBookView::ShowUIMotion() {
  constexpr float SHOWN = 6;
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(_background->Host());
  Motion::Cancel(_modeTitlePanel->Host());
  const float x = (View::CanvasWidth() - _background->Width()) * 0.5f - 10 - View::SafeAreaFeelingRight();
  Motion::MoveX(_background->Host(), x, motion.UIPanelShowDuration).With(motion.UIPanelShowEase);
  Motion::MoveY(_modeTitlePanel->Host(), SHOWN, motion.UIPanelTitleShowDuration)
      .With(motion.UIPanelTitleShowEase)
      .Delay(motion.UIPanelTitleShowDalay);
}

void IdeaBookView::HideUIMotion(bool doMotion) {
  constexpr float ABOVE = 112;  // height of the title with the stamina bar below it
  const float right = (View::CanvasWidth() + _background->Width()) * 0.5f;
  Motion::Cancel(_background->Host());
  Motion::Cancel(_modeTitlePanel->Host());
  _detailView->HideArrow();
  if (doMotion) {
    Motion::MoveX(_background->Host(), right, 0.28f).With(Ease::InCubic);
    Motion::MoveY(_modeTitlePanel->Host(), ABOVE, 0.24f).With(Ease::InCubic);
    return;
  }
  _background->SetPosition(right, _background->Y());
  _modeTitlePanel->SetPosition(_modeTitlePanel->X() + View::SafeAreaLeft() + View::SafeAreaFeelingLeft(), ABOVE);
}

REGISTER_COMPONENT(IdeaBookCookingListThumbnail);
REGISTER_COMPONENT(IdeaBookView);

}  // namespace Halvo
