#include "game/area/objects/CounterPresenter.h"

#include "engine/async/AsyncResult.h"
#include "game/area/objects/Shopkeeper.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

constexpr float DIM = 0.5f;  // opacity of the shade over the garden below a full-screen counter

static void CallAreaLock(const WeakRef<IMainPresenter>& main, MethodName method, float time) {
  if (main) main->PipeScene({ProjectScene::Area(), std::move(method), {time}}, false);
}

CounterPresenter::AreaTouchLock::AreaTouchLock(IMainPresenter& main) : _main(main) {
  CallAreaLock(_main, "WaitingMotionLockScreen", -1);
}
CounterPresenter::AreaTouchLock::~AreaTouchLock() { CallAreaLock(_main, "WaitingMotionUnLockScreen", 0); }

void CounterPresenter::Close() {
  BasePresenter::Close();
  _motion.Cancel();
}

// ---- Opening

void CounterPresenter::OpenCounter(WeakRef<AreaAvatarView> npc, bool isFromArea) {
  _isOpen = true;
  _targetNpc = std::move(npc);
  _isFromArea = isFromArea;
  _motion = Start(*this, ShowWhenReady());
}

Task<> CounterPresenter::ShowWhenReady() {
  constexpr double LOADING_FADE_SECONDS = 0.2;
  constexpr float FADE_SECONDS = 0.44f;
  const bool isLoading = Ask(ProjectScene::CommonUI(), "IsActiveLoading", false);
  _screenLock.Release();
  if (!_isFromArea && !isLoading) {
    const AsyncResult<> dark;
    LockLocalFadeScreen(LOCK, FADE_SECONDS, 0, DIM, 0, dark);
    co_await dark;
    UnlockLocalFadeScreen(LOCK, true);
  }
  _screenLock = ScreenLock(At(LOCK), _isFromArea ? 0 : DIM);
  if (isLoading) {
    HideLoading(_isFromArea);
    co_await Seconds(LOADING_FADE_SECONDS);
  }
  ShowView();
}

// ---- Receiving goods

void CounterPresenter::ReserveDrops(const DataList<DropData>& drops) {
  if (_targetNpc) {
    Shopkeeper::Nod(_targetNpc);
    Pipe(ProjectScene::Area(), "PlaySelfAvatarAction", "", "commu_please");
  }
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "ReservationDropItem", drops);
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, drops);
}

// ---- Leaving

void CounterPresenter::LeaveCounter(bool hasDrops) {
  if (!std::exchange(_isOpen, false)) return;
  HideView();
  if (!_screenLock.Active()) {  // closed during the fade to dark, before the screen was locked
    _motion.Cancel();
    UnlockLocalFadeScreen(LOCK, true);
  } else if (!_isFromArea) {
    LockLocalFadeScreen(LOCK, 0, DIM, 0);
    UnlockLocalFadeScreen(LOCK);
  }
  _screenLock = ScreenLock(At(BASE));  // blocks touches until the counter is hidden
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  Pipe(ProjectScene::AreaUI(), "EndAreaShopMode");
  if (_isFromArea) {
    hasDrops |= HasDrops();
    Pipe(ProjectScene::Area(), "SymblZoomOutMotion", hasDrops ? Vec3{-190, -50, 0} : Vec3{}, hasDrops ? 0.2f : 0.f);
  }
  _motion = Start(*this, FinishLeaving());
}

/// Hides the counter after its closing animation. Buying something may have completed a quest, which closes the counter
/// just before the goods arrive, so the drops are checked only now.
Task<> CounterPresenter::FinishLeaving() {
  co_await Seconds(0.42);
  if (HasDrops()) {
    Shopkeeper::Thank(_targetNpc);
    Pipe(ProjectScene::Area(), "PlaySelfAvatarAction", "", "joy");
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "StartReservationDropItem", 0.12f);
  }
  _screenLock.Release();
  Pipe(ProjectScene::Area(), "CheckSelfKickOut");
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  CloseOnLowMemory();
}

bool CounterPresenter::HasDrops() const { return Ask(ProjectScene::GlobalUI(), "HasReservationDropItem", false); }

void CounterPresenter::CloseOnLowMemory() {
  if (LocalPreferences::LowMemoryMode.Get() || LocalDebugPreferences::TemporaryLowMemoryMode.Get()) {
    Main().CloseScene(ProjectScene::Parse(SceneName()));
  }
}

}  // namespace Halvo
