#include "game/features/fishing/rod/FishingItemBar.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/services/SoundManager.h"
#include "game/core/services/VeskClock.h"
#include "game/features/fishing/dialogs/FishingAlertViews.h"
#include "game/features/fishing/dialogs/FishingItemDetailView.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingOpening.h"
#include "game/features/fishing/water/FishingFishManager.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/windows/MultipleTimeWindow.h"

namespace Halvo {

void FishingItemBar::Initialize(WeakRef<ITextureLoader> loader) {
  _useItemHintView->SetPosition(ViewConfiguration::SafeAreaLeft() + 66, -15);
  _hud->BuyBaitConfirmView->Initialize(loader);
  _hud->BuyChumConfirmView->Initialize(loader);
  _hud->BuyConchShellConfirmView->Initialize(loader);
  _itemDetailView->Initialize(loader);
  _multipleTimeWindow->Initialize(loader);
  _multipleTimeWindow->Hide();
}

void FishingItemBar::Reset() {
  for (ScopedSubscription* const going :
       {&_useItemDelay, &_useItemEffect, &_useItemEndEffect, &_rareitem, &_chumCountDown})
    going->Cancel();
  StopGlow();
  if (_effectFishingFeed) std::exchange(_effectFishingFeed, {})->Stop();
}

// ---- Dialogs. An open dialog becomes a child of a layer that blocks all other touches, without moving on the screen

void FishingItemBar::OpenDialog(BaseUIComponent& dialog, std::string hint) {
  _itemUILockLayer->Show();
  dialog.AddTo(*_itemUILockLayer, true);
  dialog.Show();
  _useItemHintView->HintText().SetText(std::move(hint));
  _useItemHintView->Show();
}

void FishingItemBar::CloseDialog(BaseUIComponent& dialog, const BaseUIComponent& home) {
  dialog.AddTo(home, true);
  dialog.Hide();
  _itemUILockLayer->Hide();
  _useItemHintView->Hide();
}

void FishingItemBar::ShowBuyBaitConfirmView(const FishingBaitData& bait) {
  OpenDialog(*_hud->BuyBaitConfirmView, "お魚をつるために\nえさは必要っパ");
  _hud->BuyBaitConfirmView->UpdateData(bait);
}

static bool IsThere(const std::shared_ptr<ShopListItemData>& item) { return item && item->Quantity.value_or(0) > 0; }

void FishingItemBar::ShowChumConfirmView(const FishingChumData& chum, std::string_view areaId) {
  if (chum.IsActive) {
    _uiLayer->Show(false);
    if (!chum.Area || chum.Area->Code == areaId) _chumAlertView->ShowUseChum();
    else _chumAlertView->ShowUseChumOtherArea(chum.Area->Name);
    return;
  }
  const std::string hint = "使うと10分間\nお魚5匹に増えるっパ";
  if (IsThere(chum.Item)) return OpenDialog(*_hud->UseChumConfirmView, hint);
  if (chum.Item) _hud->BuyChumConfirmView->UpdateData(*chum.Item);
  OpenDialog(*_hud->BuyChumConfirmView, hint);
}

void FishingItemBar::ShowConchShellConfirmView(const FishingFishingBoxData& box) {
  const std::string hint = "使うと★3以上の\nお魚が5匹来るっパ";
  if (IsThere(box.Item)) return OpenDialog(*_hud->UseConchShellConfirmView, hint);
  if (box.Item) _hud->BuyConchShellConfirmView->UpdateData(*box.Item);
  OpenDialog(*_hud->BuyConchShellConfirmView, hint);
}

void FishingItemBar::HideBuyBaitConfirmView() { CloseDialog(*_hud->BuyBaitConfirmView, *_hud->BaitImage); }
void FishingItemBar::HideBuyChumConfirmView() { CloseDialog(*_hud->BuyChumConfirmView, *_hud->ChumImage); }
void FishingItemBar::HideUseChumConfirmView() { CloseDialog(*_hud->UseChumConfirmView, *_hud->ChumImage); }
void FishingItemBar::HideBuyConchShellConfirmView() { CloseDialog(*_hud->BuyConchShellConfirmView, *_hud->ShellImage); }
void FishingItemBar::HideUseConchShellConfirmView() { CloseDialog(*_hud->UseConchShellConfirmView, *_hud->ShellImage); }

void FishingItemBar::HideChumAlertView() {
  _uiLayer->Hide();
  _chumAlertView->Hide();
}

void FishingItemBar::HideShellAlertView() {
  _uiLayer->Hide();
  _shellAlertView->Hide();
  HideUseConchShellConfirmView();
}

void FishingItemBar::CloseUI() {
  _hud->BuyBaitConfirmView->Hide();
  _hud->UseChumConfirmView->Hide();
}

// ---- Using items

void FishingItemBar::UseItem(const std::string& action, double blocks) {
  _useItemDelay = After(*this, blocks, [] {});
  AvatarView* const avatar = _avatarView->Avatar();
  if (!avatar) return;
  avatar->SetWorkingParts();
  _avatarView->HideLine();
  avatar->PlayAction(action, false).Then(*avatar, [this, avatar] {
    avatar->SetOrdinaryParts();
    _avatarView->ShowLine();
  });
}

void FishingItemBar::DoChum() {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceInstantLuck);
  UseItem("action_fishing_item_feed", 3);
  if (_effectFishingFeed) std::exchange(_effectFishingFeed, {})->Stop();
  if (AvatarView* const avatar = _avatarView->Avatar()) {
    const int order = SceneCanvasManager::Instance().GetSortingOrder("Fishing", int(SceneCanvas::Fishing::Front));
    _effectFishingFeed = YREffectManager::Instance().Play(EffectType::FishingFeed, SortingLayerDefine::FrontUI, order,
                                                          &avatar->Host(), {-0.2f, 0.35f}, {0.5f, 0.5f});
  }
  Glow(2.8, [this] { Host().Get<FishingFishManager>()->DoChum(); });
}

