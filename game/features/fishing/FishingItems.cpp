#include "game/features/fishing/FishingItems.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/fishing/FishingView.h"
#include "game/features/fishing/dialogs/FishingAlertViews.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingItemBar.h"
#include "game/features/fishing/water/FishingFishManager.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/protocol/BindingCommand.h"

namespace Halvo {

static constexpr const char *CHUM = "fishing_chum_2010", *BOX = "fishing_box_2010", *BAIT = "fishing_bait_2010";
static constexpr const char *COIN = "coin", *GEMS = "tesselCoin";
static constexpr const char* BINDING = "Fishing.UpdateStatus";

static std::string CountText(int count) { return StringUtility::FormatLimitOverValue(count, 999, "+"); }

static void ShowCount(FishingSlot& slot, int count) {
  slot.CountText->SetText(CountText(count));
  slot.AddButton->Host().SetActive(count == 0);
}

void FishingItems::Initialize(IMainPresenter& main, FishingModel& model) {
  SubPresenter::Initialize(main, {});
  _model = &model;
  ConnectBait();
  ConnectChum();
  ConnectShell();
  _itemBar->EndChumCountDown = [this] { EndChumCountDown(); };
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](auto& status) {
                                                      if (status) OnBindUpdateUserStatus(*status);
                                                    }}));
}

void FishingItems::Close() {
  _countTween.Cancel();
  Main().Unbinding(BINDING);
}

FishingView& FishingItems::View() const { return *Host().Get<FishingView>(); }
FishingFishManager& FishingItems::Fish() const { return *Host().Get<FishingFishManager>(); }

void FishingItems::ShowStock() {
  _countTween.Cancel();
  ShowCount(*_hud->BaitImage, _model->BaitData->Current);
  UpdateCounters();
  UpdateChum();
}

void FishingItems::UseStoredBait() {
  if (const auto& packs = *_model->BaitData->Item; !packs.Code.empty() && packs.Quantity != 0) Use(packs.Code);
}

// ---- Dialogs

void FishingItems::ConnectBait() {
  const auto ask = [this] {
    if (View().CheckFishingProcessAndStep()) _itemBar->ShowBuyBaitConfirmView(*_model->BaitData);
  };
  _hud->BaitImage->Button->OnClick([this] { TapBait(); });
  _hud->BaitImage->AddButton->OnClick(ask);
  FishingBuyBaitConfirmView& buy = *_hud->BuyBaitConfirmView;
  buy.CancelButton().OnClick([this] { _itemBar->HideBuyBaitConfirmView(); });
  buy.SubmitButton().OnClick([this] {
    _itemBar->HideBuyBaitConfirmView();
    Start(*this, RequestShopItem(COIN, _model->BaitData->Shop, _model->BaitData->Item->Code, 1));
  });
  buy.OnDisableSubmit = [this] { _useItemHintView->HintText().SetText("zoruをためて\nまた来るっパ"); };
  buy.HintButton().OnClick([this] { ShowItem(_model->BaitData->Item); });
}

void FishingItems::TapBait() {
  if (!View().CheckFishingProcessAndStep()) return;
  if (_model->BaitData->Current < 1) _itemBar->ShowBuyBaitConfirmView(*_model->BaitData);
  else ShowErrorToast("おさかながつつくと、１つ消費します");
}

void FishingItems::ConnectChum() {
  _hud->ChumImage->Button->OnClick([this] {
    if (!_itemBar->IsUseItemTapDelay()) ShowChum();
  });
  _hud->ChumImage->AddButton->OnClick([this] { ShowChum(); });
  FishingUseItemConfirmView& use = *_hud->UseChumConfirmView;
  use.CancelButton().OnClick([this] { _itemBar->HideUseChumConfirmView(); });
  use.SubmitButton().OnClick([this] {
    _itemBar->HideUseChumConfirmView();
    Use(_model->ChumData->Item->Code);
  });
  FishingBuyItemConfirmView& buy = *_hud->BuyChumConfirmView;
  buy.CancelButton().OnClick([this] { _itemBar->HideBuyChumConfirmView(); });
  buy.SubmitButton().OnClick([this, &buy] {
    _itemBar->HideBuyChumConfirmView();
    Start(*this, RequestShopItem(GEMS, _model->ChumData->Shop, _model->ChumData->Item->Code, buy.Count()));
  });
  for (YRBaseButton* hint : {&use.HintButton(), &buy.HintButton()}) {
    hint->OnClick([this] { ShowItem(_model->ChumData->Item); });
  }
  for (YRBaseButton* gems : {&buy.BuyGemButton(), &buy.GemBarBuyGemButton()}) {
    gems->OnClick([this] { ShowGemShop(); });
  }
  _chumAlertView->CancelButton().OnClick([this] { _itemBar->HideChumAlertView(); });
  _chumAlertView->SubmitButton().OnClick([this] {
    _itemBar->HideChumAlertView();
    _isAllowChumAlert = true;
    OnLeave();
  });
}

