#include "game/features/ideabook/IdeaBookPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/RecentCodes.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {

constexpr size_t HISTORY = 15;

void IdeaBookPresenter::Publish(MethodTable& methods) {
  CounterPresenter::Publish(methods);
  methods.Add("OpenIdeaBook", *this, &IdeaBookPresenter::OpenIdeaBook);
  methods.Add("ResetIdeaBookRepetition", *this, &IdeaBookPresenter::ResetIdeaBookRepetition);
  methods.Add("AskAnew", [this] {
    if (_isOpen) _recipes.Refresh();
  });
  methods.Add("CheckOpenToClose", [this] { LeaveCounter(); });
  methods.Add("CloseProductionView", [this] { LeaveCounter(); });
  methods.Add("CloseIdeaBookScene", [this] { Main().CloseScene(ProjectScene::Parse(SceneName())); });
}

void IdeaBookPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->SetTabs(SceneName() == "CookingBook");
  _view->StaminaBar().SetUnlimitedStaminaEffectSortingOrder(ProjectScene::Parse(SceneName()), BASE);
  _view->StaminaBar().RightButton->OnClick([this] { ShowPocket(); });
  _view->CloseButton().OnClick([this] { LeaveCounter(); });
  _view->TabsView().OnSelectTab = [this](const std::string& category) {
    _firstOpen = false;
    _selectSeries.clear();
    _view->SeriesPopup().SelectAll();
    Load(category);
  };
  _view->Recipes.OnTouch = [this](const Recipe& recipe) {
    _comesAgain = false;  // the player has chosen a recipe before the answer came
    _wanted.clear();
    SelectMakeItem(recipe);
  };
  _view->Recipes.OnNearEnd = [this] { _recipes.More(); };
  _recipes.OnPage = [this](const Page& page) { OnList(page); };
  Hints::Connect(_view->HintButton(), Main(), SceneName() == "CookingBook" ? "cook1" : "craft", At(BASE));

  IdeaBookDetailView& detail = _view->DetailView();
  detail.OnClickMakeButton = [this](int count) { ConfirmRecipeMakebulk(count); };
  detail.OnClickHintButton = [this] { _hints.Open(_view->ProductionPopup(), At(BASE), 0.3f); };
  detail.OnClickMaterial = [this](const std::shared_ptr<RecipeMaterialData>& material) {
    _view->MaterialDetail().SetData(*material);
    _material.Open(_view->MaterialDetail(), At(BASE), 0);
  };
  detail.OnClickCrystal = [this](const std::shared_ptr<RewardItem>& reward) {
    _view->CrystalDetail().UpdateData(*reward, ProceedingTasks(), _view->UITextureLoader());
    _crystal.Open(_view->CrystalDetail(), At(BASE), 0);
  };
  _view->ProductionPopup().CloseButton().OnClick([this] { _hints.Close(); });
  _view->MaterialDetail().OnCloseHandler = [this] { _material.Close(); };
  _view->CrystalDetail().CloseButton().OnClick([this] {
    _crystal.Close();
    _view->DetailView().ShowArrow();
  });
  _view->SeriesButton().OnClick([this] { _askingSeries = Start(*this, RequestRecipeList()); });
  _view->SeriesPopup().CloseButton().OnClick([this] { _series.Close(); });
  _view->SeriesPopup().SelectSeries = [this](const std::vector<std::string>& recipes) {
    _series.Close();
    _selectSeries = recipes;
    Load(_category);
  };
  Main().Binding(StaminaBindingCommand(SceneName() + ".UpdateStamina",
                                       {*this, [this](auto& stamina) { _view->UpdateStamina(*stamina); }}));
}

void IdeaBookPresenter::Close() {
  CounterPresenter::Close();
  Main().Unbinding(SceneName() + ".UpdateStamina");
}

// ---- Opening

void IdeaBookPresenter::OpenIdeaBook(IdeaBookOpenData data) {
  OpenCounter(nullptr, true);
  _wanted = Ask(ProjectScene::Quest(), "TakeProduct", std::string());
  // The garden below is about to be reloaded, so the book can't stay open.
  if (Ask(ProjectScene::Area(), "HasAreaReloadData", false)) return LeaveCounter();
  const bool isSame = data.Id == _furniture.Id && data.FurnitureCode == _furniture.FurnitureCode && _hasData;
  _furniture = std::move(data);
  const bool isLearning = Main().IsTutorial();
  if (isLearning) Hints::Open(Main(), "cook1");
  isLearning ? _view->StaminaBar().RightButton->Disable() : _view->StaminaBar().RightButton->Enable();
  _comesAgain = isSame;
  // The recommended recipes begin with those that quests ask for.
  const bool isElsewhere = !_wanted.empty() && _category != "recommend";
  if (isSame && !isElsewhere) return _recipes.Refresh();
  _firstOpen = true;
  _selectSeries.clear();
  _seriesListData = nullptr;
  Load("recommend");
}

