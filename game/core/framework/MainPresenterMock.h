#pragma once
#include "engine/data/Resources.h"
#include "game/core/framework/BasePresenter.h"
#include "game/core/framework/Constant.h"
#include "game/core/framework/MultiSceneManager.h"
#include "game/core/ui/UICamera.h"

namespace Halvo {

/// A root presenter for scenes that run without the rest of the game. It opens and closes others and carries calls.
class MainPresenterMock : public BasePresenter, public IMainPresenter {
 public:
  std::string SceneName() const override { return "Main"; }
  void OnInitialize() override {}

  Halvo::ContentLoader* ContentLoader() override { return nullptr; }
  void OnStartPresenter(Ref<IPresenter> presenter) override {
    if (presenter.Get() != this && !UICamera::Get()) UICamera::Set(MakeCamera());
    _scenes.OnStartPresenter(presenter, *this);
  }
  void PipeScene(PipeCommand command, bool force) override { _scenes.Pipe(std::move(command), force); }
  Argument ReciprocateScene(const PipeCommand& command) override { return _scenes.Reciprocate(command); }
  void OpenScene(const ProjectScene& scene, bool toggle) override { _scenes.Open(scene.ToString(), toggle); }
  void CloseScene(const ProjectScene& scene) override {
    Start(*this, [this, name = scene.ToString()]() -> Task<> {
      co_await _scenes.Close(name);
      Assets::Trim();
    });
  }
  bool IsLoadedScene(const ProjectScene& scene) const override { return _scenes.IsLoaded(scene.ToString()); }
  bool IsSelfArea() const override { return true; }

 private:
  /// For a scene that brings none, since the root's view has it.
  static Camera& MakeCamera() {
    auto& camera = Node::Create("eye").Add<Camera>();
    camera.HalfHeight = 640;
    camera.Mask = LayerDefine::Mask(LayerDefine::UI) | LayerDefine::Mask(LayerDefine::UIAvatar);
    camera.Clear = Colour::Rgb(0x8ECFE9);
    return camera;
  }

  MultiSceneManager _scenes;
};

}  // namespace Halvo
