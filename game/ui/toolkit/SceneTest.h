#pragma once
// For tests of screens: opens one scene with a root presenter that records what the scene calls and sends, and answers
// as the test defines.
#include <gmock/gmock.h>

#include "game/framework/MainPresenterMock.h"
#include "game/framework/Refetch.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// Opens a scene without the rest of the game.
///
///   Answers["area.map"] = R"({"base":{...}})";
///   Open("AreaList", "OpenAreaList");
///   EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
class SceneTest : public UITest {
 protected:
  using Command = std::shared_ptr<ServerRequestCommand>;

  /// Records calls to other scenes, and passes on calls to the scene under test.
  struct Root final : MainPresenterMock {
    SceneTest* Test = nullptr;
    Callback<void()> Leave;  // what the loading screen offers

    Halvo::ContentLoader* ContentLoader() override { return nullptr; }  // the scene loads no pictures
    void PipeScene(PipeCommand command, bool force) override {
      if (command.SceneName == Test->_scene) return MainPresenterMock::PipeScene(std::move(command), force);
      if (command.SceneName == "CommonUI") Test->NoteLoading(command.MethodName);
      if (command.MethodName == "OfferWayOut") Leave = command.Args[0].As<Callback<void()>>();
      std::string call = command.SceneName + "." + std::string(command.MethodName);
      for (auto& with : command.Args) call += "," + with.Text();
      Test->_heard.push_back(std::move(call));
    }
    CallValue ReciprocateScene(const PipeCommand& command) override {
      if (command.SceneName == Test->_scene) return MainPresenterMock::ReciprocateScene(command);
      const auto reply = Test->Replies.find(command.SceneName + "." + std::string(command.MethodName));
      return reply == Test->Replies.end() ? CallValue() : reply->second;
    }
    void ExecuteCommand(Command command) override {
      const std::string name(command->CommandName());
      Test->Sent.push_back(name + ":" + command->Args());
      const auto answer = Test->Answers.find(name);
      if (answer == Test->Answers.end()) Test->PendingCommands.push_back(std::move(command));
      else Test->Reply(command, answer->second);
    }
  };

  ~SceneTest() override { World::Close(); }  // screens may call the root presenter while they are destroyed

  void SetUp() override {
    UITest::SetUp();
    Main = &Node::Create("root").Add<Root>();
    Main->Test = this;
  }

  /// Opens the scene with this call, as other scenes do, and waits until it is ready.
  template <class... A> void Open(const std::string& scene, MethodName method, A... with) {
    _scene = scene;
    Main->PipeScene({scene, std::move(method), PipeCommand::List(std::move(with)...)}, true);
    RunUntil([&] { return Main->IsLoadedScene(ProjectScene::Parse(scene)); });
    Wait(1);
  }
  /// Opens the scene behind the loading screen, which the scene has to remove.
  template <class... A> void OpenBehindLoading(const std::string& scene, MethodName method, A... with) {
    _isCovered = true;
    Open(scene, std::move(method), std::move(with)...);
  }
  template <class... A> CallValue Call(MethodName method, A... with) {
    return Main->ReciprocateScene({_scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  /// Makes the scene reload its data. The root presenter does this after a new login and when an answer doesn't arrive.
  void RequestRefetch() {
    Call("AskAnew");
    Refetch();
  }

  virtual void LogInAgain() { RequestRefetch(); }

  /// Answers the oldest pending command of this name. `with`: JSON from the server, or "!" and an error key. Returns
  /// false if there is no such command.
  bool Answer(std::string_view command, const std::string& with) {
    const auto waits =
        std::ranges::find(PendingCommands, command, [](const Command& one) { return one->CommandName(); });
    if (waits == PendingCommands.end()) return false;
    const Command one = *waits;
    PendingCommands.erase(waits);
    Reply(one, with);
    return true;
  }
  /// Touches the middle of the node. Has no effect if another element covers it.
  using UITest::Tap;
  static void Tap(const char* node) {
    const Node* const found = World::FindNode(node);
    ASSERT_TRUE(found && found->ActiveInTree()) << node << " is not visible";
    UITest::Tap(*found);
  }

  /// Action of the player, and the command that it sends.
  struct ActionCase {
    std::string Command;
    std::function<void()> Act;
  };
  /// Checks that the player can go on after each possible outcome of each command: no loading screen remains, and the
  /// same action works again. Each scene that sends commands lists them in a test:
  ///
  ///   TEST_F(SceneTest, AllOutcomes) {
  ///     CheckAllOutcomes({
  ///         {"friend.list", [&] { Open("Friends", "OpenFriends"); }},
  ///         {"friend.remove", [&] { Tap("removeButton"), Tap("submitButton"); }},
  ///     });
  ///   }
  ///
  /// Other commands that an action needs are answered from `Answers`. Each action begins where the one before has
  /// ended, so an action that leaves a window open closes it first.
  void CheckAllOutcomes(const std::vector<ActionCase>& actions) {
    for (auto& action : actions) {
      SCOPED_TRACE(action.Command);
      for (const char* const end : {"!server.error", "!cluster.timeout", "!disconnected", "dropped", "once more"}) {
        SCOPED_TRACE(end);
        PendingCommands.clear();
        action.Act();
        const auto request = [&] {
          return std::ranges::find(PendingCommands, action.Command, &ServerRequestCommand::CommandName);
        };
        for (int i = 0; i < 500 && request() == PendingCommands.end(); ++i) {
          RunFrames(1);
          std::this_thread::sleep_for(std::chrono::microseconds(200));  // pictures are packed on other threads
        }
        ASSERT_NE(request(), PendingCommands.end()) << "touches are blocked";
        if (*end == '!') Answer(action.Command, end);
        else PendingCommands.erase(request());  // the command is destroyed without an answer
        if (end == std::string_view("!disconnected")) LogInAgain();
        Wait(2);
        EXPECT_FALSE(_isCovered) << "the loading screen is still shown";
      }
    }
  }

  /// Returns the calls to other scenes since the last call, for example "CommonUI.ShowErrorToast,text".
  std::vector<std::string> TakeCalls() { return std::exchange(_heard, {}); }

  // Immediate answers by command name; other commands stay pending.
  std::map<std::string, std::string, std::less<>> Answers;
  std::map<std::string, CallValue, std::less<>> Replies;  // return values of other scenes, by "Scene.Method"
  std::vector<std::string> Sent;                          // sent commands, for example "user.block:{...}"
  std::vector<Command> PendingCommands;
  Root* Main = nullptr;

 private:
  void Reply(const Command& command, const std::string& with) {
    if (!with.starts_with("!")) return command->OnExecute(command->ReadReply(*Json::Parse(with)));
    command->Fail({.Key = with.substr(1), .IsTemporary = true});
    if (with == "!cluster.timeout") _asking = After(*Main, 0.1, [this] { RequestRefetch(); });
  }

  void NoteLoading(std::string_view call) {
    if (call == "HoldLoading") ++_holds, _isCovered = true;
    else if (call == "HandOverLoading") --_holds;
    else if (call == "ReleaseLoading" && --_holds == 0) _isCovered = false;
    else if (call == "HideLoading" && _holds == 0) _isCovered = false;
    else if (call == "ShowReloadView") _isCovered = false;
  }

  std::string _scene;
  bool _isCovered = false;  // whether the loading screen is visible
  int _holds = 0;           // number of unreleased loading locks
  ScopedSubscription _asking;
  std::vector<std::string> _heard;
};

}  // namespace Halvo
