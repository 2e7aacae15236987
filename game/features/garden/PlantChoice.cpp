#include "game/features/garden/PlantChoice.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/features/garden/GardeningModes.h"

namespace Halvo {

static const std::string RECOMMENDED = "recommend_plant", HISTORY = "history", SEARCH = "search";

void PlantChoice::Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  AreaUISubPresenter::Initialize(tools, main, std::move(loader));
  auto& list = View().PlantList();
  list.PreparePage = [this] { _plants.More(); };
  list.OnSelectCategoryTab = [this](const std::string& category) { Open(category); };
  list.RequestSearchPlant = [this](const std::string& word) { Open(SEARCH, word); };
  _plants.OnPage = [this](const Reply& reply) { OnPage(*reply); };
  _plants.OnFailed = [this] { View().PlantList().ForgetRequest(); };
}

void PlantChoice::Publish(MethodTable& methods) {
  methods.Add("HidePlantList", [this] { View().PlantList().HideUIMotion(true); });
  methods.Add("ResetPlantList", *this, &PlantChoice::ResetPlantList);
  methods.Add("RequestPlantList",
              [this](std::string category, int page) { page > 1 ? _plants.More() : Open(category); });
}

void PlantChoice::WillEnterArea() {
  if (Main().IsSelfArea()) ResetPlantList();
}

void PlantChoice::ShowPlantList() {
  const auto updated = Reciprocate(ProjectScene::Quest(), "GetQuestUpdateTime").Or(std::optional<DateTime>());
  const bool isAsItWas = updated && _questUpdateTime && *updated <= *_questUpdateTime;
  if (isAsItWas) {
    UpdateQuestMarks();
    // The list has the same plants, but a new level may have unlocked some of them.
    _category == HISTORY ? Open(HISTORY) : _plants.Refresh();
  } else {
    _questUpdateTime = updated;
    ResetPlantList();
  }
  View().PlantList().ShowUIMotion({*this, [this] {
                                     if (View().PlantList().LoadedPage() > 0) return;
                                     Model().IsFirstOpenPlantListAfterPlantMode = true;
                                     Open(RECOMMENDED);
                                   }});
}

// ---- The list

void PlantChoice::Open(const std::string& category, const std::string& word) {
  // Tapping the search tab also submits the field, which is empty then; the shown list stays.
  const bool isShown = _category == category && (_plants.IsWaiting() || _plants.LoadedPage() > 0);
  if (category == SEARCH && word.empty() && isShown) return;
  _category = category;
  _word = word;
  if (category == HISTORY) {
    const auto codes = Reciprocate(ProjectScene::Area(), "GetPlantHistory").Or(std::vector<std::string>());
    return _plants.Open(codes, [this](std::vector<std::string> some) {
      return Send(ItemGardenTargetListCommand{
          .Size = PAGE, .Page = 1, .Narrow = {.ItemCodeList = std::move(some), .Search = ""}});
    });
  }
  if (category == SEARCH && word.empty()) {  // no word was entered yet
    ResetPlantList();
    View().PlantList().SetPlantCategory(SEARCH);
    return View().PlantList().UpdateMaxPage(0);
  }
  _plants.Open([this, category, word](int page, int size) { return Load(category, word, page, size); });
}

Task<PlantChoice::Reply> PlantChoice::Load(std::string category, std::string word, int page, int size) {
  if (category == RECOMMENDED) {
    co_return co_await Send(ItemGardenRecommendListCommand{.Type = RECOMMENDED, .Page = page, .Size = size});
  }
  if (category == SEARCH) {
    co_return co_await Send(
        ItemGardenTargetListCommand{.Size = size, .Page = page, .Narrow = {.ItemCodeList = {}, .Search = word}});
  }
  co_return co_await Send(ItemListGardenItemCommand{.Size = size, .Type = category, .Page = page});
}

void PlantChoice::OnPage(const ItemListGardenItemData& reply) {
  auto& list = View().PlantList();
  const auto choose = [this](YRBaseButton& button, const std::shared_ptr<GardeningItemData>& plant) {
    button.OnClick([this, plant] { Host().Get<GardeningModes>()->OnSelectedPlant(plant); });
  };
  const size_t first = size_t(reply.Page - 1) * PAGE;
  if (_category == _shownCategory && list.HasThumbnails(first, reply.List)) {
    for (size_t i = 0; i < reply.List.size(); ++i)
      choose(list.UpdateThumbnail(first + i, *reply.List[i]), reply.List[i]);
    if (reply.Page == 1) list.UpdateMaxPage(reply.Maxpage, _category == SEARCH);
    UpdateQuestMarks();
    return list.Refresh();
  }
  if (reply.Page > 1 && first < list.ThumbnailCount()) {  // the list has changed on the server
    ResetPlantList();
    return Open(_category, _word);
  }
  if (reply.Page == 1) {
    const bool isEmpty = reply.List.empty();
    if (_category == RECOMMENDED && isEmpty && std::exchange(Model().IsFirstOpenPlantListAfterPlantMode, false))
      return Open("vegetable");
    list.ResetScrollPageView();
    list.SetPlantCategory(_category);
    _shownCategory = _category;
    list.UpdateMaxPage(isEmpty ? 0 : reply.Maxpage, _category == SEARCH);
  }
  for (auto& plant : reply.List) choose(list.AddThumbnail(*plant), plant);
  UpdateQuestMarks();
  list.Refresh();
}

void PlantChoice::UpdateQuestMarks() {
  View().PlantList().UpdateQuestProceedTaskData(
      Reciprocate(ProjectScene::Quest(), "GetQuestProceedTaskData", "plant").Or(DataList<EventTaskData>()));
}

/// Cancels pages that are still loading, too.
void PlantChoice::ResetPlantList() {
  _plants.Reset();
  View().PlantList().ResetScrollPageView();
}

REGISTER_COMPONENT(PlantChoice);

}  // namespace Halvo
