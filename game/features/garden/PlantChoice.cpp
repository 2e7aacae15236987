#include "game/features/garden/PlantChoice.h"

#include "engine/scene/Kinds.h"
#include "game/core/services/ErrorMessages.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/features/garden/GardeningModes.h"

namespace Halvo {

static constexpr int PAGE = 24;
static const std::string RECOMMENDED = "recommend_plant", HISTORY = "history", SEARCH = "search";

void PlantChoice::Initialize(AreaUIPresenter& tools, IMainPresenter& main, Ref<ITextureLoader> loader) {
  AreaUITopic::Initialize(tools, main, std::move(loader));
  auto& list = View().PlantList();
  list.PreparePage = [this](const std::string& category, int page) { RequestPlantList(category, page); };
  list.OnSelectCategoryTab = [this](const std::string& category) { RequestPlantList(category, 1); };
  list.RequestSearchPlant = [this](const std::string& word) { SearchPlantList(word, 1); };
}

void PlantChoice::Publish(Calls& calls) {
  calls.Add("HidePlantList", [this] { View().PlantList().HideUIMotion(true); });
  calls.Add("ResetPlantList", *this, &PlantChoice::ResetPlantList);
  calls.Add("RequestPlantList", *this, &PlantChoice::RequestPlantList);
}

void PlantChoice::WillEnterArea() {
  if (Main().IsSelfArea()) ResetPlantList();
}

void PlantChoice::OnNormalMode() { View().PlantList().HideUIMotion(true); }

void PlantChoice::ShowPlantList() {
  const auto updated = Reciprocate(ProjectScene::Quest(), "GetQuestUpdateTime").Or(std::optional<DateTime>());
  const bool isAsItWas = updated && _questUpdateTime && *updated <= *_questUpdateTime;
  if (isAsItWas) {
    UpdateQuestMarks();
  } else {
    _questUpdateTime = updated;
    ResetPlantList();
  }
  View().PlantList().ShowUIMotion({*this, [this] {
                                     if (View().PlantList().LoadedPage() > 0) return;
                                     Model().IsFirstOpenPlantListAfterPlantMode = true;
                                     RequestPlantList(RECOMMENDED, 1);
                                   }});
}

// ---- requests

template <class T> void PlantChoice::SendListRequest(T command, Callback<void(ItemListGardenItemData&)> adapt) {
  const auto received = [this, adapt = std::move(adapt)](const Reply& reply) {
    if (adapt) adapt(*reply);
    OnReceivePlantableList(reply);
  };
  // The next scroll asks for it again.
  const auto failed = [this](const VeskClientException& error) {
    ShowErrorToast(ErrorMessages::getMessage(error.Key));
    View().PlantList().ForgetRequest();
  };
  Send(std::move(command), {*this, received}, {*this, failed});
}

void PlantChoice::RequestPlantList(const std::string& category, int page) {
  if (category == HISTORY) return GetPlantHistory(page);
  if (category == RECOMMENDED) {
    return SendListRequest(ItemGardenRecommendListCommand{.Type = RECOMMENDED, .Page = page, .Size = PAGE});
  }
  if (category == SEARCH) {
    if (page > 1) return SearchPlantList(_searchWord, page);
    if (Model().ItemListGardenItemData && Model().ItemListGardenItemData->Type == SEARCH) return;
    ResetPlantList();
    View().PlantList().SetPlantCategory(SEARCH);
    return View().PlantList().UpdateMaxPage(0);
  }
  _requests.Run(*this, [this, category, page] {
    SendListRequest(ItemListGardenItemCommand{.Size = PAGE, .Type = category, .Page = page});
  });
}

void PlantChoice::SearchPlantList(const std::string& word, int page) {
  _searchWord = word;
  ItemGardenTargetListCommand command{.Size = PAGE, .Page = page, .Narrow = {.ItemCodeList = {}, .Search = word}};
  SendListRequest(std::move(command), [this, page](ItemListGardenItemData& reply) {
    reply.Type = SEARCH;
    if (page == 1) ResetPlantList();  // another word, another list
  });
}

void PlantChoice::GetPlantHistory(int page) {
  const auto codes = Reciprocate(ProjectScene::Area(), "GetPlantHistory").Or(std::vector<std::string>());
  const int pages = std::max(1, (int(codes.size()) + PAGE - 1) / PAGE);
  const auto adapt = [page, pages](ItemListGardenItemData& reply) {
    reply.Type = HISTORY;
    reply.Page = page;
    reply.Size = PAGE;
    reply.Maxpage = pages;
  };
  if (page < 1 || page > pages) return;
  if (codes.empty()) {
    const auto none = std::make_shared<ItemListGardenItemData>();
    adapt(*none);
    return OnReceivePlantableList(none);
  }
  const auto first = codes.begin() + (page - 1) * PAGE, last = codes.begin() + std::min(int(codes.size()), page * PAGE);
  SendListRequest(
      ItemGardenTargetListCommand{.Size = PAGE, .Page = 1, .Narrow = {.ItemCodeList = {first, last}, .Search = ""}},
      adapt);
}

// ---- replies

void PlantChoice::OnReceivePlantableList(Reply reply) {
  AreaUIModel& model = Model();
  auto& list = View().PlantList();
  if (reply->Type == RECOMMENDED && reply->List.empty() &&
      std::exchange(model.IsFirstOpenPlantListAfterPlantMode, false)) {
    return RequestPlantList("vegetable", 1);
  }
  if (!model.ItemListGardenItemData || model.ItemListGardenItemData->Type != reply->Type) {
    ResetPlantList();
    list.SetPlantCategory(reply->Type);
    const bool isEmpty = reply->Maxpage <= 1 && reply->List.empty();
    list.UpdateMaxPage(isEmpty ? 0 : reply->Maxpage, reply->Type == SEARCH);
  }
  model.ItemListGardenItemData = reply;
  SetPlantListPageData(*reply);
}

void PlantChoice::SetPlantListPageData(const ItemListGardenItemData& reply) {
  auto& list = View().PlantList();
  if (list.LoadedPage() >= reply.Page) return;
  for (auto& plant : reply.List) {
    list.AddThumbnail(*plant).OnClick([this, plant] { Host().Get<GardeningModes>()->OnSelectedPlant(plant); });
  }
  UpdateQuestMarks();
  list.Refresh();
}

void PlantChoice::UpdateQuestMarks() {
  View().PlantList().UpdateQuestProceedTaskData(
      Reciprocate(ProjectScene::Quest(), "GetQuestProceedTaskData", "plant").Or(DataList<EventTaskData>()));
}

void PlantChoice::ResetPlantList() {
  Model().ItemListGardenItemData = nullptr;
  View().PlantList().ResetScrollPageView();
}

LAYOUT_KIND(PlantChoice);

}  // namespace Halvo