void FishingItems::ConnectShell() {
  _hud->ShellImage->Button->OnClick([this] {
    if (!_itemBar->IsUseItemTapDelay()) ShowShell();
  });
  _hud->ShellImage->AddButton->OnClick([this] { ShowShell(); });
  FishingUseItemConfirmView& use = *_hud->UseConchShellConfirmView;
  use.CancelButton().OnClick([this] { _itemBar->HideUseConchShellConfirmView(); });
  use.SubmitButton().OnClick([this] {
    _itemBar->HideUseConchShellConfirmView();
    if (!_model->UseShell) return Use(_model->FishingBoxData->Item->Code);
    _uiLayer->Show(false);
    _shellAlertView->ShowUseShell();
  });
  FishingBuyItemConfirmView& buy = *_hud->BuyConchShellConfirmView;
  buy.CancelButton().OnClick([this] { _itemBar->HideBuyConchShellConfirmView(); });
  buy.SubmitButton().OnClick([this, &buy] {
    _itemBar->HideBuyConchShellConfirmView();
    const FishingFishingBoxData& box = *_model->FishingBoxData;
    Start(*this, RequestShopItem(GEMS, box.Shop, box.Item->Code, buy.Count()));
  });
  for (YRBaseButton* hint : {&use.HintButton(), &buy.HintButton()}) {
    hint->OnClick([this] { ShowItem(_model->FishingBoxData->Item); });
  }
  for (YRBaseButton* gems : {&buy.BuyGemButton(), &buy.GemBarBuyGemButton()}) {
    gems->OnClick([this] { ShowGemShop(); });
  }
  _shellAlertView->CancelButton().OnClick([this] { _itemBar->HideShellAlertView(); });
  _shellAlertView->SubmitButton().OnClick([this] {
    _itemBar->HideShellAlertView();
    Use(_model->FishingBoxData->Item->Code);
  });
}

void FishingItems::ShowChum() {
  if (View().CheckFishingProcessAndStep()) _itemBar->ShowChumConfirmView(*_model->ChumData, _model->AreaId());
}

void FishingItems::ShowShell() {
  if (View().CheckFishingProcessAndStep()) _itemBar->ShowConchShellConfirmView(*_model->FishingBoxData);
}

void FishingItems::ShowItem(const std::shared_ptr<ShopListItemData>& item) const {
  Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, Vec2());
}

void FishingItems::ShowGemShop() const { OpenBehindLoading(ProjectScene::GemShop(), "Open"); }

/// Returns whether chum is active at this spot, not just at another one.
bool FishingItems::IsChumHere() const {
  const FishingChumData& chum = *_model->ChumData;
  return chum.IsActive && chum.Area && chum.Area->Code == _model->AreaId();
}

bool FishingItems::ConfirmLeaving() {
  if (!IsChumHere() || _isAllowChumAlert) return true;
  _uiLayer->Show(false);
  _chumAlertView->ShowAreaEnter(_model->AreaEnterData->Area->Name);
  return false;
}

// ---- Using items

void FishingItems::Use(std::string code) {
  if (!_using.Active()) _using = Start(*this, RequestFishingItemUse(std::move(code)));
}

Task<> FishingItems::RequestFishingItemUse(std::string code) {
  ScreenLock sending(SceneCanvas::Fishing::Over);
  const auto used = co_await Send(FishingItemUseCommand{.Code = std::move(code)});
  sending.Release();
  if (!used->Fishing) co_return;
  const int before = _model->BaitData->Current;
  const FishingSignsGetData& fishing = *used->Fishing;
  _model->UpdateItems(fishing);
  if (used->Item == CHUM) {
    ApplyChum(fishing);
  } else if (used->Item == BOX) {
    _model->UseShell = true;
    Fish().UpdateFishSignsData(fishing.Signs);
    _itemBar->DoShell();
  } else if (used->Item == BAIT) {
    CountBait(before, _model->BaitData->Current);
  }
  UpdateCounters();
}

