#include "game/features/designs/AreaDesignPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

using Canvas = SceneCanvas::AreaDesign;

static constexpr int BASE = int(Canvas::Base), BASE_LOCK = int(Canvas::BaseLock);
static constexpr float DIM = 0.5f;
static const char* const BINDING = "AreaDesign.UpdateStatus";

void AreaDesignPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenAreaDesign", *this, &AreaDesignPresenter::OpenAreaDesign);
  methods.Add("AskAnew", [this] {  // the lost answer may have saved a garden or bought a slot
    if (!_model.CurrentType.empty()) Reload(_model.CurrentType, false);
  });
}

void AreaDesignPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->EndButton().OnClick([this] { Leave(); });
  auto& items = _view->AreaDesignItemListView();
  items.OnClose = {*this, [this] { _view->AreaDesignItemListView().Hide(); }};
  items.ShowItemDetail = {*this, [this](const std::shared_ptr<DesignPreviewItemData>& item) {
                            Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, Vec2{0, -2});
                          }};
  _view->RequestItemList = {*this, [this](const std::string& type, const std::string& code) {
                              RequestPreviewAreaDesign(type, code, [this](const Preview& preview) {
                                _view->AreaDesignItemListView().UpdateData(*preview);
                                _view->AreaDesignItemListView().Show();
                              });
                            }};
  _view->DecideAreaDesign = {*this, [this](const std::string& type, const std::string& code) {
                               ShowItemsConfirmAreaDesignWindow(type, code);
                             }};
  _view->RemoveAreaDesign = {*this, [this](const std::string& storageCode, const std::string& title) {
                               ShowConfirmRemoveAreaDesignWindow(storageCode, title);
                             }};
  _view->HintButton().OnClick([this] { ShowHint(); });
  _view->AreaDesignTabView().RecordsTab->OnClick([this] { OnTab(true); });
  _view->AreaDesignTabView().BluePrintTab->OnClick([this] { OnTab(false); });
  auto& slot = _view->AreaDesignAddSlotView();
  slot.SubmitButton->OnClick(
      [this] { Start(*this, RequestDesignStorageExpand(_view->AreaDesignAddSlotView().StorageCode())); });
  slot.GemPurchaseButton->OnClick([this] { ShowGemShop(); });
  slot.CancelButton->OnClick([this] { HideAddSlot(); });
  _view->AreaDesignCurrencyView().GemBar->RightButton->OnClick([this] { ShowGemShop(); });
  _view->AreaDesignListView().ReadMoreButton().OnClick([this] { ReadMore(); });

  LockLocalScreen(BASE_LOCK);  // blocks the garden behind this scene
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](const std::shared_ptr<UserStatusData>& status) {
                                                      _view->UpdateUserCoin(status->TesselCoin->Balance);
                                                    }}));
}

std::string AreaDesignPresenter::UserCode() const {
  const auto avatar = Main().GetSelfAvatarData();
  return avatar ? avatar->Code : "";
}

// ---- Opening and closing

Task<> AreaDesignPresenter::OpenAreaDesign() {
  LoadingScreenLock waiting(Main());
  // Draws the garden here, since that takes longer than a frame, which isn't visible behind the loading screen. The
  // garden doesn't change while this scene is open.
  _garden = Ask(ProjectScene::Area(), "CaptureAreaDesign", TextureRef());
  _view->AreaDesignPopup().SetGardenPicture(_garden);
  const auto first = co_await Try(Send(ListCommandFor("user", 1)));
  if (!first) {  // nothing can be shown without the list
    Leave();
    std::rethrow_exception(first.Error);
  }
  ReceiveAreaDesignList(**first.Value, true);
  waiting.Release();
  _view->ShowUIMotion();
}

void AreaDesignPresenter::Leave() {
  _previewRequest.Cancel();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  _view->HideUIMotion(true);
  Pipe(ProjectScene::AreaUI(), "EndAreaDesign", false);
  After(*this, 0.64, [this] {
    UnlockLocalScreen(BASE_LOCK);
    CloseAreaDesignScene();
  });
}

void AreaDesignPresenter::CloseAreaDesignScene() {
  Main().Unbinding(BINDING);
  Main().CloseScene(ProjectScene::AreaDesign());
}

// ---- Lists

DesignListCommand AreaDesignPresenter::ListCommandFor(const std::string& type, int page) {
  constexpr int SIZE = 5;
  return {.Type = type, .Page = page, .Size = SIZE};
}

void AreaDesignPresenter::RequestAreaDesignList(const std::string& type, int page,
                                                Callback<void(const List&)> receive) {
  _listRequest = Start(*this, [=, this]() -> Task<> { receive(co_await Send(ListCommandFor(type, page))); });
}

void AreaDesignPresenter::Reload(const std::string& type, bool updateSelect) {
  RequestAreaDesignList(type, 1,
                        [this, updateSelect](const List& reply) { ReceiveAreaDesignList(*reply, updateSelect); });
}

/// The tabs switch once the list has arrived.
void AreaDesignPresenter::OnTab(bool records) {
  _previewRequest.Cancel();
  RequestAreaDesignList(records ? "user" : "official", 1, [this, records](const List& reply) {
    _view->AreaDesignTabView().Select(records);
    ReceiveAreaDesignList(*reply, true);
    if (!records) _view->AreaDesignTabView().BluePrintTab->HideNotificationIcon();
  });
}