// ---- Recipes

const PreferenceKey<std::string>& IdeaBookPresenter::History() const {
  return IsCooking() ? LocalPreferences::CookingHistory : LocalPreferences::CraftHistory;
}

void IdeaBookPresenter::Load(const std::string& category) {
  _category = category;
  _selected = nullptr;
  _view->Open(category);
  _recipes.Open([this, category, series = _selectSeries](int page, int size) {
    return RequestItemList(category, series, page, size);
  });
}

auto IdeaBookPresenter::RequestItemList(std::string category, std::vector<std::string> series, int page, int size) const
    -> Task<Page> {
  RecipeListCommand command;
  command.Type = Type();
  command.Page = page;
  command.Size = size;
  command.Narrow.IsRecommend = category == "recommend";
  command.Narrow.CodeList = std::move(series);
  const auto recipes = std::make_shared<RecipePage>();
  recipes->Page = recipes->Maxpage = 1;
  if (category == "history") {
    command.Narrow.CodeList = RecentCodes::Read(History(), HISTORY);
    command.Size = int(HISTORY);
    if (command.Narrow.CodeList.empty()) co_return recipes;
  }
  const auto reply = co_await Send(std::move(command));
  recipes->List = reply->Items;
  recipes->Page = reply->Page;
  recipes->Size = size;
  recipes->Total = reply->Total;
  recipes->Maxpage = reply->MaxPage;
  co_return recipes;
}

void IdeaBookPresenter::OnList(const Page& page) {
  _hasData = true;
  const bool isUnrecommended = std::exchange(_firstOpen, false) && _category == "recommend";
  // The selected recipe may be missing because it was only recommended for a quest that is done now.
  const bool isLastGone = _selected && page->Page < 2;
  const bool isElsewhere = page->List.empty() && (isUnrecommended || isLastGone);
  _view->TabsView().UpdateSelectTab(isElsewhere ? Type() : _category);
  if (isElsewhere) return Load(Type());
  _view->Recipes.Add(page->List, page->Page, page->Size, page->Total);
  if (page->Page < 2 && !page->List.empty()) {
    const Recipe& first = page->List.front();
    const bool isNew = std::exchange(_firstRecipe, first->Code) != first->Code;
    // The recommendations have changed since the book was last open, so the first one is selected.
    if (std::exchange(_comesAgain, false) && isNew && _category == "recommend") _selected = first;
  }
  const auto isWanted = [wanted = std::exchange(_wanted, {})](const Recipe& one) {
    const std::string crystal = one->TargetReward ? one->TargetReward->Code : "";
    return !wanted.empty() && (UIUtility::IsTargetWithAsterisk(wanted, one->Code) || crystal == wanted);
  };
  if (const auto led = std::ranges::find_if(page->List, isWanted); led != page->List.end()) _selected = *led;
  const auto& all = _view->Recipes.Things();
  const auto isSelected = [&](const Recipe& one) { return _selected && one && one->Code == _selected->Code; };
  const auto same = std::ranges::find_if(page->List, isSelected);
  if (same != page->List.end()) SelectMakeItem(*same);
  else if (!page->List.empty() && std::ranges::none_of(all, isSelected)) SelectMakeItem(page->List.front());
}

void IdeaBookPresenter::SelectMakeItem(const Recipe& recipe) {
  _selected = recipe;
  QuestTasks tasks;
  if (Ask(ProjectScene::InformationUI(), "IsEventLock", false)) {
    const auto quest = Ask(ProjectScene::Quest(), "GetBaseQuestId", std::string());
    if (quest == "story03_05_v2" || quest == "story03_03") tasks = ProceedingTasks();
  }
  _view->SelectThumbnail(recipe);
  _view->DetailView().UpdateData(*recipe, tasks);
  _view->ProductionPopup().OnSelectItem(*recipe, _view->UITextureLoader());
}

