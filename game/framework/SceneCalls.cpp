#include "game/framework/SceneCalls.h"

#include "engine/scene/World.h"
#include "game/platform/NativePlatformManager.h"

namespace Halvo {
namespace {

/// Returns the seconds until the loading screen covers everything, so that the scene can be opened behind it.
double SecondsUntilCovered(const ProjectScene& scene) {
  constexpr double SOON = 0.24, USUAL = 0.3;
  const auto soon = {&ProjectScene::GemShop(), &ProjectScene::SpotShop(), &ProjectScene::Profile(),
                     &ProjectScene::Faq()};
  return std::ranges::find(soon, &scene) == soon.end() ? USUAL : SOON;
}

void Tell(IMainPresenter& main, MethodName how, CallValue what) {
  main.PipeScene({ProjectScene::CommonUI(), std::move(how), {std::move(what)}}, false);
}

/// Opens the scene and waits for it. If it can't be opened, hides the loading screen and informs the player.
Task<> Open(WeakRef<IMainPresenter> main, LoadingScreenLock waiting, PipeCommand command, Callback<void()> takeBack) {
  const ProjectScene& scene = ProjectScene::Parse(command.SceneName);
  if (main->IsLoadedScene(scene)) {
    waiting.Release();
    co_return main->PipeScene(std::move(command), false);
  }
  waiting.Detach();
  if (std::string_view(command.MethodName).empty()) main->OpenScene(scene);
  else main->PipeScene(std::move(command), true);
  const auto isDecided = [&] { return !main || main->IsLoadedScene(scene) || !main->IsLoadedOrLoadingScene(scene); };
  co_await Until(isDecided);
  if (!main || main->IsLoadedScene(scene)) co_return;
  Tell(*main, "HideLoading", true);
  Tell(*main, "ShowErrorToast", std::string("画面を ひらけませんでした"));
  takeBack();
}

Task<> OpenCovered(WeakRef<IMainPresenter> main, LoadingScreenLock waiting, PipeCommand command,
                   Callback<void()> takeBack) {
  co_await Seconds(SecondsUntilCovered(ProjectScene::Parse(command.SceneName)));
  co_await Open(main, std::move(waiting), std::move(command), std::move(takeBack));
}

Task<> OpenAfterAccountCheck(WeakRef<IMainPresenter> main, const ProjectScene* scene,
                             Callback<std::optional<PipeCommand>()> command, Callback<void()> takeBack) {
  constexpr double UNSEEN = 0.4;  // seconds; a shorter wait needs no loading screen
  LoadingScreenLock waiting;
  const bool isLoaded = main->IsLoadedScene(*scene);
  if (!isLoaded) {
    waiting = LoadingScreenLock(*main);
    co_await Seconds(SecondsUntilCovered(*scene));
  }
  const AsyncResult<bool> isSure = NativePlatformManager::Instance().CheckUserToken();
  if (isLoaded) {
    const auto isOver = [&isSure, end = World::Now(Clock::Real) + UNSEEN] {
      return isSure.Ready() || World::Now(Clock::Real) > end;
    };
    co_await Until(isOver);
    if (!isSure.Ready()) waiting = LoadingScreenLock(*main);
  }
  auto wanted = co_await isSure ? command() : std::nullopt;
  if (wanted) co_return co_await Open(main, std::move(waiting), std::move(*wanted), std::move(takeBack));
  waiting.Release();
  takeBack();
}

}  // namespace

void SceneCalls::OpenBehindLoading(PipeCommand command, TipsType tips, Callback<void()> takeBack) const {
  const ProjectScene& scene = ProjectScene::Parse(command.SceneName);
  if (Main().IsLoadedScene(scene)) return Main().PipeScene(std::move(command), false);
  Start(World::GlobalOwner(),
        OpenCovered(Main(), LoadingScreenLock(Main(), tips), std::move(command), std::move(takeBack)));
}

void SceneCalls::OpenShopBehindLoading(const ProjectScene& scene, Callback<std::optional<PipeCommand>()> command,
                                       Callback<void()> takeBack) const {
  Start(World::GlobalOwner(), OpenAfterAccountCheck(Main(), &scene, std::move(command), std::move(takeBack)));
}

Task<> SceneCalls::SavePicture(TextureRef picture) const {
  constexpr double SECOND_CLICK = 0.8;
  const bool isSaved = co_await NativePlatformManager::Instance().Save(std::move(picture));
  isSaved ? Pipe(ProjectScene::CommonUI(), "ShowToast", "保存しました") : ShowErrorToast("保存に失敗しました");
  co_await Seconds(SECOND_CLICK);
}

Callback<void(const VeskClientException&)> SceneCalls::Refuses(Callback<void(std::exception_ptr)> fail) const {
  return [fail = std::move(fail), main = WeakRef<IMainPresenter>(Main())](const VeskClientException& why) {
    fail(std::make_exception_ptr(RequestError(why, main)));
  };
}

RequestError::RequestError(VeskClientException why, WeakRef<IMainPresenter> main)
    : SelfReportingError(why.Key), Reason(std::move(why)), _main(std::move(main)) {}

void RequestError::Report() const {
  if (!_main || IsOutcomeUnknown()) return;  // the root presenter informs the player
  Halvo::Tell(*_main, "ShowErrorToast", ErrorMessages::getMessage(Reason.Key));
}

LoadingScreenLock::LoadingScreenLock(IMainPresenter& main, TipsType tips, bool doMotion) : _main(main) {
  main.PipeScene({ProjectScene::CommonUI(), "HoldLoading", {tips, doMotion}}, false);
}

void LoadingScreenLock::Release(bool doMotion) {
  if (const auto main = std::exchange(_main, nullptr)) {
    Tell(*main, "ReleaseLoading", doMotion);
  }
}

void LoadingScreenLock::Detach() {
  if (const auto main = std::exchange(_main, nullptr)) {
    main->PipeScene({ProjectScene::CommonUI(), "HandOverLoading"}, false);
  }
}

}  // namespace Halvo