void FishingItemBar::DoShell() {
  UseItem("action_fishing_item_callrare", 5.2);
  _rareitem = After(*this, 1.2, [] { SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingRareitem); });
  Glow(1.4, [this] { Host().Get<FishingFishManager>()->DoShell(); });
}

void FishingItemBar::Glow(double after, Callback<void()> begins) {
  constexpr double ENDS = 7;
  StopGlow();
  _useItemEffect = After(*this, after, [this, begins = std::move(begins)] {
    begins();
    const int order = SceneCanvasManager::Instance().GetSortingOrder("Fishing", int(SceneCanvas::Fishing::Front));
    const float size = ViewConfiguration::EffectCanvasScale * 0.8f;
    const float middle = (Host().Get<FishingOpening>()->Lines().Water - ViewConfiguration::CanvasWidth() / 2) / 2;
    _effectWaterglow = YREffectManager::Instance().Play(EffectType::GachaWaterglowrare, SortingLayerDefine::BaseUI,
                                                        order, _groundView->Host().Parent(), {middle, 0}, {size, size});
  });
  _useItemEndEffect = After(*this, ENDS, [this] { StopGlow(); });
}

void FishingItemBar::StopGlow() {
  if (_effectWaterglow) std::exchange(_effectWaterglow, {})->Stop();
}

// ---- Countdown of the chum

std::string FishingItemBar::ChumTimeText(int64_t seconds) {
  constexpr int64_t HOUR = 3600, SOON = 60;
  if (seconds > HOUR) return "あと" + std::to_string(seconds / HOUR) + "時間";
  if (seconds > SOON) return "あと" + DateUtility::formatDisitColon(int(seconds));
  return "<color=#FFDF5C>もうすぐ終了</color>";
}

void FishingItemBar::StartChumCoundDown(double expire) {
  _hud->ChumImage->AddButton->Hide();
  _hud->ChumImage->CountText->Hide();
  _hud->ChumTimerDisplay->Show();
  _chumCountDown.Cancel();
  if (ChumCountUpdate(expire)) _chumCountDown = Every(*this, 1, [this, expire] { ChumCountUpdate(expire); });
}

/// Shows the remaining time. Returns false when the chum is over.
bool FishingItemBar::ChumCountUpdate(double expire) {
  const auto left = VeskClock::TimeSpanFromNow(VeskClock::At(expire));
  const int64_t seconds = std::chrono::floor<std::chrono::seconds>(left).count();
  _hud->ChumTxt->SetText(ChumTimeText(seconds));
  if (seconds > 0) return true;
  _chumCountDown.Cancel();
  EndChumCountDown();
  return false;
}

void FishingItemBar::SetChumUsableMode() {
  _hud->ChumImage->CountText->Show();
  _hud->ChumTimerDisplay->Hide();
  _chumCountDown.Cancel();
}

// ---- Bonus time

void FishingItemBar::UpdateAbundanceTimer(std::string text) {
  _hud->TimerDisplay->Show();
  _hud->TimerText->SetText(std::move(text));
}

void FishingItemBar::HideAbundanceTimer() {
  _hud->TimerDisplay->Hide();
  _hud->TimerText->SetText("");
}

REGISTER_COMPONENT(FishingItemBar);

}  // namespace Halvo