void AreaDesignPresenter::ReadMore() {
  const int loaded = _model.CurrentType == "user" ? _model.LoadedUserDesignPage : _model.LoadedOfficialDesignPage;
  RequestAreaDesignList(_model.CurrentType, loaded + 1,
                        [this](const List& reply) { ReceiveAreaDesignList(*reply, true); });
}

void AreaDesignPresenter::ReceiveAreaDesignList(const DesignListData& reply, bool updateSelect) {
  auto& column = _view->AreaDesignListView();
  const std::string selected = updateSelect ? "" : column.GetSelectThumbnailCode();
  const bool isUser = reply.Type == "user";
  if (!isUser && reply.Type != "official") return;
  _model.CurrentType = reply.Type;
  auto& designs = isUser ? _model.UserDesignDataDic : _model.OfficialDesignDataDic;
  if (reply.Page == 1) {
    designs.clear();
    _model.ForgetDesignPreviewData();
  }
  isUser ? _model.AddUserDesignData(reply.List) : _model.AddOfficialDesignData(reply.List);
  (isUser ? _model.LoadedUserDesignPage : _model.LoadedOfficialDesignPage) = reply.Page;
  if (!isUser) AnalyticsManager::Instance().SetUserProfile("もようがえ_設計図保有数", reply.Total);

  column.Reset();
  for (auto& [key, design] : designs) {
    column.AddThumbnail(design).OnClick(
        {*this, [this, type = reply.Type, design = design] { OnSelectAreaDesign(type, design, true); }});
    if (!design->IsClear)
      column.UpdateThumbnailImage(reply.Type, isUser ? design->StorageCode : design->Code, UserCode());
  }
  column.Refresh(reply.Page == 1, reply.Page < reply.Maxpage);

  _view->EmptyText().SetText(isUser ? "保存したお庭がありません" : "クエストクリアでGETしよう！");
  SetVisible(_view->EmptyHint(), isUser);
  const Design first = AreaDesignModel::FirstFilled(designs);
  first ? _view->EmptyText().Hide() : _view->EmptyText().Show();
  if (selected.empty()) {
    if (first) OnSelectAreaDesign(reply.Type, first, false);
  } else {
    for (auto& [key, design] : designs) {
      if (design->StorageCode != selected) continue;
      OnSelectAreaDesign(reply.Type, design, false);
      break;
    }
  }
  first ? _view->ShowPreviewArea() : _view->HidePreviewArea();
  if (isUser && reply.Notification && reply.Notification->Official) {
    _view->AreaDesignTabView().BluePrintTab->ShowNotificationIcon(-1, "N");
  }
}

// ---- Selecting a design

void AreaDesignPresenter::OnSelectAreaDesign(const std::string& type, const Design& design, bool tapped) {
  if (tapped) _previewRequest.Cancel();
  auto& column = _view->AreaDesignListView();
  const std::string before = column.GetSelectThumbnailCode();
  if (!design->IsLocked) column.SelectThumbnail(*design);
  if (!design->IsClear) return _view->OnSelectAreaDesign(type, *design, UserCode());
  if (!tapped) {
    if (const Design other = AreaDesignModel::FirstFilled(_model.UserDesignDataDic))
      OnSelectAreaDesign("user", other, false);
    return;
  }
  if (design->IsLocked && design->TesselCoin > 0) return ShowAddSlot(*design);
  const auto saved = [this, type] {
    AnalyticsManager::Instance().Track(AnalyticsManager::Event_AreaDesign_Save);
    Reload(type, false);
  };
  const auto cancelled = [this, before] {
    if (const auto* one = _model.UserDesignDataDic.Find(before)) _view->AreaDesignListView().SelectThumbnail(**one);
  };
  SaveAreaDesign(saved, design->StorageCode, "", cancelled);
}

void AreaDesignPresenter::RequestPreviewAreaDesign(const std::string& type, const std::string& code,
                                                   Callback<void(const Preview&)> receive) {
  if (const Preview known = _model.GetDesignPreviewData(code)) return receive(known);
  _previewRequest = Start(*this, [=, this]() -> Task<> {
    const Preview preview = co_await Send(DesignPreviewCommand{.Type = type, .Code = code});
    _model.AddDesignPreviewData(code, preview);
    receive(preview);
  });
}

void AreaDesignPresenter::ShowAddSlot(const AreaDesignData& design) {
  LockLocalScreen(BASE, DIM);
  _view->AreaDesignAddSlotView().UpdateData(design);
  if (const auto status = Main().GetUserStatus()) _view->UpdateUserCoin(status->TesselCoin->Balance);
  _view->ShowAddSlotView();
}

void AreaDesignPresenter::HideAddSlot() {
  _view->HideAddSlotView();
  UnlockLocalScreen(BASE);
}

void AreaDesignPresenter::ShowHint() {
  const float scale = ViewConfiguration::EffectCanvasScale;
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI,
                                   SceneCanvasManager::Instance().GetSortingOrder("InformationUI", 0),
                                   &_view->HintButton().Host(), {-7, 10, 0}, Vec2{scale, scale});
  PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "gardenbook", 0.24f);
}

// ---- The message window

void AreaDesignPresenter::ShowPopup() { _popup.Open(_view->AreaDesignPopup(), Canvas::Base); }

void AreaDesignPresenter::HidePopup() { _popup.Close(); }

AreaDesignPresenter::Action AreaDesignPresenter::HidePopupThen(Action then) {
  return {*this, [this, then = std::move(then)] {
            HidePopup();
            then();
          }};
}

REGISTER_COMPONENT(AreaDesignPresenter);

}  // namespace Halvo
