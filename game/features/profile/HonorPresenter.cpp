#include "game/features/profile/HonorPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/EnsureSuccess.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

void HonorPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  for (const char* const call : {"OpenHonor", "AskAnew"}) methods.Add(call, *this, &HonorPresenter::OpenHonor);
}

void HonorPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  HonorListView& list = _view->ListView();
  for (auto* button : {&list.CancelButton(), &list.CloseButton()}) button->OnClick([this] { CloseHonorScene(); });
  list.SaveButton().OnClick([this] { RequestUserTrophySave(); });
  list.OnClickItemHandler = [this](HonorItemView::Title title) { _currentHonorData = std::move(title); };
}

void HonorPresenter::OpenHonor() {
  _view->ListView().Show();
  Send(UserTrophyListCommand(), {*this, [this](auto& reply) {
                                   _currentHonorData = nullptr;
                                   _view->ListView().UpdateData(*reply);
                                 }});
}

void HonorPresenter::RequestUserTrophySave() {
  if (!_currentHonorData) return CloseHonorScene();
  Start(*this, Save(_currentHonorData));
}

Task<> HonorPresenter::Save(HonorItemView::Title title) {
  const ScreenLock saving(SceneCanvas::Honor::Base);  // keeps the player here until the profile can show the new title
  co_await EnsureSuccess(Send(UserTrophySaveCommand{.Code = title->Code}), Main());
  Pipe(ProjectScene::Profile(), "OnSaveHonor", title);
  CloseHonorScene();
}

void HonorPresenter::CloseHonorScene() {
  Pipe(ProjectScene::Profile(), "OnCloseHonor");
  Main().CloseScene(ProjectScene::Honor());
}

REGISTER_COMPONENT(HonorPresenter);

}  // namespace Halvo
