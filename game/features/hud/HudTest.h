#pragma once
#include "engine/scene/Scenes.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/GlobalUIPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// Fixture with the whole HUD. Its root presenter records calls to other scenes and requests to the server, like
/// "Area.SetNormalMode ?chat.status ".
class HudTest : public UITest {
 protected:
  struct Root final : MainPresenterMock {
    std::string calls;
    std::shared_ptr<ServerRequestCommand> lastRequest;  // newest request
    std::vector<std::shared_ptr<ServerRequestCommand>> requests;
    std::map<std::string, CallValue, std::less<>> answers;  // results of calls to other scenes, by method name
    bool hasScenes = true;                                  // whether opened scenes count as loaded

    void PipeScene(PipeCommand command, bool) override {
      calls += command.SceneName + "." + std::string(command.MethodName);
      for (auto& with : command.Args) calls += "," + with.Text();
      calls += " ";
      // As in the game, the area changes its mode within the call, and the HUD follows.
      constexpr std::pair<std::string_view, SelectMode> MODES[]{{"SetPlayingMode", SelectMode::Playing},
                                                                {"SetCameraMode", SelectMode::Camera},
                                                                {"SetNormalMode", SelectMode::Normal}};
      for (auto& [method, mode] : MODES) {
        if (command.MethodName != method) continue;
        ModeUtility::CurrentAreaMode = mode;
        World::FindComponent<GlobalUIPresenter>()->Call("FollowMode", {});
      }
    }
    CallValue ReciprocateScene(const PipeCommand& command) override {
      const auto answer = answers.find(std::string_view(command.MethodName));
      return answer == answers.end() ? CallValue() : answer->second;
    }
    void OpenScene(const ProjectScene& scene, bool) override { calls += "+" + scene.ToString() + " "; }
    bool IsLoadedOrLoadingScene(const ProjectScene&) const override { return hasScenes; }
    void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override {
      calls += "?" + std::string(command->CommandName()) + " ";
      lastRequest = requests.emplace_back(std::move(command));
    }
  };

  void SetUp() override {
    UITest::SetUp();
    ModeUtility::CurrentAreaMode = SelectMode::Normal;
    root = &Node::Create("root").Add<Root>();
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("GlobalUI"); });
    RunUntil([] { return World::FindComponent<GlobalUIPresenter>(); });
    RunFrames(2);
    presenter = World::FindComponent<GlobalUIPresenter>();
    TakeCalls();
  }

  std::string TakeCalls() { return std::exchange(root->calls, ""); }
  /// Answers the newest request and runs a frame, in which waiting coroutines continue.
  template <class T> void Answer(T reply) {
    root->lastRequest->OnExecute(std::make_shared<T>(std::move(reply)));
    RunFrames(1);
  }
  void Refuse() {
    root->lastRequest->Fail(VeskClientException{.Key = "x"});
    RunFrames(1);
  }
  /// Calls a published method, as other scenes do.
  template <class... A> CallValue Call(std::string_view method, A... with) {
    return presenter->Call(method, PipeCommand::List(std::move(with)...));
  }

  Root* root = nullptr;
  GlobalUIPresenter* presenter = nullptr;
};

}  // namespace Halvo
