#include "game/framework/SceneCalls.h"

#include "engine/scene/World.h"

namespace Halvo {
namespace {

constexpr double UNTIL_COVERED = 0.24;

/// Who opened the scene waits for it. If it doesn't come, the player goes on.
Task<> Await(Ref<IMainPresenter> main, PipeCommand command) {
  const std::string name = command.SceneName;
  const ProjectScene& scene = ProjectScene::Parse(name);
  co_await Seconds(UNTIL_COVERED);
  main->PipeScene(std::move(command), true);
  const auto isDecided = [main, &scene] { return main->IsLoadedScene(scene) || !main->IsAwaitedScene(scene); };
  co_await Until(isDecided);
  if (main->IsLoadedScene(scene)) co_return;
  main->PipeScene({ProjectScene::CommonUI(), "HideLoading", {true}}, false);
  main->PipeScene({ProjectScene::CommonUI(), "ShowErrorToast", {std::string("画面を開けませんでした")}}, false);
}

}  // namespace

bool SceneCalls::OpenBehindLoading(PipeCommand command, TipsType tips) const {
  const ProjectScene& scene = ProjectScene::Parse(command.SceneName);
  if (Main().IsLoadedScene(scene)) {
    Main().PipeScene(std::move(command), false);
    return true;
  }
  if (!Main().HasScene(scene)) return false;
  if (Ask(ProjectScene::CommonUI(), "StandbyLoading", false)) {
    Pipe(ProjectScene::CommonUI(), "StartLoadingAndTips", tips, true);
  }
  Start(World::Root(), Await(Main(), std::move(command)));
  return true;
}

Callback<void(const VeskClientException&)> SceneCalls::Refuses(Callback<void(std::exception_ptr)> fail) const {
  return [fail = std::move(fail), main = Ref<IMainPresenter>(Main())](const VeskClientException& why) {
    fail(std::make_exception_ptr(RefusedError(why, main)));
  };
}

RefusedError::RefusedError(VeskClientException why, Ref<IMainPresenter> main)
    : SelfTellingError(why.Key), Why(std::move(why)), _main(std::move(main)) {}

bool RefusedError::IsLost() const {
  constexpr std::string_view LOST[]{"disconnected", "disabled", "cluster.timeout", "lost"};
  return std::ranges::find(LOST, Why.Key) != std::end(LOST);
}

void RefusedError::Tell() const {
  if (IsLost() || !_main) return;
  _main->PipeScene({ProjectScene::CommonUI(), "ShowErrorToast", {ErrorMessages::getMessage(Why.Key)}}, false);
}

Waiting::Waiting(IMainPresenter& main, TipsType tips, bool doMotion) : _main(main) {
  main.PipeScene({ProjectScene::CommonUI(), "HoldLoading", {tips, doMotion}}, false);
}

void Waiting::End(bool doMotion) {
  if (const auto main = std::exchange(_main, nullptr)) {
    main->PipeScene({ProjectScene::CommonUI(), "ReleaseLoading", {doMotion}}, false);
  }
}

}  // namespace Halvo
