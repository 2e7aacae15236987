#include "engine/scene/ComponentRegistry.h"
#include "game/features/storage/StorageView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PagedSource.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

/// Screen for moving things into the storage and back: the closet holds clothes, the trunk room furniture.
class StoragePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Storage"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Open(const std::string& type);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr int PAGE = 40;

  void SelectTab(bool isPull);
  void SelectCategory(const std::string& category, const std::string& name);
  void RequestLocked();
  void RequestList();
  void OnPage(const StoredThings& page);
  void RestoreSelection(const StoredThings& page);
  void OnClickItem(const StoredThingRef& thing);
  Task<> ToggleFavorite(StoredThingRef thing);
  void ForgetSelection();
  void Confirm(bool isAll);
  Task<> Move(std::vector<std::string> codes);
  void OnClickClose();
  void HideUIMotion();
  void ReloadOpener();
  bool IsCloset() const { return _type == "closet"; }

  WeakRef<StorageView> _view;
  std::string _type;
  std::unique_ptr<StorageStock> _stock;
  PagedSource<StoredThings> _things{*this, PAGE};
  StorageShelf _shelf;
  std::string _categoryName;
  bool _isRenewal = false;  // the list on the screen is loaded again
  std::vector<StoredThingRef> _selected, _selectedBefore;
  StoredThingRef _touched;  // thing that was tapped last, selected or not
  bool _isShown = false, _isChanged = false;
  ModalOpener _confirm;
  ScreenLock _waiting, _leaving;
  TaskHandle _moving;
};

void StoragePresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &StoragePresenter::Open);
  methods.Add("AskAnew", [this] {  // favourites or places may have changed
    if (!_isShown) return;
    _isRenewal = true;
    _things.Refresh();
  });
}

void StoragePresenter::OnInitialize() {
  _view->Initialize(SceneName());
  auto& room = _view->Room();
  room.OnClickItem = [this](const StoredThingRef& thing) { OnClickItem(thing); };
  room.OnFavoriteItem = [this](const StoredThingRef& thing) { Start(*this, ToggleFavorite(thing)); };
  room.OnTappedMenuButton = [this](const std::string& key, const std::string& label) { SelectCategory(key, label); };
  room.OnKeywordSearch = [this](const std::string& keyword) {
    if (keyword == _shelf.Search) return;
    _shelf.Search = keyword;
    RequestList();  // without a lock, since the tap that ended the input may go on to press something
  };
  room.OnLoadPage = [this] { _things.More(); };
  room.PullTab().OnClick([this] { SelectTab(true); });
  room.PushTab().OnClick([this] { SelectTab(false); });
  room.ApplyButton().OnClick([this] { Confirm(false); });
  room.ApplyAllButton().OnClick([this] { Confirm(true); });
  room.DetailButton().OnClick([this] {
    if (_touched) Pipe(ProjectScene::CommonUI(), "ShowItemWindow", _touched->Item, Vec2{0, -2});
  });
  room.CloseButton().OnClick([this] { OnClickClose(); });
  room.HintButton().OnClick([this] { Hints::Open(Main(), _type); });
  _view->Confirm().CancelButton().OnClick([this] { _confirm.Close(); });
  _things.OnPage = [this](const auto& page) { OnPage(*page); };
  _things.OnFailed = [this] {
    _waiting.Release();
    _view->Room().ForgetPage();
    if (!_isShown) return HideUIMotion();       // nothing has been shown yet
    if (_things.LoadedPage() == 0) OnPage({});  // the shown things belong to another list
  };
}

void StoragePresenter::Open(const std::string& type) {
  _isShown = _isChanged = false;
  _type = type;
  if (IsCloset()) _stock = std::make_unique<ClosetStock>(Main());
  else _stock = std::make_unique<TrunkRoomStock>(Main());
  _view->Room().HideUIMotion(false);
  _view->Room().ApplyFormat(type);
  _view->Confirm().ApplyFormat(type);
  SelectTab(false);
}

// ---- Lists

void StoragePresenter::SelectTab(bool isPull) {
  _shelf = {.IsStored = isPull};
  _categoryName = "すべて";
  _view->Room().SelectTab(isPull);
  _view->Room().UpdateMenuButton(_shelf.Category, true);
  RequestLocked();
}

void StoragePresenter::SelectCategory(const std::string& category, const std::string& name) {
  if (category == "search" && category == _shelf.Category) return;  // the end of the input has requested the results
  _shelf.Category = category;
  _shelf.Search.clear();
  _categoryName = name;
  _view->Room().UpdateMenuButton(category, false);
  if (!_selected.empty()) {
    Pipe(ProjectScene::CommonUI(), "ShowToast", "カテゴリが変更になったためチェックを解除しました");
  }
  RequestLocked();
}

/// Requests the list and locks the old one until the answer comes.
void StoragePresenter::RequestLocked() {
  _waiting = ScreenLock(SceneCanvas::Storage::Base);
  RequestList();
}

void StoragePresenter::RequestList() {
  _isRenewal = false;
  _things.Open([this, shelf = _shelf](int page, int size) { return _stock->List(shelf, page, size); });
}

