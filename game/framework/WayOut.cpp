#include "game/framework/WayOut.h"

namespace Halvo {

bool PlayerLeft::Is(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const PlayerLeft&) {
    return true;
  } catch (...) {}
  return false;
}

WayOut::WayOut(IMainPresenter& main, Callback<void()> leave) : _main(main) {
  constexpr double UNSEEN = 1;  // seconds; a shorter wait needs no loading screen
  After(
      _offer, UNSEEN, [this, leave = std::move(leave)] { Offer(leave); }, Clock::Real);
}

void WayOut::Offer(const Callback<void()>& leave) {
  const auto& overlay = ProjectScene::CommonUI();
  const bool isShown = _main->ReciprocateScene({overlay, "IsActiveLoading"}).Or(false);
  if (!isShown) _loadingScreen = LoadingScreenLock(*_main);
  _main->PipeScene({overlay, "OfferWayOut", PipeCommand::List(leave, WeakRef<Owner>(_offer))}, false);
}

}  // namespace Halvo
