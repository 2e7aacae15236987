// The part of EditTools that handles the furniture list, selected pieces and counts.
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Input.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/StringUtility.h"
#include "game/features/garden/EditTools.h"
#include "game/features/garden/FurnitureCategories.h"

namespace Halvo {

// ---- The list

static UserFurnitureTargetListCommand::Filter FilterFor(const std::string& tab) {
  static const std::vector<std::string> ALL{"soil",        "furniture",  "mannequin", "bbs",        "production",
                                            "otherportal", "goods",      "house",     "other",      "doll",
                                            "tree",        "foundation", "landsky",   "foreground", "background"};
  if (tab == "all" || tab == "search" || tab == "favorite")
    return {.CategoryList = ALL, .IsFavorite = tab == "favorite"};
  if (tab == "goods") return {.CategoryList = {"goods", "doll"}};
  if (tab == "furniture") return {.CategoryList = {"furniture", "mannequin"}};
  if (tab == "production") return {.CategoryList = {"bbs", "otherportal", "production"}};
  return {.CategoryList = {tab}};
}

void EditTools::OpenFurnitureList(const std::string& category) {
  _tab = category.empty() ? "all" : category;
  const bool isHistory = _tab == "history";
  auto filter = isHistory ? UserFurnitureTargetListCommand::Filter() : FilterFor(_tab);
  filter.Search = _searchWord;
  // Each page sends all codes, since only the server knows which of these pieces are in the trunk room.
  if (isHistory) filter.ItemCodeList = AskArea("GetFurnitureHistory", std::vector<std::string>());
  const bool isEmpty = isHistory && filter.ItemCodeList.empty();  // an empty list of codes would match everything
  _furniture.Open([this, filter, isEmpty](int page, int size) -> Task<FurniturePage> {
    if (isEmpty) co_return std::make_shared<UserFurnitureTargetListData>();
    co_return co_await Send(UserFurnitureTargetListCommand{.Size = size, .Page = page, .Narrow = filter});
  });
}

DataList<EventTaskData> EditTools::QuestTasks() const {
  DataList<EventTaskData> tasks;
  if (!Reciprocate(ProjectScene::InformationUI(), "IsEventLock").Or(false)) return tasks;
  for (const char* const kind : {"areaSave", "furnitureReplace"}) {
    const auto some = Reciprocate(ProjectScene::Quest(), "GetQuestProceedTaskData", kind).Or(DataList<EventTaskData>());
    tasks.insert(tasks.end(), some.begin(), some.end());
  }
  return tasks;
}

void EditTools::OnFurniturePage(const UserFurnitureTargetListData& reply) {
  if (_furniture.LoadedPage() == 1) _editModeView->ItemList().ResetScrollPageView();
  _stock.Add(reply.List);
  for (auto& item : reply.List) {
    if (!FurnitureCategories::IsScenery(*item) && item->Category != "soil") LoadDescriptionThen(item->Code, {});
  }
  _editModeView->ItemList().SetFurniture(reply.List, reply, QuestTasks());
}

void EditTools::OnSelectFurinuteCategoryTab(const std::string& category, const std::string& subCategory,
                                            bool isNeedReset) {
  _searchWord.clear();
  if (isNeedReset) {  // pieces were moved to the trunk room or out of it
    _stock.ClearItems();
    const bool isChosen = !_editModeView->SelectedItemBalloon().SelectedItemCode.empty();
    _editModeView->HideSelectedItemBalloon(true);
    // The hint was about the piece that is deselected now.
    if (isChosen && !_editModeView->ItemList().IsUp()) _editModeView->HideDescription(true);
    CallArea("CancelEditPreparingFurniture");
  }
  _editModeView->ItemList().SetCategory(category, subCategory);
  OpenFurnitureList(category);
  if (FurnitureCategories::IsScenery(category)) CallArea("ZoomCameraMin");  // shows the whole scenery
  else CallArea("LeaveLandscape");
}

void EditTools::SearchFurnitureList(const std::string& word) {
  if (word.empty() && _searchWord.empty()) return;
  _searchWord = word;
  OpenFurnitureList(_tab);
}

void EditTools::FavoriteFurniture(const Item& item) {
  _furniture.Reorder();
  const auto changed = [this, code = item->Code] {
    const Item known = _stock.Find(code);
    if (!known) return;
    known->SetFavorite(!known->Favorite());
    _editModeView->ItemList().UpdateFurniture(*known);
  };
  const auto fail = [this, code = item->Code](const VeskClientException& error) {
    if (!error.IsOutcomeUnknown()) return ShowErrorToast("お気に入りに失敗しました");
    _uncertainStars.push_back(code);
    _starCheck = Refetch.Subscribe(*this, [this] { CheckStars(); });
  };
  Send(UserFurnitureFavoriteCommand{.Code = item->Code}, {*this, changed}, {*this, fail});
}

/// Requests the favourite marks that may have changed because a reply was lost. Sending a change again would undo it.
void EditTools::CheckStars() {
  UserFurnitureTargetListCommand command{
      .Size = int32_t(_uncertainStars.size()), .Page = 1, .Narrow = {.ItemCodeList = _uncertainStars}};
  const auto show = [this](const std::shared_ptr<UserFurnitureTargetListData>& reply) {
    _starCheck.Cancel();
    _uncertainStars.clear();
    for (auto& item : reply->List) {
      const Item known = _stock.Find(item->Code);
      if (!known) continue;
      known->SetFavorite(item->Favorite());
      _editModeView->ItemList().UpdateFurniture(*known);
    }
  };
  Send(std::move(command), {*this, show}, [](const VeskClientException&) {});  // asks again after the next login
}

// ---- Selecting in the list

void EditTools::LoadDescriptionThen(const std::string& code, Callback<void(const FurnitureDescription&)> then) {
  const auto known = _stock.Descriptions.find(code);
  if (known != _stock.Descriptions.end()) return then(known->second);
  Start(*this, LoadDescription(code, std::move(then)));
}

Task<> EditTools::LoadDescription(std::string code, Callback<void(const FurnitureDescription&)> then) {
  const auto description = co_await FurnitureDescription::Load(*Main().ContentLoader(), code);
  _stock.Descriptions[code] = description;
  then(description);
}

void EditTools::SelectFurniture(const Item& item, Action complete) {
  auto& view = *_editModeView;
  const std::string& code = item->Code;
  _loadingSelectFurnitureMetaCode.clear();
  _isDraggedOut = false;
  view.HideDescription(true);
  view.ItemList().Lower(true, true);
  if (FurnitureCategories::IsScenery(*item)) {
    SelectScenery(item);
    return complete();
  }
  const bool isSoil = FurnitureCategories::IsSoil(code);
  view.UpdateSelectedItem(item, _stock.UsableCount(code), _stock.RemainingCapacity(isSoil), 0.18f);
  SetType(EditModeType::Place());
  if (item->Category == "soil") {
    Pipe(ProjectScene::Area(), "EditPutSoil", item);
    return complete();
  }
  if (!_stock.Descriptions.contains(code)) CallArea("CancelEditPreparingFurniture");
  _loadingSelectFurnitureMetaCode = code;
  LoadDescriptionThen(code, [this, item, complete](const FurnitureDescription& description) {
    if (_loadingSelectFurnitureMetaCode != item->Code) return;  // another piece was selected meanwhile
    _loadingSelectFurnitureMetaCode.clear();
    const auto mode = ModeUtility::CurrentAreaMode;
    const bool isChoosing = mode >= SelectMode::SelectFurniture && mode <= SelectMode::EditMoveFree;
    if (!isChoosing || _editModeView->SelectedItemBalloon().SelectedItemCode != item->Code) return;
    Pipe(ProjectScene::Area(), "EditPutFurniture", item, description);
    complete();
    if (!std::exchange(_isDraggedOut, false) || Input::Touches().empty()) return;
    CallArea("EditStartPullOutFurniture");
    PullOutFurniture(Input::Touches().front().Position);
  });
}

/// Scenery is placed at once. Selecting the one in use removes it.
void EditTools::SelectScenery(const Item& item) {
  if (const Item before = _stock.ToggleScenery(item)) ShowNumbers(before->Code);
  ShowNumbers(item->Code);
  Pipe(ProjectScene::Area(), "EditPutReplacementFurniture", item);
  _editModeView->HideSelectedItemBalloon(true);
  CallArea("ZoomCameraMin");
}

// ---- Dragging into the garden

void EditTools::PullOutFurnitureFromItemList(const Item& item, Vec2 screen) {
  if (FurnitureCategories::IsScenery(*item) && _stock.UsableCount(item->Code) > 0) {
    // Scenery needs no position, so it isn't held. Dragging never removes the scenery in use; only a tap does.
    if (!_stock.IsSceneryInUse(*item)) SelectFurniture(item);
    return;
  }
  if (!CanPut(item->Code)) return;
  SelectFurniture(item, [this, screen] {
    CallArea("EditStartPullOutFurniture");
    PullOutFurniture(screen);
  });
}

void EditTools::PullOutFurniture(Vec2 screen) {
  const std::string& code = _editModeView->SelectedItemBalloon().SelectedItemCode;
  if (!CanPut(code)) return;
  _isDraggedOut = _loadingSelectFurnitureMetaCode == code;
  if (!_isDraggedOut) Pipe(ProjectScene::Area(), "EditPullOutFurniture", screen);
}

// ---- Selecting in the garden

void EditTools::SelectAreaFurniture(const std::string& code, bool showBalloon) {
  if (code.empty()) return _editModeView->HideSelectedItemBalloon(true);
  DisablePortalContinuousPut(code);
  if (const Item known = _stock.Find(code)) {
    if (showBalloon) ShowSelectedAreaFurniture(known);
  } else if (FurnitureCategories::IsPortal(code)) {
    auto portal = std::make_shared<FurnitureData>();
    portal->Code = code;
    portal->Name = "出現位置";
    portal->SetQuantity(1);
    portal->IsUse = portal->Unique = true;
    RecieveSelectAreaFurniture(portal, showBalloon);
  } else {
    // Until the record is loaded, the balloon would show the last piece, but give copies of this one.
    if (showBalloon) _editModeView->HideSelectedItemBalloon(true);
    _areaFurnitureRequests.Run(*this, [this, code, showBalloon] { RequestAreaFurniture(code, showBalloon); });
  }
}

UserFurnitureTargetListCommand EditTools::RequestFor(const std::string& code) {
  return {.Size = 1, .Page = 1, .Narrow = {.ItemCodeList = {code}}};
}

void EditTools::RequestAreaFurniture(const std::string& code, bool showBalloon) {
  Send(RequestFor(code), {*this, [this, showBalloon](const std::shared_ptr<UserFurnitureTargetListData>& reply) {
                            if (!reply->List.empty()) RecieveSelectAreaFurniture(reply->List.front(), showBalloon);
                          }});
}

/// Stores the piece selected in the garden. Shows it only if it is still held when the answer arrives.
void EditTools::RecieveSelectAreaFurniture(const Item& item, bool showBalloon) {
  _stock.Add(item);
  if (showBalloon && IsHeld(item->Code)) ShowSelectedAreaFurniture(item);
}

/// Shows the piece in the balloon, and prepares another one that can be dragged out of it.
void EditTools::ShowSelectedAreaFurniture(const Item& item) {
  const std::string& code = item->Code;
  const bool isSoil = FurnitureCategories::IsSoil(code);
  _editModeView->UpdateSelectedItem(item, _stock.UsableCount(code), _stock.RemainingCapacity(isSoil), 0);
  DisablePortalContinuousPut(code);
  const auto prepare = [this, code](const FurnitureDescription& description) {
    Pipe(ProjectScene::Area(), "PrepareFurniture", code, description);
  };
  if (isSoil) prepare({});
  else if (!FurnitureCategories::IsScenery(*item) && item->Category != "soil") LoadDescriptionThen(code, prepare);
}

// ---- Counts

std::string EditTools::LimitText(bool isSoil) const {
  return isSoil ? StringUtility::join("畑の最大配置上限（", _stock.SoilCapacity->Max, "個）に達し")
                : StringUtility::join("家具の最大配置上限（", FurnitureStock::MAX_FURNITURE, "個）に達し");
}

bool EditTools::CanPut(const std::string& code) {
  const bool isSoil = FurnitureCategories::IsSoil(code);
  std::string why;
  if (_stock.UsableCount(code) < 1) why = "所持している分は全て使用されています";
  // The limit is unknown: request it, and let the player try again.
  else if (isSoil && !_stock.SoilCapacity) return RequestSoilCapacity(), false;
  else if (_stock.RemainingCapacity(isSoil) < 1) why = LimitText(isSoil) + "ています";
  else if (FurnitureCategories::IsOtherPortal(code) && _stock.HasOtherPortal)
    why = "他トブ出現位置はすでに配置されています";
  if (why.empty()) return true;
  ShowErrorToast(why);
  return false;
}

void EditTools::Book(const std::string& code, int count) {
  _stock.AddPlaced(code, count);
  ShowCapacity(FurnitureCategories::IsSoil(code));
  ShowNumbers(code);
}

void EditTools::ShowNumbers(const std::string& code) {
  const Item item = _stock.Find(code);
  if (!item) return;
  _stock.UpdateCounts(*item);
  _editModeView->ItemList().UpdateFurniture(*item);
}

void EditTools::ShowCapacity(bool isSoil) {
  if (!isSoil) _editModeView->SetFurnitureCountText(_stock.FurnitureCapacity, FurnitureStock::MAX_FURNITURE);
  else if (_stock.SoilCapacity) _editModeView->SetSoilCountText(_stock.SoilCapacity->Value, _stock.SoilCapacity->Max);
}

void EditTools::OnEditFurniturePut(const std::string& code) {
  const bool isAllowed = CanPut(code), isSoil = FurnitureCategories::IsSoil(code);
  Book(code, 1);
  if (!isAllowed) {
    CallArea("EditRemoveFurniture");  // the removed piece is also subtracted from the counts again
    return CallArea("CancelEditPreparingFurniture");
  }
  const int left = _stock.UsableCount(code);
  _editModeView->UpdateSelectedItemUsableQuantity(left, _stock.RemainingCapacity(isSoil));
  if (left < 1) CallArea("CancelEditPreparingFurniture");
  if (_stock.RemainingCapacity(isSoil) < 1) ShowErrorToast(LimitText(isSoil) + "ました");
}

void EditTools::OnEditFurnitureRemoved(const OrderedMap<int>& counts) {
  const std::string chosen = _editModeView->SelectedItemBalloon().SelectedItemCode;
  const bool isSoil = FurnitureCategories::IsSoil(chosen);
  const int before = _stock.UsableCount(chosen);
  for (auto& [code, count] : counts) Book(code, -count);
  const int now = _stock.UsableCount(chosen);
  if (before > 0 || now < 1) _editModeView->UpdateSelectedItemUsableQuantity(now, _stock.RemainingCapacity(isSoil));
  else ShowSelectedAreaFurniture(_stock.Find(chosen));
}

}  // namespace Halvo
