#include "game/features/cinema/CinemaPresenter.h"

#include "engine/async/AsyncResult.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/protocol/commands/FrontSetting.h"

namespace Halvo {

void CinemaPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Standby", *this, &CinemaPresenter::Standby);
  methods.Add("StartCinema", *this, &CinemaPresenter::StartCinema);
  methods.Add("ShowTitle", [this](const std::string& title) { _view->ShowTitle(title); });
  methods.Add("HideTitle", [this](bool doMotion) { _view->HideTitle(doMotion); });
  // Ignores the film's own fades while the player skips the film, since Skip() already covers the screen.
  const auto fade = [this](auto move) {
    return [this, move](uint32_t color, float duration, Callback<void()> completeHandler) {
      if (!_skipping.Active()) (*_view.*move)(color, duration, std::move(completeHandler));
    };
  };
  methods.Add("FadeIn", fade(&CinemaView::FadeIn));
  methods.Add("FadeOut", fade(&CinemaView::FadeOut));
  methods.Add("HideSkipButton", [this] { _view->HideSkipButton(); });
  methods.Add("HideCinemaUI", *this, &CinemaPresenter::HideCinemaUI);
  methods.Add("ProceedScene", [this] { ++_currentSceneIndex; });
}

void CinemaPresenter::OnInitialize() {
  _view->OnSkipEnd = [this] {
    if (!_skipping.Active()) _skipping = Start(*this, Skip());
  };
  _view->Initialize(SceneName());
  _view->HideTitle(false);
  HideCinemaUI();
}

void CinemaPresenter::Standby(std::shared_ptr<ScenarioGambitData> data) {
  _skipping.Cancel();
  _currentSceneIndex = 0;
  _model.ScenarioData = std::move(data);
  _view->HideTitle(false);
  _view->OpenCurtain();
  _view->ShowSkipButton();
}

void CinemaPresenter::StartCinema() {
  const auto& film = _model.ScenarioData;
  if (film && !film->Title.empty()) _view->ShowTitle(film->Title);
  else _view->HideTitle(false);
}

/// Called when the film has ended.
void CinemaPresenter::HideCinemaUI() {
  _skipping.Cancel();
  _view->HideTransitionImage();
  _view->HideSkipButton();
}

/// Covers the screen and lets the area end the film. The area puts all avatars back.
Task<> CinemaPresenter::Skip() {
  constexpr uint32_t BLACK = 0;
  constexpr float CURTAIN = 1.4f;
  const std::string film = _model.ScenarioData ? _model.ScenarioData->Id : std::string();
  _view->HideSkipButton();
  const AsyncResult<> faded, risen;
  _view->FadeIn(BLACK, CURTAIN, faded);
  Send(FrontLogCommand::Cinema("skip_movie", film, _currentSceneIndex), [] {});
  co_await faded;
  Pipe(ProjectScene::Area(), "SkipWaitInitialize");
  _view->HideTitle(true);
  // After the opening film the player goes home, so the screen stays covered.
  if (film != Constant::OPENING_CINEMA_CODE) {
    _view->FadeOut(BLACK, CURTAIN, risen);
    co_await risen;
  }
  Pipe(ProjectScene::Area(), "SkipEndCinema", film);
}

REGISTER_COMPONENT(CinemaPresenter);

}  // namespace Halvo
