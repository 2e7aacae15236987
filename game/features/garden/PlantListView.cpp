#include "game/features/garden/PlantListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/garden/AreaUIUtility.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {

using View = ViewConfiguration;

static constexpr Vec2 CELL{61, 80};
static constexpr int COLUMNS = 24;

// ---- Cells

YRBaseButton& PlantListItemView::UpdateData(const GardeningItemData& plant, WeakRef<ITextureLoader> loader) {
  Code = plant.Code;
  std::string name = plant.Name;
  _nameText->SetText(name);
  const size_t gap = name.rfind(' ');
  // Prefer a line break at the space, or a word would be split.
  if (gap != name.npos && _nameText->TextPreferredWidth() > _nameText->Width()) {
    _nameText->SetText(name.replace(gap, 1, "\n"));
  }
  _thumbnail->LoadItem(plant, std::move(loader));
  if (plant.Plant && plant.Plant->Time) {
    _growTimeText->SetText(AreaUIUtility::GetGrowTime(plant.Plant->Time->Grow));
    _growTimeContainer->SetSize(_growTimeText->X() + _growTimeText->TextPreferredWidth() + 2,
                                _growTimeContainer->Height());
    _growTimeContainer->Show();
  } else {
    _growTimeContainer->Hide();
  }
  const int price = plant.Price ? plant.Price->Coin : 0;
  _priceContainer->Host().SetActive(price > 0);
  _priceText->SetText(std::to_string(price));
  if (plant.IsLocked) {
    _button->Disable();
    _lockLayer->Show();
    _unlockHintButton->Show();
    _unlockHintText->SetText(plant.Conditions.empty() ? "" : plant.Conditions.front()->Description);
  } else {
    _button->Enable();
    _lockLayer->Hide();
    _unlockHintButton->Hide();
  }
  _questTaskText->MeshTextCharacterSpacing(-1.28f);
  return *_button;
}

void PlantListItemView::UpdateQuestTaskCount(int count) {
  if (count < 1) return _questTaskContainer->Hide();
  _questTaskText->SetText(std::to_string(count));
  _questTaskContainer->Show();
}

// ---- The list

void PlantListView::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = std::move(textureLoader);
  UIRect().SetHeight(Height() + View::SafeAreaBottom());
  _closedY = -Height();
  const Margins margins{2, View::SafeAreaRight() + 10, 2, View::SafeAreaLeft() + 10};
  _pageController = UIComponentFactory::Instance().CreateYRScrollPageViewController(
      View::CanvasWidth(), 84, COLUMNS, 1, CELL, margins, {10, 0}, [this](int page) { PreparePageHandler(page); });
  _pageController->AddTo(*_background);
  _pageController->SetAnchor({0, 1}, {0, 1}).SetPivot({0, 1}).SetPosition(0, -80);
  _pageController->DisableScrollMask();  // marks of quests stick out of the row
  _pageController->Scroll().OnEndDragHandler = [this] { HideBalloon(true); };
  _pageController->Scroll().OnDragHandler = [this] { PlaceBalloon(); };

  _tabsView->SetTabList(
      {{"history", "りれき"}, {"recommend_plant", "おすすめ"}, {"vegetable", "作物"}, {"flower", "草花"}});
  _tabsView->UpdateSelectTab("");
  _tabsView->OnSelectTab = [this](const std::string& category, const std::string&) { OnSelectCategoryTab(category); };
  for (auto* const button : std::initializer_list<BaseUIComponent*>{_searchButton.Get(), _closeButton.Get()}) {
    button->SetPosition(button->X() - View::SafeAreaRight(), button->Y());
  }
  _closeButton->OnClick([this] { OnClose(); });
  _searchButton->OnClick([this] { OnSelectCategoryTab("search"); });
  _searchBackground->Initialize();
  _searchBackground->OnSearch = [this](const std::string& word) {
    if (!word.empty()) RequestSearchPlant(word);
  };
  SetPosition(X(), _closedY);
}

void PlantListView::ShowUIMotion(Callback<void()> complete) {
  Motion::Cancel(Host());
  Motion::MoveY(Host(), -View::SafeAreaBottom() / 2, 0.34f).With(Ease::OutCubic).Delay(0.1f).OnEnd(std::move(complete));
}

void PlantListView::HideUIMotion(bool doMotion) {
  Motion::Cancel(Host());
  if (doMotion) Motion::MoveY(Host(), _closedY, 0.3f).With(Ease::InCubic);
  else SetPosition(X(), _closedY);
}

// ---- Tabs

void PlantListView::SetPlantCategory(const std::string& category) {
  const bool isSearch = category == "search";
  _searchBackground->Clear();
  _tabsView->UpdateSelectTab(category);
  if (isSearch) {
    _searchButton->Select();
    if (!_searchBackground->IsActive()) _searchBackground->Show();
  } else {
    _searchButton->Unselect();
    _searchBackground->Hide();
  }
}

