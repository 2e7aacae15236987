#include "game/framework/MainPresenterMock.h"

#include "engine/data/Resources.h"
#include "game/core/names/Constant.h"
#include "game/framework/UICamera.h"

namespace Halvo {
namespace {

/// For a scene that brings none, since the root's view has it.
Camera& MakeCamera() {
  auto& camera = Node::Create("eye").Add<Camera>();
  camera.HalfHeight = 640;
  camera.Mask = LayerDefine::Mask(LayerDefine::UI) | LayerDefine::Mask(LayerDefine::UIAvatar);
  camera.Clear = Colour::Rgb(0x8ECFE9);
  return camera;
}

}  // namespace

void MainPresenterMock::OnStartPresenter(Ref<IPresenter> presenter) {
  if (presenter.Get() != this && !UICamera::Get()) UICamera::Set(MakeCamera());
  _scenes.OnStartPresenter(presenter, *this);
}

void MainPresenterMock::CloseScene(const ProjectScene& scene) {
  Start(*this, [this, name = scene.ToString()]() -> Task<> {
    co_await _scenes.Close(name);
    Assets::Trim();
  });
}

void MainPresenterMock::SetSelfAvatarData(std::shared_ptr<AvatarData> data, bool) {
  UserAvatar = std::move(data);
  UserAvatar->IsSelf = true;
  Tell("AvatarData", UserAvatar);
}

void MainPresenterMock::Binding(BindingCommand command) {
  const auto isSame = [&](const BindingCommand& known) { return known.Key == command.Key && known.Id == command.Id; };
  if (std::ranges::any_of(_bindings, isSame)) return;
  _bindings.push_back(command);
  if (command.Id == "UserStatusData") command.Action(UserStatus);
  if (command.Id == "StaminaData") command.Action(UserStamina);
}

void MainPresenterMock::Unbinding(const std::string& key) {
  std::erase_if(_bindings, [&](const BindingCommand& known) { return known.Key == key; });
}

void MainPresenterMock::Tell(std::string_view id, const std::shared_ptr<IBindableData>& data) {
  for (const BindingCommand& binding : std::vector(_bindings)) {
    if (binding.Id == id) binding.Action(data);
  }
}

}  // namespace Halvo
