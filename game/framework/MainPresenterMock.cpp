#include "game/framework/MainPresenterMock.h"

#include "game/content/ContentLoader.h"
#include "game/core/names/Constant.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {
namespace {

/// Creates the camera that otherwise the view of the scene "Main" has.
Camera& MakeCamera() {
  auto& camera = Node::Create("eye").Add<Camera>();
  camera.HalfHeight = 640;
  camera.Mask = LayerDefine::Mask(LayerDefine::UI) | LayerDefine::Mask(LayerDefine::UIAvatar);
  camera.ClearColour = Colour::Rgb(0x8ECFE9);
  return camera;
}

}  // namespace

ContentLoader* MainPresenterMock::ContentLoader() {
  if (!_contentLoader) _contentLoader = std::make_unique<Halvo::ContentLoader>();
  return _contentLoader.get();
}

void MainPresenterMock::OnStartPresenter(WeakRef<IPresenter> presenter) {
  if (presenter.Get() != this && !UICamera::Get()) UICamera::Set(MakeCamera());
  RootPresenter::OnStartPresenter(presenter);
}

}  // namespace Halvo
