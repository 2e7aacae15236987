#include "game/features/fishing/FishingView.h"

#include "engine/base/Random.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Input.h"
#include "game/core/services/SoundManager.h"
#include "game/features/fishing/FishingCelebration.h"
#include "game/features/fishing/FishingNotice.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingItemBar.h"
#include "game/features/fishing/rod/FishingOpening.h"
#include "game/features/fishing/water/FishingFishManager.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using enum FishingProcess;

void FishingView::Initialize(const std::string& sceneName, IFishingPresenter& presenter) {
  BaseView::Initialize(sceneName);
  _presenter = presenter;
  _groundView->Initialize();
  _groundView->PointerClick = [this](Vec2 tap) { OnPointerClick(tap); };

  FishingFishManager& fish = Fish();
  fish.Initialize(UITextureLoader());
  fish.AddFishAction = [this](BaseUIComponent& one) { one.AddTo(*_fishContainer); };
  fish.AddFishImageAction = [this](YRImage& image, bool isAbundanceHit) {
    image.AddTo(*_zoomFrontContainer);
    if (isAbundanceHit) image.Host().ToBack();
  };
  fish.StartCogntion = [this] { StartCogntion(); };
  fish.DoInvestigate = [this] { DoInvestigate(); };
  fish.DoBite = [this] { DoBite(); };
  fish.DoEscape = [this] { DoEscape(); };

  Celebration().Initialize(UITextureLoader());
  _itemBar->Initialize(UITextureLoader());
  _hud->TimerDisplay->OnClick([this] {
    if (CheckFishingProcessAndStep()) _presenter->ShowAbundanceWindow();
  });
}

FishingFishManager& FishingView::Fish() const { return *Host().Get<FishingFishManager>(); }

FishingCelebration& FishingView::Celebration() const { return *Host().Get<FishingCelebration>(); }

const ShoreLines& FishingView::Shore() const { return Host().Get<FishingOpening>()->Lines(); }

bool FishingView::IsLineOut() const { return _fishingProcess >= WAITING && _fishingProcess <= BITE; }

void FishingView::ResetFishingView() {
  for (ScopedSubscription* const slot : {&_step, &_doPullProcess, &_nibble, &_investigateSplash, &_escapeSe})
    slot->Cancel();
  _fishingProcess = WALKING;
  _isBait = false;
  Fish().RestartPreparation();
  _groundView->RestartPreparation();
  _avatarView->RestartPreparation();
  _itemBar->Reset();
  _cognitionIcon->Hide();
  Celebration().Reset();
}

void FishingView::OnCloseScene() {
  ResetFishingView();
  _avatarView->OnCloseScene();
  Fish().OnCloseScene();
  HideCanvas();
}

// ---- Touches

void FishingView::OnPointerClick(Vec2 tap) {
  if (_doPullProcess.Active() || _itemBar->IsUseItemTapDelay()) return;
  _itemBar->CloseUI();
  if (IsLineOut()) DoPullUp();
  else if (_fishingProcess == WALKING) _step = Start(*this, Go(tap));
}

bool FishingView::CheckFishingProcessAndStep() {
  if (_doPullProcess.Active()) return false;
  if (IsLineOut()) DoPullUp();
  if (_fishingProcess != WALKING) return false;
  _step.Cancel();  // so that the avatar doesn't cast behind an open window
  return true;
}

bool FishingView::CheckAndSetRequestFishingAreaStatus() const {
  return !_doPullProcess.Active() && (_fishingProcess == WALKING || _fishingProcess == WAITING);
}

Task<> FishingView::Go(Vec2 tap) {
  constexpr float REACH = 60;  // vertical distance that the avatar can cast without walking
  const Vec2 feet = AdjustMovePosition(tap);
  const float edge = Shore().Walkable + 8;
  if (tap.x >= edge) {
    co_await _avatarView->MoveAvater(feet);
    co_return;
  }
  if (_presenter->GetBaitCurrent() < 1) {
    // The dialog opens under the finger. If it opened before the release, a second press would buy the bait.
    const auto isLifted = [] { return Input::Touches().empty(); };
    co_await Until(isLifted);
    _hud->BaitImage->Button->OnTappedHandler({});
    co_return;
  }
  const Vec2 cast = AdjustThrowPosition(tap);
  const Vec2 from = _avatarView->Host().Position().Flat();
  if (std::abs(cast.y - from.y) > REACH) co_await _avatarView->MoveAvater({(from.x + edge) / 2, feet.y});
  else _avatarView->StopMoveAvater();

  _fishingProcess = THROWING;
  const bool isInWater = co_await _avatarView->DoThrow(cast);
  _fishingProcess = isInWater ? WAITING : WALKING;
  if (!isInWater) co_return;
  Fish().StartSearch(*_avatarView->Buoy());
  // Makes the request that was postponed during the cast, because no fish comes to the buoy before.
  if (Fish().IsWaitRequestFishingAreaStatus()) co_await _presenter->RequestFishingAreaStatusNow();
}

Vec2 FishingView::AdjustMovePosition(Vec2 tap) const {
  const Vec2 half = ViewConfiguration::CanvasSize / 2;
  const float lowest = -(half.y - 60 - ViewConfiguration::SafeAreaBottom());
  return {std::min({tap.x, Shore().Right, half.x - 32}), std::clamp(tap.y, lowest, half.y - 110)};
}

