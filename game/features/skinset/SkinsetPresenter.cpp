#include "game/features/skinset/SkinsetPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/SceneKeepAlive.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

void SkinsetPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenSkinset", *this, &SkinsetPresenter::OpenSkinset);
  methods.Add("HideUIMotion", *this, &SkinsetPresenter::HideUIMotion);
  methods.Add("AskAnew", [this] {
    if (_isOpen) Start(*this, RequestFrames(true));
  });
}

void SkinsetPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->ListView().OnClickItem = [this](const std::string& code) { Start(*this, RequestUserSkinsetSave(code)); };
  _view->CloseButton().OnClick([this] { HideUIMotion(false, true, true); });
}

void SkinsetPresenter::OpenSkinset() {
  _isOpen = true;
  Pipe(ProjectScene::Area(), "StartPullUpUI", SelectMode::Skinset);
  _view->ListView().ShowUIMotion([this] { Start(*this, RequestFrames(false)); });
}

/// Requests the frames, also after a lost answer, when the server may have changed the one in use.
Task<> SkinsetPresenter::RequestFrames(bool wears) {
  const auto frames = co_await Send(UserSkinsetListCommand());
  _view->ListView().SetData(*frames);
  const auto worn = std::ranges::find(frames->List, true, [](auto& frame) { return frame->IsSetting; });
  if (wears) Wear(worn == frames->List.end() ? "" : (*worn)->Code);
}

void SkinsetPresenter::Wear(const std::string& code) const {
  if (!Main().IsSelfArea()) return;  // other gardens show their owner's frame
  const auto change = [](std::string skin) -> Task<> { co_await SkinUIFactory::Instance().ChangeAllSkin(skin); };
  Start(SkinUIFactory::Instance(), change(code.empty() ? "default" : code));
}

/// The area scene ends its mode first, and then closes this scene.
void SkinsetPresenter::HideUIMotion(bool, bool doResetSelfMode, bool doCloseScene) {
  if (!std::exchange(_isOpen, false)) return;
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "EndPullUpUI");
  _view->ListView().HideUIMotion([this, doCloseScene] {
    if (doCloseScene) Main().CloseScene(ProjectScene::Skinset());
  });
}

Task<> SkinsetPresenter::RequestUserSkinsetSave(std::string code) {
  const SceneKeepAlive untilItIsKnown(*this);
  const auto frame = co_await Send(UserSkinsetSaveCommand{.Code = code});
  _view->ListView().SelectedItem(frame->Code);
  Wear(frame->Code);
}

REGISTER_COMPONENT(SkinsetPresenter);

}  // namespace Halvo
