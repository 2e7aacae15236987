#include "game/features/shop/ExchangePresenter.h"

#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

using View = ViewConfiguration;

// ---- Window

void ExchangeView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _window->Initialize();
  _scroll->Initialize(_scroll->Width(), _scroll->Height());
  _excutePopup->Initialize(UITextureLoader());
  _fittingView->Initialize();
  _detailWindow->Initialize(UITextureLoader());
  Goods.Fill = [this](ExchangeListItemView& cell, const ExchangeEntry& entry) {
    cell.UpdateData(*entry, UITextureLoader());
  };
  SetMode(false);
  HideUIMotion(false);
}

void ExchangeView::SetMode(bool isKind) {
  const auto sprite = [&](const char* kind, const char* normal) {
    return Resources::Get<Sprite>(isKind ? kind : normal);
  };
  _window->SetWindowImage(sprite("shop/window-kind-head", "ui/window-wood"));
  _titleBackground->SetImage(sprite("shop/exchange-strip-kind", "shop/exchange-strip"));
  _titleText->SetText(isKind ? "やさしさの雫と交換できるよ♪" : "素材を集めてアイテムと交換するノン♪");
  _titleText->SetColor(isKind ? 0xFFFFFF : 0xFCEFD4);
  _modeTitlePanel->SetImage(sprite("shop/exchange-title-kind", "shop/exchange-title"));
  _modeTitlePanel->SetSize(136, isKind ? 84 : 72);
  _modeTitlePanelY = isKind ? 0 : 8;
  isKind ? _kindPossessionBar->Show() : _kindPossessionBar->Hide();
  for (YRImage* paper : {&_excutePopup->Background(), &_hintView->Background(), &_fittingView->Background(),
                         &_confirmPopup->Background(), &_completeWindow->Background()}) {
    paper->SetImage(sprite("shop/window-kind", "ui/window-cloth"));
  }
  _excutePopup->SetMode(isKind);
  Goods.Initialize(*_scroll, isKind ? "exchange/KindExchangeListItem" : "exchange/ExchangeListItem",
                   {.Rows = isKind ? 2 : 1, .Gap = {4, 8}, .Left = 10, .Right = 10, .Top = 3});
}

void ExchangeView::UpdateKindPossessionNumber(int count) {
  constexpr int MAX = 100000;
  const std::string text = StringUtility::Digit3Separator(std::min(count, MAX));
  _kindPossessionBar->SetValueTextMessage(count > MAX ? text + "+" : text);
}

void ExchangeView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(_window->Host());
  Motion::Cancel(_modeTitlePanel->Host());
  const float x = (View::CanvasWidth() - _window->Width()) * 0.5f - 14 - View::SafeAreaFeelingRight();
  Motion::MoveX(_window->Host(), x, motion.UIPanelShowDuration).With(motion.UIPanelShowEase);
  Motion::MoveY(_modeTitlePanel->Host(), _modeTitlePanelY, motion.UIPanelTitleShowDuration)
      .With(motion.UIPanelTitleShowEase)
      .Delay(motion.UIPanelTitleShowDalay);
}

void ExchangeView::HideUIMotion(bool doMotion) {
  constexpr float ABOVE = 124;  // height of the title with the balance that hangs below it
  const float right = (View::CanvasWidth() + _window->Width()) * 0.5f;
  Motion::Cancel(_window->Host());
  Motion::Cancel(_modeTitlePanel->Host());
  if (doMotion) {
    Motion::MoveX(_window->Host(), right, 0.28f).With(Ease::InCubic);
    Motion::MoveY(_modeTitlePanel->Host(), ABOVE, 0.24f).With(Ease::InCubic);
    return;
  }
  _window->SetPosition(right, _window->Y());
  _modeTitlePanel->SetPosition(_modeTitlePanel->X() + View::SafeAreaLeft() + View::SafeAreaFeelingLeft(), ABOVE);
}

// ---- Goods

