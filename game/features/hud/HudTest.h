#pragma once
#include "engine/scene/Scenes.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/GlobalUIPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// A test with the whole frame around the garden. Its root presenter writes down whom it calls and what it asks the
/// server for: "Area.SetNormalMode ?chat.status ".
class HudTest : public UITest {
 protected:
  struct Root final : MainPresenterMock {
    std::string calls;
    std::shared_ptr<ServerRequestCommand> lastRequest;  // the last one
    std::vector<std::shared_ptr<ServerRequestCommand>> requests;
    std::map<std::string, CallValue, std::less<>> answers;  // by the names of methods
    bool hasScenes = true;                                  // that come when they are opened

    void PipeScene(PipeCommand command, bool) override {
      calls += command.SceneName + "." + std::string(command.MethodName);
      for (auto& with : command.Args) calls += "," + with.Text();
      calls += " ";
      // The area changes its mode within the call.
      if (command.MethodName == "SetPlayingMode") ModeUtility::CurrentAreaMode = SelectMode::Playing;
      if (command.MethodName == "SetNormalMode") ModeUtility::CurrentAreaMode = SelectMode::Normal;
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
  /// Who waits for it goes on in the next frame.
  template <class T> void Answer(T reply) {
    root->lastRequest->OnExecute(std::make_shared<T>(std::move(reply)));
    RunFrames(1);
  }
  void Refuse() {
    root->lastRequest->Fail(VeskClientException{.Key = "x"});
    RunFrames(1);
  }
  /// As another scene would.
  template <class... A> CallValue Call(std::string_view method, A... with) {
    return presenter->Call(method, PipeCommand::List(std::move(with)...));
  }

  Root* root = nullptr;
  GlobalUIPresenter* presenter = nullptr;
};

}  // namespace Halvo