void PlantListView::UpdateMaxPage(int maxPage, bool hasSearched) {
  const std::string& category = _tabsView->CurrentParentTabKey;
  const char* text = "植物がありません";
  if (category == "recommend_plant") text = "イベント開催までお待ちください";
  if (category == "history") text = "履歴がありません";
  if (category == "search") {
    text = hasSearched ? "<color=#FF7C79>該当する植物が見つかりませんでした</color>"
                       : "さがしたい植物の名前を入力してください";
  }
  _pageController->UpdateMaxPage(maxPage, text, ToUInt(YRColor::BrownCFC4A9));
}

// ---- Pages

/// Requests a page. The row can't be scrolled until the page has arrived.
void PlantListView::PreparePageHandler(int page) {
  if (!PreparePage) return;
  _pageController->Scroll().Lock(true);
  PreparePage(_tabsView->CurrentParentTabKey, page);
}

void PlantListView::Refresh() {
  _pageController->Refresh(false);
  _pageController->ForgetRequest();  // a page that was requested during a refresh of the list is never answered
  _pageController->Scroll().UnLock(true);
}

void PlantListView::ForgetRequest() {
  _searchBackground->ForgetWord();
  _pageController->ForgetRequest();
  _pageController->Scroll().UnLock(true);
}

YRBaseButton& PlantListView::AddThumbnail(const GardeningItemData& plant) {
  PlantListItemView& item = Clone(*_plantListItemViewTemplate);
  item.Host().Name = plant.Code;
  item.Show();
  _itemViewList.emplace_back(item);
  _pageController->AddItem(item);
  item.UnlockHintButton().OnDown([this, &item] { ShowBalloon(item); });
  item.UnlockHintButton().OnExit([this] { HideBalloon(true); });
  return item.UpdateData(plant, _textureLoader);
}

bool PlantListView::HasThumbnails(size_t first, const DataList<GardeningItemData>& plants) const {
  if (plants.empty() || first + plants.size() > _itemViewList.size()) return false;
  return std::ranges::equal(
      plants, std::views::take(std::views::drop(_itemViewList, first), plants.size()), {},
      [](auto& plant) { return plant->Code; }, [](auto& item) { return item->Code; });
}

YRBaseButton& PlantListView::UpdateThumbnail(size_t index, const GardeningItemData& plant) {
  return _itemViewList[index]->UpdateData(plant, _textureLoader);
}

void PlantListView::ResetScrollPageView() {
  HideBalloon(false);
  _itemViewList.clear();
  _pageController->Reset();
  _pageController->Scroll().UnLock(true);
  _pageController->UpdateMaxPage(0);
}

void PlantListView::UpdateQuestProceedTaskData(const DataList<EventTaskData>& tasks) {
  for (auto& item : _itemViewList) {
    for (auto& task : tasks) {
      if (UIUtility::IsTargetWithAsterisk(task->Code, item->Code))
        item->UpdateQuestTaskCount(task->Quantity - task->Progress);
    }
  }
}

// ---- Balloon that explains how to unlock a plant

void PlantListView::PlaceBalloon() {
  if (!_currentPlantItemView) return;
  const auto& scroll = _pageController->Scroll();
  const float moved = scroll.ViewportWidth() > scroll.Width() ? scroll.ContentHorizontalMoveDistance() : 0;
  auto& balloon = _currentPlantItemView->UnlockHintBalloon();
  balloon.SetPosition(_currentPlantItemView->X() - moved - (balloon.Width() - CELL.x) / 2, 14);
}

/// While shown, the balloon is a child of `_balloonContainer`, since the row would clip it.
void PlantListView::ShowBalloon(PlantListItemView& item) {
  HideBalloon(false);
  _currentPlantItemView = item;
  auto& balloon = item.UnlockHintBalloon();
  balloon.AddTo(*_balloonContainer);
  PlaceBalloon();
  balloon.Show();
  balloon.ShowGradually(1);
}

void PlantListView::HideBalloon(bool doMotion) {
  if (!_currentPlantItemView) return;
  auto& balloon = _currentPlantItemView->UnlockHintBalloon();
  const auto putBack = [this] {
    const WeakRef<PlantListItemView> item = std::exchange(_currentPlantItemView, {});
    if (!item) return;
    item->UnlockHintBalloon().Hide();
    item->UnlockHintBalloon().AddTo(*item);
  };
  if (doMotion) return balloon.HideGradually(putBack);
  balloon.ResetGradually();
  putBack();
}

REGISTER_COMPONENT(PlantListItemView);
REGISTER_COMPONENT(PlantListView);

}  // namespace Halvo