void FishingItems::ApplyChum(const FishingSignsGetData& fishing) {
  Fish().UpdateFishSignsData(fishing.Signs);
  _itemBar->DoChum();
  UpdateChum();
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, nullptr);
}

void FishingItems::UpdateChum() {
  const FishingChumData& chum = *_model->ChumData;
  Fish().SetChum(chum.IsActive);
  if (chum.IsActive) return _itemBar->StartChumCoundDown(chum.Expire);
  _hud->ChumImage->AddButton->Host().SetActive(chum.Item->Quantity.value_or(0) == 0);
  _itemBar->SetChumUsableMode();
}

void FishingItems::EndChumCountDown() {
  _model->ChumData->IsActive = false;
  _model->ChumData->Expire = 0;
  UpdateChum();
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, nullptr);
}

// ---- Counters

void FishingItems::SetBait(int count) {
  _countTween.Cancel();
  _model->BaitData->Current = count;
  ShowCount(*_hud->BaitImage, count);
}

void FishingItems::AddDrops(const DataList<DropData>& drops) {
  const auto sum = [&](std::string_view code) {
    int sum = 0;
    for (auto& drop : drops) sum += drop->Code == code ? drop->Value : 0;
    return sum;
  };
  const auto add = [](ShopListItemData& item, int count) { item.Quantity = item.Quantity.value_or(0) + count; };
  const int bait = sum(BAIT), chum = sum(CHUM), shells = sum(BOX);
  if (bait + chum + shells == 0) return;
  _model->BaitData->Current += bait;
  add(*_model->ChumData->Item, chum);
  add(*_model->FishingBoxData->Item, shells);
  ShowStock();
}

void FishingItems::CountBait(int from, int to) {
  constexpr float SECONDS = 0.4f;
  _countTween.Cancel();
  _countTween = Motion::Number(*this, float(from), float(to), SECONDS, [this](float count) {
                  _hud->BaitImage->CountText->SetText(CountText(int(count)));
                }).With(Ease::Linear);
}

void FishingItems::UpdateCounters() {
  _hud->BaitImage->AddButton->Host().SetActive(_model->BaitData->Current == 0);
  _hud->ChumImage->CountText->SetText(CountText(_model->ChumData->Item->Quantity.value_or(0)));
  ShowCount(*_hud->ShellImage, _model->FishingBoxData->Item->Quantity.value_or(0));
}

void FishingItems::OnBindUpdateUserStatus(const UserStatusData& status) {
  _hud->BuyBaitConfirmView->UpdateCoin(status.Coin);
  const int gems = status.TesselCoin ? status.TesselCoin->Balance : 0;
  _hud->BuyChumConfirmView->UpdateGem(gems);
  _hud->BuyConchShellConfirmView->UpdateGem(gems);
}

// ---- Buying items

Task<> FishingItems::RequestShopItem(std::string moneyType, std::string shop, std::string code, int quantity) {
  const ShopItemCommand command{
      .Quantity = quantity, .Code = std::move(code), .Shop = std::move(shop), .MoneyType = std::move(moneyType)};
  ScreenLock buying(SceneCanvas::Fishing::Over);  // because using the bait below would pull in a line cast meanwhile
  const auto bought = co_await Send(command);
  buying.Release();
  if (bought->Coin) {
    _hud->BuyBaitConfirmView->UpdateCoin(*bought->Coin);
    Pipe(ProjectScene::Main(), "OnBuy", bought);  // keeps the purse's balance up to date
    if (bought->Item) Use(bought->Item->Code);
  }
  if (!bought->TesselCoin) co_return;
  _hud->BuyChumConfirmView->UpdateGem(*bought->TesselCoin);
  _hud->BuyConchShellConfirmView->UpdateGem(*bought->TesselCoin);
  const std::string kind = bought->Item ? bought->Item->Category : "";
  if (kind == "chum") {
    _model->ChumData->Item->Quantity = bought->Item->Quantity;
    UpdateCounters();
    UpdateChum();
    ShowChum();
  } else if (kind == "box") {
    _model->FishingBoxData->Item->Quantity = bought->Item->Quantity;
    UpdateCounters();
    ShowShell();
  }
  Pipe(ProjectScene::Main(), "OnBuy", bought);
}

REGISTER_COMPONENT(FishingItems);

}  // namespace Halvo
