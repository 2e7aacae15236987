#include "game/features/dressup/DressupPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/WayOut.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {

using Canvas = SceneCanvas::Dressup;

void DressupPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OnSelectCategoryTab", *this, &DressupPresenter::OnSelectCategoryTab);
  methods.Add("ForceListReset", [] {});  // not needed: each list starts with page 1
  methods.Add("BackFromStorageScene", *this, &DressupPresenter::BackFromStorageScene);
  methods.Add("BackFromStyleBookScene", *this, &DressupPresenter::BackFromStyleBookScene);
  methods.Add("UpdateDressup", *this, &DressupPresenter::UpdateDressup);
  methods.Add("IsUnfinished", [this] { return _isEdited || _isSaving; });
  methods.Add("AskBeforeBack", *this, &DressupPresenter::AskBeforeBack);
  methods.Add("AskAnew", [this] {  // the look may be saved, but its pictures aren't
    if (const auto save = std::exchange(_saveAgain, {})) save();
    if (!_uncertainStars.empty()) Start(*this, CheckStars());
  });
}

void DressupPresenter::OnInitialize() {
  _data = ToTryOn(*Main().GetSelfAvatarData());
  DressupListView& list = _view->List();
  list.IsWorn = [this](const std::string& code) { return Outfit::Wears(Body(), code); };
  list.CanSelect = [this] { return !_view->Preview().NowLoading(); };
  list.OnTouchedItem = [this](const Item& item) { PrepareItem(item); };
  list.OnSelectedItem = [this](const Item& item) { OnSelectedItem(item); };
  list.OnFavoriteItem = [this](const Item& item) { RequestFavoriteItem(item); };
  list.PreparePage = [this] { _clothes.More(); };
  list.RequestSearch = [this](const std::string& word) { RequestSearch(word); };
  CreateListView& faces = _view->CreateList();
  faces.IsUsed = [this](const CreateItemData& item) { return CreateConfiguration::IsUsed(item, Body()); };
  faces.OnSelectedItem = [this](const CreateItemData& item) { OnSelectedBodyParts(item); };
  faces.OnSelectedColor = [this](int32_t index) { OnSelectedColor(index); };

  _view->Initialize(SceneName());
  list.TabsView().OnSelectTab = [this](const std::string& tab, const std::string&) { OnSelectCategoryTab(tab, ""); };
  faces.TabsView().OnSelectTab = [this](const std::string& tab, const std::string&) { OnSelectCreateCategoryTab(tab); };
  _view->CloseButton().OnClick([this] { CloseScene(); });
  _view->SaveButton().OnClick([this] { Save(); });
  _view->DressupButton().OnClick([this] { ShowDressupView(); });
  _view->AvatarMakeButton().OnClick([this] { ShowCreateView(); });
  _view->RemoveAllButton().OnClick([this] { RemoveAllClothes(); });
  _view->ChangeClothesButton().OnClick([this] { SetNaked(!_isNaked); });
  for (auto* const button : {&_view->PositionUpButton(), &_view->PositionDownButton()})
    button->TakesDoubleClicks = true;
  _view->PositionUpButton().OnClick([this] { UpdatePartsPosition(-1); });
  _view->PositionResetButton().OnClick([this] { UpdatePartsPosition(0); });
  _view->PositionDownButton().OnClick([this] { UpdatePartsPosition(1); });
  _view->PreviewButton().OnClick([this] {
    _view->PreviewButton().Disable();
    UpdatePreview();
  });
  _view->AlertWindow().OnClickClose = [this] { _alert.Close(); };
  _view->StorageButton().OnClick([this] {
    OnLeaveFor("見ためを保存して\nクローゼットを開きます。\nよろしいですか？", [this] { OpenStorage(); });
  });
  _view->StyleBookButton().OnClick(
      [this] { OnLeaveFor("見ためを保存して\n見ため帳を開きます。\nよろしいですか？", [this] { OpenStyleBook(); }); });
  if (!LocalPreferences::TurnOffDressupShare.Get()) _view->ShareCheckBox().Select();

  OnSelectCategoryTab("all", "");
  ShowDressupView();
  ShowCreateTab("face");
  HideLoading(false);
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  UpdatePreview([this] {
    AnalyticsManager::Instance().Track(AnalyticsManager::Event_Dressup);
    if (!LocalPreferences::ArePortraitsOld.Get() || !_view->Preview().IsLatest()) return;
    // The last saving was interrupted before its pictures were sent.
    _isSaving = _keepScene = true;
    _openScene = [this] { BackFromStorageScene(); };
    Start(*this, ShowToOthers());
  });
  _isOpen = true;
}

