// GachaPresenter: everything that costs gems, runes or rune parts.
#include "game/features/gacha/GachaPresenter.h"
#include "game/framework/EnsureSuccess.h"

namespace Halvo {

void GachaPresenter::NoteLost(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const RequestError& refused) {
    // These errors mean that the shown gacha or choice doesn't exist any more.
    constexpr std::string_view OVER[]{"gacha.noStatus", "gacha.existChoiceItems", "gacha.notExist", "shop.termEnd"};
    _isLost |= refused.IsOutcomeUnknown();
    if (std::ranges::find(OVER, refused.Reason.Key) != std::end(OVER)) After(*this, 0, [this] { Reload(); });
  } catch (...) {}
}

void GachaPresenter::Reload() {
  _isLost = false;
  if (_closing.Active()) return;
  HideWindows();
  _view->HidePanel();
  _view->HideResults();
  _opening = Start(*this, ShowGachas(_model.Top ? "" : _model.CurrentCode, _model.CurrentCode));
}

// ---- Draws

void GachaPresenter::RequestDraw(bool useLune, bool isConsecutive) {
  if (_isLost) return Reload();  // the last draw may have been paid for
  if (!_drawing.Active()) _drawing = Start(*this, DoDraw(useLune, isConsecutive));
}

Task<> GachaPresenter::DoDraw(bool useLune, bool isConsecutive) {
  const Gacha gacha = _model.Current;
  const auto payment = isConsecutive ? gacha->ConsecutivePayment() : gacha->SinglePayment();
  if (!payment) co_return;
  HideWindows();
  _view->HidePanel();
  _view->HideResults();
  auto drawn = co_await Try(Spend(GachaExchangeCommand::Of(*gacha, isConsecutive, useLune)));
  if (!drawn && IsOutcomeUnknown(drawn.Error)) _view->ShowTop();  // after a refusal only the close button stays
  const Draw draw = drawn.Take();
  if (isConsecutive) {
    DataList<BaseItemData> items(draw->Items.begin(), draw->Items.end());
    for (auto& bonus : gacha->BonusList) {
      if (bonus->Type != "item" || bonus->Count <= gacha->PlayedCount || bonus->Count > draw->PlayedCount) continue;
      items.push_back(std::make_shared<BaseItemData>());
      items.back()->Code = bonus->Code;
      // Determines the counter that the item flies to.
      items.back()->Type = bonus->BonusItem ? bonus->BonusItem->Type : bonus->Type;
      items.back()->Value = bonus->Value;
    }
    Reward(items);
  }
  Adopt(*draw);
  GachaCurrencyView& money = _view->CurrencyView();
  if (draw->UseLune) {
    money.SubtractLune(1);
    if (gacha->Lune) gacha->Lune->Balance = money.GetLune();
  } else {
    money.SubtractGem(payment->Price);
    if (gacha->TesselCoin) gacha->TesselCoin->Balance = money.GetGem();
  }
  Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  _view->CurrentGachaView().UpdateData(*gacha);
  if (draw->Items.empty()) co_return _view->ShowTop();
  co_await _view->ShowDrawingView(draw, isConsecutive);
}

/// Updates the current gacha with the state after a draw.
void GachaPresenter::Adopt(const GachaExchangeData& draw) {
  GachaListData& gacha = *_model.Current;
  gacha.Payment = draw.Payment;
  gacha.NextBonus = draw.NextBonus;
  gacha.PlayedCount = draw.PlayedCount;
  gacha.Items = draw.NextItems;
  if (draw.Term) {  // the first draw can start an offer for this player that ends soon
    gacha.Term = draw.Term;
    gacha.Label = draw.Label;
  }
  if (_model.Top) {
    _view->GachaListView().UpdateData(_model.Top->List, _model.CurrentCode);
    CountDown();
  }
  _view->DetailView().UpdateData(_model.Current);
}

/// Lets items fly to their counters when the player is back in the garden.
void GachaPresenter::Reward(const DataList<BaseItemData>& items) {
  for (auto& item : items) {
    const auto drop = std::make_shared<DropData>();
    drop->Code = item->Code;
    drop->Type = item->Type;
    drop->Name = item->Name;
    drop->Thumbnail = item->Thumbnail;
    drop->Value = item->Value;
    drop->Divide = 1;
    drop->IsAdded = true;  // the totals are requested from the server, so the item must not be added
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "ReservationDropItem", DataList<DropData>{drop});
  }
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, items);
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");  // a draw can start an offer
  const auto isPart = [](auto& item) { return item->Type == "lunepart"; };
  if (std::ranges::any_of(items, isPart)) Start(*this, AskLunePart());
}

Task<> GachaPresenter::Choose(int index) {
  auto answer = co_await Try(Spend(GachaSelectCommand{.Index = index}));
  if (!answer) {
    _view->TakeBackDecision(index);
    answer.Take();
  }
  const std::shared_ptr<GachaSelectData> chosen = *answer.Value;
  const auto& items = _model.Current->Items;
  const auto known = std::ranges::find(items, chosen->Code, [](auto& item) { return item->Code; });
  if (known != items.end()) (*known)->HasItem = true;
  _model.Current->HasSelectList = false;
  _view->DetailView().UpdateGetItemData(chosen->Code);
  if (!Main().IsTutorial()) {
    DataList<BaseItemData> won{chosen};
    if (chosen->CurrentBonus) won.push_back(chosen->CurrentBonus);
    Reward(won);
    Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  }
  co_await _view->ShowChosen(index, chosen, _model.Current);
}

// ---- Rune parts

Task<> GachaPresenter::AskLunePart() {
  const auto parts = co_await Try(Send(ExchangeLunepartDetailCommand()));
  if (!parts) co_return;  // ShowLunePart() requests the rune parts again
  _model.LunePart = *parts.Value;
  _view->CurrencyView().UpdateLunePartData(*_model.LunePart);
}

Task<> GachaPresenter::ShowLunePart() {
  if (!_model.LunePart) _model.LunePart = co_await Send(ExchangeLunepartDetailCommand());
  if (_view->DetailView().IsActive()) HideDetail(_view->DetailView().IsUIMotion());
  _view->LunePartView().UpdateData(_model.LunePart->LunePart, _model.LunePart->NeedParts);
  _lunePart.Open(_view->LunePartView(), SceneCanvas::Gacha::BaseEffect);
}

Task<> GachaPresenter::ExchangeLunePart(int count) {
  auto lune = co_await Try(Spend(ExchangeLunepartCommand{.Num = count}));
  _model.LunePart = nullptr;
  _lunePart.Close();
  if (lune) SetLune(*lune.Value);
  else if (!IsOutcomeUnknown(lune.Error)) ShowErrorToast("交換できませんでした");
}

void GachaPresenter::SetLune(const std::shared_ptr<GachaListLuneData>& lune) {
  _view->CurrencyView().UpdateLuneData(*lune);
  _view->CurrencyView().ShowLuneEffect();
  if (_model.Top) {
    _model.Top->Lune = lune;
    for (auto& gacha : _model.Top->List) gacha->Lune = lune;
  }
  _model.Current->Lune = lune;
  _view->CurrentGachaView().UpdateButtons(*_model.Current);
  _view->RetryView().UpdateButtons(*_model.Current);
}

}  // namespace Halvo