QuestTasks IdeaBookPresenter::ProceedingTasks() const {
  return Reciprocate(ProjectScene::Quest(), "GetQuestProceedTaskData", "get").Or(QuestTasks());
}

Task<> IdeaBookPresenter::RequestRecipeList() {
  IdeaBookSeriesPopup& popup = _view->SeriesPopup();
  if (!_seriesListData || _seriesListData->List.empty()) {
    const ScreenLock waits(At(BASE), 0.3f);
    popup.Reset(IsCooking(), _view->UITextureLoader());
    RecipeSeriesListCommand command;
    command.Type = Type();
    command.Size = -1;
    command.Page = 1;
    auto series = co_await Try(Send(std::move(command)));
    if (!series) co_return;
    _seriesListData = *series;
    popup.UpdateData(*_seriesListData);
  }
  _series.Open(popup, At(BASE), 0.3f);
}

// ---- Making

void IdeaBookPresenter::ConfirmRecipeMakebulk(int count) {
  if (!_selected) return;
  const auto stamina = Main().GetUserStamina();
  if (!stamina || (stamina->Value < count && !stamina->IsActiveUnlimitedStamina())) {
    return Pipe(ProjectScene::CommonUI(), "ShowErrorToast", ErrorMessages::getMessage("point.noStamina"));
  }
  const auto make = [this, recipe = _selected, count] { _making = Start(*this, RequestRecipeMake(recipe, count)); };
  _view->ConfirmPopup().UpdateData(*_selected, count, make, [this] { _confirm.Close(); });
  _confirm.Open(_view->ConfirmPopup(), At(POPUP));
}

/// Closes the book, turns the player to the stove, makes the recipe and lets the results fly into the bag.
Task<> IdeaBookPresenter::RequestRecipeMake(Recipe recipe, int count) {
  constexpr double HIDE_SECONDS = 0.4, MAKE_SECONDS = 1.2;
  const IdeaBookOpenData furniture = _furniture;
  std::optional<AreaTouchLock> working(std::in_place, Main());
  RecentCodes::Add(History(), recipe->Code, HISTORY);
  _view->DetailView().ResetCounter();
  LeaveCounter(true);
  co_await Seconds(HIDE_SECONDS);

  Pipe(ProjectScene::Area(), "ChangeSelfAvatarDirectionToward", furniture.FurnitureCoord, "");
  const Vec3 avatar = Ask(ProjectScene::Area(), "SelfAvatarCoord", Vec3());
  RecipeMakeCommand command;
  command.X = int(furniture.FurnitureCoord.x);
  command.Y = int(furniture.FurnitureCoord.y);
  command.Z = int(furniture.FurnitureCoord.z);
  command.UserX = int(avatar.x);
  command.UserY = int(avatar.y);
  command.Recipe = recipe->Code;
  command.Num = count;
  const auto reply = co_await Send(std::move(command));
  reply->Code = Main().GetSelfAvatarData()->Code;
  Pipe(ProjectScene::Area(), "OnAreaMake", reply, furniture.Id);
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, reply->Drops);
  if (!reply->Drops.empty()) {
    co_await Seconds(MAKE_SECONDS);
    Pipe(ProjectScene::GlobalUI(), "OnAreaMake", reply);
    co_await Seconds(1);
  }
  working.reset();
  CounterPresenter::CloseOnLowMemory();
}

// ---- Closing

void IdeaBookPresenter::HideView() {
  _askingSeries.Cancel();
  for (auto* window : {&_series, &_hints, &_confirm, &_material, &_crystal}) window->Close();
  _view->HideUIMotion(true);
}

void IdeaBookPresenter::CloseOnLowMemory() {
  if (!_making.Active()) CounterPresenter::CloseOnLowMemory();
}

void IdeaBookPresenter::ShowPocket() {
  LeaveCounter();
  PipeWakeIfNotRunning(ProjectScene::Pocket(), "OpenPocket", "heal", "");
}

// ---- Cooking and crafting

class CookingBookPresenter final : public IdeaBookPresenter {
 public:
  std::string SceneName() const override { return "CookingBook"; }
};

class CraftBookPresenter final : public IdeaBookPresenter {
 public:
  std::string SceneName() const override { return "CraftBook"; }
};

REGISTER_COMPONENT(CookingBookPresenter);
REGISTER_COMPONENT(CraftBookPresenter);

}  // namespace Halvo