/// Copies the avatar without the player's code, so that a look that is only tried on isn't cached as the player's own.
std::shared_ptr<AvatarData> DressupPresenter::ToTryOn(const AvatarData& self) {
  const auto data = std::make_shared<AvatarData>();
  data->Code = "dressup_preview";
  data->Body = self.Body ? self.Body->Clone() : std::make_shared<BodyData>();
  BodyData& body = *data->Body;
  const auto complete = [](auto& record) {
    if (!record) record = std::make_shared<typename std::remove_reference_t<decltype(record)>::element_type>();
  };
  complete(body.Part);
  complete(body.Color);
  complete(body.Position);
  complete(body.Faceparts);
  return data;
}

// ---- clothes

void DressupPresenter::OnSelectCategoryTab(const std::string& category, const std::string&) {
  _searched.clear();
  if (category != "search") return RequestItemList(category, "");
  _clothes.Reset();
  _view->List().ResetScrollView();
  _view->List().UpdateCategory(category);
}

/// Searches for a word, unless its results are already shown. Otherwise a tap on the list, which also ends the input,
/// would reload the list under the finger.
void DressupPresenter::RequestSearch(const std::string& word) {
  const bool isListed = _clothes.IsWaiting() || _clothes.LoadedPage() > 0;
  if (isListed && word == _searched) return;
  _searched = word;
  RequestItemList("search", word);
}

void DressupPresenter::RequestItemList(const std::string& tab, const std::string& word) {
  UserClothListCommand::Filter narrow{
      .ItemList = {}, .Search = word, .Category = "all", .IsFavorite = tab == "favorite"};
  if (tab == "wearing") {
    narrow.ItemList = Body().Item;
    for (const auto& code : {Body().Faceparts->Eye, Body().Faceparts->Mouth}) {
      if (code && !code->empty()) narrow.ItemList.push_back(*code);
    }
    if (narrow.ItemList.empty()) {  // an empty filter would list everything
      _clothes.Reset();
      UserClothListData nothing;
      nothing.Page = 1;
      return OnReceiveList(tab, nothing);
    }
  } else if (tab != "favorite" && tab != "search") {
    narrow.Category = tab;
  }
  _clothes.OnPage = [this, tab](const auto& page) { OnReceiveList(tab, *page); };
  _clothes.OnFailed = [this] { _view->List().ForgetRequest(); };
  _clothes.Open([this, narrow](int page, int size) {
    return Send(UserClothListCommand{.Page = page, .Size = size, .IsCloset = false, .Narrow = narrow});
  });
}

void DressupPresenter::OnReceiveList(const std::string& tab, const UserClothListData& page) {
  if (page.Page == 1) _view->List().UpdateCategory(tab);
  _view->List().SetItem(page);
  if (tab == "all") AnalyticsManager::Instance().SetUserProfile("ユーザー情報_きせかえアイテム数", page.Total);
}

void DressupPresenter::RequestFavoriteItem(const Item& item) {
  _view->Preview().ForgetPrepared();
  _clothes.Reorder();
  const auto onReply = [this, item](const auto& reply) {
    if (!reply->Success) return ShowErrorToast("お気に入りに失敗しました");
    item->SetFavorite(!item->Favorite());
    _view->List().UpdateMarks();
  };
  const auto fail = [this, item](const VeskClientException& error) {
    if (error.IsOutcomeUnknown()) _uncertainStars.push_back(item);
    RequestError(error, Main()).Report();
  };
  Send(UserClothFavoriteCommand{.Code = item->Code}, {*this, onReply}, {*this, fail});
}

/// Asks for the stars of items for which the reply was lost: touching a star turns it around.
Task<> DressupPresenter::CheckStars() {
  const auto items = std::exchange(_uncertainStars, {});
  UserClothListCommand command{.Page = 1, .Size = int32_t(items.size()), .Narrow = {.Category = "all"}};
  for (const Item& item : items) command.Narrow.ItemList.push_back(item->Code);
  const auto reply = co_await Try(Send(std::move(command)));
  if (!reply) {  // asks again after the next login
    _uncertainStars.insert(_uncertainStars.end(), items.begin(), items.end());
    co_return;
  }
  for (const Item& item : items) {
    for (auto& known : (*reply.Value)->List) {
      if (known->Code == item->Code) item->SetFavorite(known->Favorite());
    }
  }
  _view->List().UpdateMarks();
}