Vec2 FishingView::AdjustThrowPosition(Vec2 tap) const {
  const Vec2 half = ViewConfiguration::CanvasSize / 2;
  return {std::clamp(tap.x, -(half.x - 60), Shore().Water - 100), std::clamp(tap.y, -(half.y - 60), half.y - 80)};
}

// ---- Events of the fish at the buoy

void FishingView::StartCogntion() {
  FishingSwimFish* const fish = Fish().GetHitFish();
  if (!fish) return;
  _cognitionIcon->Show(*fish);
  _fishingProcess = COGNITION;
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingNotice);
}

void FishingView::DoInvestigate() {
  constexpr double SPLASH = 0.3;
  const FishingSwimFish* const fish = Fish().GetHitFish();
  if (!fish) return;
  _investigateSplash = After(*this, SPLASH, [this] {
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingWaterlanding);
    _avatarView->GlitterAtBuoy();
  });
  _fishingProcess = INVESTIGATE;
  UseBait(*fish);
  _avatarView->DoInvestigate();
}

void FishingView::DoBite() {
  const FishingSwimFish* const fish = Fish().GetHitFish();
  if (!fish) return;
  _fishingProcess = BITE;
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingSink);
  _escapeSe = Start(*this, SplashOn());
  _avatarView->GlitterAtBuoy();
  UseBait(*fish);
  _avatarView->DoBite();
}

void FishingView::DoEscape() {
  if (!Fish().GetHitFish()) return;
  _fishingProcess = ESCAPE;
  DoPullUp();
}

void FishingView::UseBait(const FishingSwimFish& fish) {
  if (_isBait || !fish.SignData()) return;
  _isBait = true;
  _nibble = Start(*this, _presenter->RequestFishingFishNibble(fish.SignData()->Hash));
}

Task<> FishingView::SplashOn() const {
  for (;;) {
    co_await Seconds(std::lerp(0.16, 0.22, Random::Fraction()));
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingSplash);
  }
}

// ---- Pulling in the line

void FishingView::DoPullUp() {
  if (_doPullProcess.Active()) return;
  _cognitionIcon->Fade();
  _doPullProcess = Start(*this, DoPullUpProcess());
}

Task<> FishingView::DoPullUpProcess() {
  const FishingProcess when = std::exchange(_fishingProcess, PULLUP);
  const WeakRef<FishingSwimFish> fish = Fish().GetHitFish();
  Fish().StopSearch();
  _avatarView->DoPullUpAction(when);
  if (when == BITE && fish) co_await Land(fish);
  else co_await Lose(when, fish);

  const bool isAskedFor = Fish().IsWaitRequestFishingAreaStatus();
  if (isAskedFor) co_await _presenter->RequestFishingAreaStatusNow();
  if (when != WAITING) ResetFish(fish, when == COGNITION);
  Fish().RemoveAllUnknownFish();
  if (!isAskedFor && Fish().GetSignsLength() == 0) co_await _presenter->RequestFishingAreaStatusNow();
  _fishingProcess = WALKING;
  _isBait = false;
}

Task<> FishingView::Land(WeakRef<FishingSwimFish> fish) {
  co_await AwaitNibble();
  FishingCatch caught = co_await _presenter->RequestFishingCatch(fish->SignData()->Hash);
  if (!caught.Fish) co_return co_await LetGo(ESCAPE, fish);
  _escapeSe.Cancel();
  std::shared_ptr<FishingAbundanceFish> second;
  for (auto& one : {caught.Fish, caught.AbundanceFish}) {
    if (one) one->SetScaleMinMax(Fish().FishSizeMin(), Fish().FishSizeMax());
  }
  if (caught.AbundanceFish && fish) second = Celebration().CreateAbundanceFish(*fish, *caught.AbundanceFish);
  co_await _avatarView->DoPullUp(BITE, fish, second);
  _fishingProcess = WIN;
  co_await Celebration().Show(std::move(caught));
}

/// Pulls in the line without a catch, while the server is informed.
Task<> FishingView::Lose(FishingProcess when, WeakRef<FishingSwimFish> fish) {
  TaskHandle report;
  if (fish && (when == INVESTIGATE || when == ESCAPE)) report = Start(*this, ReportFailure(fish->SignData()->Hash));
  co_await LetGo(when, fish);
  const auto hasEnded = [&report] { return !report.Active(); };
  co_await Until(hasEnded);
}

Task<> FishingView::LetGo(FishingProcess when, WeakRef<FishingSwimFish> fish) {
  _escapeSe.Cancel();
  if (when == INVESTIGATE || when == ESCAPE) Celebration().ResetCombo();
  Task<> pull = _avatarView->DoPullUp(when);
  TaskHandle escape;
  if (fish && when != WAITING) escape = fish->StartEscape();
  else if (fish) fish->Reset();
  co_await pull;
  const auto hasGone = [&escape] { return !escape.Active(); };
  co_await Until(hasGone);
}

Task<> FishingView::ReportFailure(std::string hash) {
  co_await AwaitNibble();
  co_await _presenter->RequestFishingCatchFailure(std::move(hash));
}

Task<> FishingView::AwaitNibble() {
  const auto hasEnded = [this] { return !_nibble.Active(); };
  co_await Until(hasEnded);
}

void FishingView::ResetFish(WeakRef<FishingSwimFish> fish, bool isRetry) {
  if (!fish) return;
  const float part = Random::Fraction();
  Fish().ResetFish(*fish, Fish().IsChum() ? std::lerp(0.6f, 2.f, part) : std::lerp(3.f, 7.f, part), isRetry);
}

REGISTER_COMPONENT(FishingView);

}  // namespace Halvo
