#pragma once
// For benchmarks of screens: opens one scene on a hidden window, without the rest of the game.
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/device/LocalDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Ui.h"
#include "game/core/names/Constant.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {

/// Calls to other scenes are ignored. Commands are answered from `Answers`.
class BenchmarkScene {
 public:
  std::map<std::string, std::string, std::less<>> Answers;  // answers in JSON by command name
  Node& RootNode = Node::Create("stage");

  explicit BenchmarkScene(std::string scene) : _name(std::move(scene)) {
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = _folder}));
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
    auto& eye = Node::Create("eye", &RootNode).Add<Camera>();
    eye.HalfHeight = 640;
    eye.Mask = 1U << LayerDefine::UI;
    UICamera::Set(eye);
    _root = RootNode.Add<Root>();
    _root->Stage = this;
  }
  ~BenchmarkScene() {
    RootNode.Destroy();
    Start(World::GlobalOwner(), Scenes::Unload(_scene));
    RunFrames(3);
    Window::Close();
    Device::Use(nullptr);
    Files::Remove(_folder);
  }

  void Open() {
    Start(RootNode, [this]() -> Task<> { _scene = co_await Scenes::Load(_name); });
    while (!_root->IsLoadedScene(ProjectScene::Parse(_name))) RunFrames(1);
    RunFrames(2);
  }
  template <class... A> CallValue Call(MethodName method, A... with) {
    return _root->ReciprocateScene({_name, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  static void RunFrames(int frames) {
    while (frames-- > 0) World::Step(1 / 30.f);
  }

 private:
  struct Root final : MainPresenterMock {
    BenchmarkScene* Stage = nullptr;

    Halvo::ContentLoader* ContentLoader() override { return nullptr; }
    void PipeScene(PipeCommand command, bool) override {
      if (command.SceneName == Stage->_name) MainPresenterMock::PipeScene(std::move(command), false);
    }
    void ExecuteCommand(std::shared_ptr<ServerRequestCommand> command) override {
      const auto answer = Stage->Answers.find(command->CommandName());
      if (answer != Stage->Answers.end()) command->OnExecute(command->ReadReply(*Json::Parse(answer->second)));
    }
  };

  const std::string _name, _folder = std::filesystem::temp_directory_path() / ("stage" + std::to_string(getpid()));
  WeakRef<Root> _root;
  WeakRef<Scene> _scene;
};

}  // namespace Halvo