/// Preloads the look with this piece while it isn't clear yet whether the tap is a single or a double one.
void DressupPresenter::PrepareItem(const Item& item) {
  if (LocalPreferences::LowMemoryMode.Get()) return;
  const auto next = _data->Clone();
  if (Outfit::Toggle(*next, item->Code) == Outfit::Limit::None) _view->Preview().Prepare(*next->Body);
}

void DressupPresenter::OnSelectedItem(const Item& item) {
  if (_view->Preview().NowLoading()) return;
  const Outfit::Limit limit = Outfit::Toggle(*_data, item->Code);
  if (limit == Outfit::Limit::None) return OnEdited();
  _view->SetLimitAlert(limit);
  _alert.Open(_view->AlertWindow(), Canvas::Middle);
}

void DressupPresenter::RemoveAllClothes() {
  if (_view->Preview().NowLoading()) return;
  _view->List().ForgetTap();
  Outfit::TakeOffAll(Body());
  OnEdited();
}

// ---- the face

void DressupPresenter::OnSelectCreateCategoryTab(const std::string& tab) {
  if (tab != _createCategory) ShowCreateTab(tab);
}

void DressupPresenter::ShowCreateTab(const std::string& tab) {
  _createCategory = tab;
  _createSubCategory.clear();
  _view->CreateList().ShowTab(tab);
  const int32_t* const color = CreateConfiguration::ColorOf(tab, Body());
  _view->CreateList().UpdateColorChip(tab, color ? *color : -1);
  _view->SelectPositionButton(CreateConfiguration::HeightOf(tab, Body()));
}

void DressupPresenter::OnSelectedBodyParts(const CreateItemData& item) {
  const bool isChanged = CreateConfiguration::Use(item, Body());
  _view->CreateList().UpdateMarks();
  if (item.Category == "make") {
    _createSubCategory = item.Index > 0 ? item.SubCategory : "";
    const int32_t* const color = CreateConfiguration::ColorOf(_createSubCategory, Body());
    _view->CreateList().UpdateColorChip(_createSubCategory, color ? *color : -1);
  }
  if (isChanged) OnEdited();
}

void DressupPresenter::OnSelectedColor(int32_t index) {
  const std::string& category = _createCategory == "make" ? _createSubCategory : _createCategory;
  int32_t* const color = CreateConfiguration::ColorOf(category, Body());
  if (color && std::exchange(*color, index) != index) OnEdited();
}

void DressupPresenter::UpdatePartsPosition(int32_t step) {
  int32_t* const height = CreateConfiguration::HeightOf(_createCategory, Body());
  if (!height) return;
  const bool isChanged = std::exchange(*height, step) != step;
  _view->SelectPositionButton(height);
  if (isChanged) OnEdited();
}

// ---- The mirror

void DressupPresenter::OnEdited() {
  _isEdited = true;
  _view->List().UpdateMarks();
  _view->PreviewButton().Enable();
  if (LocalPreferences::LowMemoryMode.Get()) return;
  UpdatePreview([this] {
    if (!_view->Preview().IsLatest()) TakeBack();
  });
}

/// Takes back a change that the mirror couldn't show: the player would save it unseen, and the next look would wait for
/// the same files. What is being saved stays, since others see it already.
void DressupPresenter::TakeBack() {
  if (!_shown || _isSaving) return;
  _data->Body = _shown->Clone();
  _view->List().UpdateMarks();
  ShowCreateTab(_createCategory);
}

void DressupPresenter::UpdatePreview(Callback<void()> onComplete) {
  if (_view->Preview().NowLoading()) return;
  const auto look = Body().Clone(), body = Body().Clone();
  if (_isNaked) Outfit::TakeOffAll(*body);
  const AsyncResult<> made;
  _view->Preview().UpdateAvatar(*body, made);
  const auto wait = [this, made, look, onComplete]() -> Task<> {
    {
      const ScreenLock making(Canvas::Front);
      const auto shown = co_await Try(WithWayOut(Main(), made));
      if (!shown) _view->Preview().GiveUp();
      if (_view->Preview().IsLatest()) _shown = look;
    }
    onComplete();
  };
  Start(*this, wait);
}

void DressupPresenter::SetNaked(bool isNaked) {
  _view->UpdateChangeClothesButton(isNaked);
  if (std::exchange(_isNaked, isNaked) != isNaked) UpdatePreview();
}

void DressupPresenter::ShowCreateView() {
  _view->ShowList(true);
  _view->Preview().ShowFace();
}

void DressupPresenter::ShowDressupView() {
  SetNaked(false);
  _view->ShowList(false);
}

REGISTER_COMPONENT(DressupPresenter);

}  // namespace Halvo