void ExchangePresenter::Publish(MethodTable& methods) {
  CounterPresenter::Publish(methods);
  methods.Add("OpenExchange", *this, &ExchangePresenter::OpenExchange);
  methods.Add("CloseExchange", [this] { LeaveCounter(); });
  methods.Add("ResetExchangeRepetition", *this, &ExchangePresenter::ResetExchangeRepetition);
  methods.Add("AskAnew", [this] {
    if (_isOpen) _goods.Refresh();
  });
  methods.Add("CloseExchangeScene", [this] { Main().CloseScene(ProjectScene::Exchange()); });
}

void ExchangePresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->Window().OnCloseAction = [this] { LeaveCounter(); };
  _view->Goods.OnTouch = [this](const ExchangeEntry& entry) { SelectItem(entry); };
  _view->Goods.OnNearEnd = [this] { _goods.More(); };
  _goods.OnPage = [this](const Page& page) {
    _hasData = true;
    _view->Goods.Add(page->List, page->Page, page->Size, page->Max);
    for (auto& entry : page->List) _terms.Add(entry->Term);
    if (!_excute.IsOpen()) return;
    const auto open = std::ranges::find(page->List, _selected->Code, [](auto& one) { return one->Code; });
    if (open == page->List.end() || ToJson(**open) == ToJson(*_selected)) return;
    if (_confirm.IsOpen()) HideConfirmView();  // the confirmed number may not be possible any more
    ShowItem(*open);
  };
  _terms.OnExpired = [this] {
    if (_isOpen) _goods.Refresh();
  };

  ExchangeExcuteView& excute = _view->ExcutePopup();
  excute.OnTappedExchangeButton = [this](int count) { ConfirmExchange(count); };
  excute.OnTappedCancelButton = [this] { _excute.Close(); };
  excute.InfoButton().OnClick([this] {
    _view->DetailWindow().SetData(*_selected);
    _detail.Open(_view->DetailWindow(), At(POPUP));
  });
  // The hint and the fitting view replace the window of the selected item.
  const auto exchanges = [this](ModalOpener& one, BaseUIComponent& window) {
    return [this, &one, &window] {
      _view->ExcutePopup().Hide();
      one.Open(window, At(BASE), 0.3f);
    };
  };
  const auto comesBack = [this](ModalOpener& one) {
    return [this, &one] {
      one.Close();
      _view->ExcutePopup().Show();
    };
  };
  excute.HintButton().OnClick(exchanges(_hint, _view->Hint()));
  excute.PreviewButton().OnClick(exchanges(_fitting, _view->Fitting()));
  _view->Hint().BackButton().OnClick(comesBack(_hint));
  _view->Fitting().OnClickBackButton = comesBack(_fitting);
  _view->DetailWindow().OnCloseHandler = [this] { _detail.Close(); };
  _view->CompleteWindow().CloseButton().OnClick([this] { _complete.Close(); });
  _view->ModeHintButton().OnUp([this] {
    Hints::Glitter(_view->ModeHintButton().Host(), At(BASE));
    Hints::Open(Main(), _isKind ? "change_kindness" : "change");
  });
}

void ExchangePresenter::Close() {
  CounterPresenter::Close();
  _goods.Reset();
}

void ExchangePresenter::OpenExchange(std::string exchange, WeakRef<AreaAvatarView> npc) {
  const bool isSame = std::exchange(_exchange, exchange) == exchange && _hasData;
  if (!isSame) {
    _isKind = exchange.starts_with("npc_sitola-");
    _view->SetMode(_isKind);
    _terms.Clear();
    _view->Goods.Clear();
    _goods.Open([this](int page, int size) { return RequestPage(page, size); });
    AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Area_Non,
                                                     {{"エリア名", Main().AreaName()}});
  } else {
    _goods.Refresh();
  }
  OpenCounter(std::move(npc), true);
  _counting = Start(*this, UpdateKindPossessionNumber());
}