void StoragePresenter::OnPage(const StoredThings& page) {
  auto& room = _view->Room();
  if (_isRenewal) RestoreSelection(page);
  room.SetPage(page, _isRenewal);
  if (page.Page <= 1) {
    if (!_isRenewal) ForgetSelection();
    const bool canMove = page.Total > page.CountUsedByUser;
    canMove ? room.ApplyAllButton().Enable() : room.ApplyAllButton().Disable();
  }
  _waiting.Release();
  if (std::exchange(_isShown, true)) return;
  HideLoading();
  room.ShowUIMotion();
}

/// Selects what was selected before a renewal, unless it is gone.
void StoragePresenter::RestoreSelection(const StoredThings& page) {
  if (page.Page <= 1) _selectedBefore = std::exchange(_selected, {});
  for (const auto& thing : page.List) {
    const auto isSame = [&](const StoredThingRef& one) { return one && one->Item->Code == thing->Item->Code; };
    if (isSame(_touched)) _touched = thing;
    thing->IsSelected = !thing->IsInUse && std::ranges::any_of(_selectedBefore, isSame);
    if (thing->IsSelected) _selected.push_back(thing);
  }
  _selected.empty() ? _view->Room().ApplyButton().Disable() : _view->Room().ApplyButton().Enable();
}

// ---- Favourites

/// Changes the star at once, and changes it back if the server refuses.
Task<> StoragePresenter::ToggleFavorite(StoredThingRef thing) {
  const auto toggle = [this, thing] {
    thing->IsFavorite = !thing->IsFavorite.value_or(false);
    _view->Room().ShowMarks();
  };
  _isChanged = true;  // the scene below lists favourites, too
  _things.Reorder();
  toggle();
  const auto reply = co_await Try(_stock->ToggleFavorite(thing->Item->Code));
  if (!reply.Error) co_return;
  toggle();
  std::rethrow_exception(reply.Error);
}

// ---- Selection

void StoragePresenter::ForgetSelection() {
  auto& room = _view->Room();
  _selected.clear();
  _touched = nullptr;
  room.SetItemName("");
  room.DetailButton().Disable();
  room.ApplyButton().Disable();
}

void StoragePresenter::OnClickItem(const StoredThingRef& thing) {
  auto& room = _view->Room();
  const BaseItemData& item = *thing->Item;
  _touched = thing;
  std::erase(_selected, thing);
  if (thing->IsSelected) _selected.push_back(thing);
  room.SetItemName(item.Copyright.empty() ? item.Name : item.Name + "\n" + item.Copyright);
  room.DetailButton().Enable();
  _selected.empty() ? room.ApplyButton().Disable() : room.ApplyButton().Enable();
}

// ---- Moving

void StoragePresenter::Confirm(bool isAll) {
  std::vector<std::string> codes;
  if (!isAll) {
    for (const auto& thing : _selected) codes.push_back(thing->Item->Code);
  }
  auto& confirm = _view->Confirm();
  confirm.UpdateData(_shelf.IsStored, _categoryName, isAll ? std::nullopt : std::optional(int(codes.size())));
  confirm.ApplyButton().OnClick([this, codes] { _moving = Start(*this, Move(codes)); });
  _confirm.Open(confirm, SceneCanvas::Storage::Base);
}

Task<> StoragePresenter::Move(std::vector<std::string> codes) {
  _confirm.Close();
  const ScreenLock lock(SceneCanvas::Storage::Base);
  _isChanged = true;  // the things may have been moved even if the answer is lost
  const auto moved = co_await Try(_stock->Move(_shelf, std::move(codes)));
  RequestLocked();  // reloads the list, also after an error
  if (moved.Error) std::rethrow_exception(moved.Error);
}

// ---- Closing

void StoragePresenter::OnClickClose() {
  constexpr double CURTAIN = 0.3, FILLING = 0.4;
  _leaving = ScreenLock(SceneCanvas::Storage::Base);
  if (!_isChanged) return HideUIMotion();
  LoadingScreenLock(Main()).Detach();
  After(*this, CURTAIN, [this] {
    ReloadOpener();
    After(*this, FILLING, [this] {
      HideLoading();
      HideUIMotion();
    });
  });
}

/// Lets the scene below reload its list.
void StoragePresenter::ReloadOpener() {
  if (IsCloset()) {
    Pipe(ProjectScene::Dressup(), "ForceListReset");
    Pipe(ProjectScene::Dressup(), "OnSelectCategoryTab", "all", "");
  } else {
    Pipe(ProjectScene::AreaUI(), "OnSelectFurinuteCategoryTab", "all", "", true);
  }
}

void StoragePresenter::HideUIMotion() {
  if (!_isShown) HideLoading();
  _view->Room().HideUIMotion(true, {*this, [this] {
                                      Pipe(IsCloset() ? ProjectScene::Dressup() : ProjectScene::AreaUI(),
                                           "BackFromStorageScene");
                                      Main().CloseScene(ProjectScene::Storage());
                                    }});
}

REGISTER_COMPONENT(StoragePresenter);

}  // namespace Halvo
