#include "game/features/area/AreaScenery.h"

#include "game/features/area/AreaPresenter.h"

namespace Halvo {

void AreaScenery::Initialize() {
  auto& foundation = View().FoundationView();
  foundation.OnBaseSetupComplete = [this] { _isFoundationBaseReady = true; };
  foundation.OnFrontSetupComplete = [this] { _isFoundationFrontReady = true; };
  Follow(Model().OnSkyChanged(), _sky,
         "空エラー:", [this](std::string code) { return View().SkyView().UpdateSky(std::move(code), false); });
  Follow(Model().OnBackgroundChanged(), _background, "背景エラー:", [this](std::string code) {
    return View().OuterBackgroundView().UpdateOuterAreaTexture(std::move(code), false);
  });
  Follow(Model().OnForegroundChanged(), _foreground, "前景エラー:", [this](std::string code) {
    return View().OuterForegroundView().UpdateForeground(std::move(code), false);
  });
  Follow(Model().OnFoundationChanged(), _foundation, "土台エラー:", [this](std::string code) {
    _isFoundationBaseReady = _isFoundationFrontReady = false;
    return View().FoundationView().UpdateFoundationTexture(std::move(code), !_area.IsEndAreaEnterProcess());
  });
}

void AreaScenery::Follow(const Event<std::string>& changed, ScopedSubscription& load, const char* failure,
                         Update update) {
  changed.Subscribe(_area, [this, &load, failure, update](const std::string& code) {
    load.Cancel();
    load = Start(_area, [this, &load, failure, task = update(code)]() mutable -> Task<> {
      const auto loaded = co_await Try(std::move(task));
      if (!loaded.Error) co_return;
      Log::Error(failure);
      Log::Exception(loaded.Error);
      if (&load == &_foundation) _isFoundationBaseReady = _isFoundationFrontReady = true;  // AreaLoading waits for both
    });
  });
}

void AreaScenery::Restore() const {
  auto& model = Model();
  const auto restore = [&](const SceneryBehaviour& shown, std::string code, void (AreaModel::*put)(std::string)) {
    if (shown.Code() != code) (model.*put)(std::move(code));
  };
  restore(View().SkyView(), model.SkyCode(), &AreaModel::PutSky);
  restore(View().OuterBackgroundView(), model.BackgroundCode(), &AreaModel::PutBackground);
  restore(View().OuterForegroundView(), model.ForegroundCode(), &AreaModel::PutForeground);
  restore(View().FoundationView(), model.FoundationCode(), &AreaModel::PutFoundation);
  View().SkyView().UpdateTimeSlot(VeskClock::GetTimeSlotNow());
}

void AreaScenery::CancelLoads() {
  for (ScopedSubscription* const load : {&_sky, &_background, &_foreground, &_foundation}) load->Cancel();
}

}  // namespace Halvo