auto ExchangePresenter::RequestPage(int page, int size) const -> Task<Page> {
  ExchangeListCommand command;
  command.Exchange = _exchange;
  command.Size = size;
  command.Page = page;
  return Send(std::move(command));
}

Task<> ExchangePresenter::UpdateKindPossessionNumber() {
  if (!_isKind) co_return;
  UserItemListCommand command;
  command.Type = "material";
  command.Category = "kindness";
  command.Size = -1;
  const auto reply = co_await Send(std::move(command));
  const auto drops = std::ranges::find(reply->List, "material_kindness_normal",
                                       [](auto& one) -> const std::string& { return one->Code; });
  _view->UpdateKindPossessionNumber(drops == reply->List.end() ? 0 : (*drops)->Quantity);
}

void ExchangePresenter::HideView() {
  for (auto* window : {&_excute, &_hint, &_fitting, &_confirm, &_detail, &_complete}) window->Close();
  _view->HideUIMotion(true);
}

// ---- Exchanging

void ExchangePresenter::SelectItem(const ExchangeEntry& entry) {
  if (_excute.IsOpen()) return;
  const auto avatar = Main().GetSelfAvatarData();
  if (UIAvatarView::IsWearable(entry->Code) && avatar) {
    _view->Fitting().UpdateData(*entry);
    _view->Fitting().UpdateAvatar(*UIAvatarView::GetFittingPreviewAvatarData(entry->Code, *avatar, true), 150,
                                  SceneCanvasManager::Instance().GetSortingOrder(SceneName(), FRONT));
  }
  ShowItem(entry);
  _excute.Open(_view->ExcutePopup(), At(BASE), 0.3f);
}

void ExchangePresenter::ShowItem(const ExchangeEntry& entry) {
  _selected = entry;
  _view->Hint().OnSelectItem(*entry, _view->UITextureLoader());
  _view->ExcutePopup().OnSelectItem(*entry, UIAvatarView::IsWearable(entry->Code));
}

/// Asks for confirmation in place of the selected item's window.
void ExchangePresenter::ConfirmExchange(int count) {
  const auto trade = [this, entry = _selected, count] { Start(*this, RequestExchange(entry, count)); };
  _view->ConfirmPopup().UpdateData(*_selected, count, trade, [this] { HideConfirmView(); });
  _confirm.Open(_view->ConfirmPopup(), At(POPUP));
  _view->ExcutePopup().Hide();
}

void ExchangePresenter::HideConfirmView() {
  _confirm.Close();
  _view->ExcutePopup().Show();
}

Task<> ExchangePresenter::RequestExchange(ExchangeEntry entry, int count) {
  _confirm.Close();
  _excute.Close();
  const ScreenLock waits(At(POPUP));
  const AreaTouchLock paying(Main());
  ExchangeItemCommand command;
  command.Exchange = _exchange;
  command.Code = entry->Code;
  command.Quantity = count;
  auto reply = co_await Try(Send(std::move(command)));
  _goods.Refresh();
  _counting = Start(*this, UpdateKindPossessionNumber());
  if (!reply) std::rethrow_exception(reply.Error);
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");  // the price may include time sand
  const DataList<DropData>& drops = (*reply)->Drops;
  ReserveDrops(drops);
  if (drops.empty()) co_return;
  if (_isOpen) {
    _view->CompleteWindow().UpdateData(*drops.front(), _view->UITextureLoader());
    _complete.Open(_view->CompleteWindow(), At(POPUP));
  }
  AnalyticsManager::Instance().TrackWithProperties(
      AnalyticsManager::Event_Area_Non_Exchange,
      {{"エリア名", Main().AreaName()}, {"アイテム名", drops.front()->Name}, {"アイテムID", drops.front()->Code}});
}

REGISTER_COMPONENT(ExchangeView);
REGISTER_COMPONENT(ExchangePresenter);

}  // namespace Halvo
