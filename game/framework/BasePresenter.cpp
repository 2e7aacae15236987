#include "game/framework/BasePresenter.h"

#include "game/core/services/AppLogger.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

void BasePresenter::OnStart() {
  const std::string type = TypeName(typeid(*this));
  AppLogger::Instance().Debug(type.substr(type.rfind('.') + 1), " Start");
  auto* root = dynamic_cast<IMainPresenter*>(this);
  if (!root) root = World::FindComponent<IMainPresenter>();
  if (!root) root = &Host().Add<MainPresenterMock>();  // the scene runs without the rest of the game
  root->OnStartPresenter(WeakRef<IPresenter>(this));
}

IMainPresenter& BasePresenter::Main() const {
  if (!_mainPresenter) throw std::logic_error(SceneName() + " calls other scenes before it is registered");
  return *_mainPresenter;
}

void BasePresenter::SetWaitCommand(std::string waitCommandCode, OrderedMap<CallValue> param) {
  _waitCommand = std::move(waitCommandCode);
  _waitCommandParam = std::move(param);
  _hasWaitCommand = true;
}

void BasePresenter::LockLocalScreen(int canvasIndex, float alpha, bool fixedAlpha) {
  SceneCanvasManager::Instance().LockScreen(SceneName(), canvasIndex, alpha, fixedAlpha);
}

void BasePresenter::UnlockLocalScreen(int canvasIndex) {
  SceneCanvasManager::Instance().UnlockScreen(SceneName(), canvasIndex);
}

void BasePresenter::LockLocalFadeScreen(int canvasIndex, float duration, float fromAlpha, float toAlpha, float delay,
                                        Callback<void()> complete) {
  SceneCanvasManager::Instance().LockFadeScreen(SceneName(), canvasIndex, duration, fromAlpha, toAlpha, delay,
                                                std::move(complete));
}

void BasePresenter::UnlockLocalFadeScreen(int canvasIndex, bool isImmediate, Callback<void()> complete) {
  SceneCanvasManager::Instance().UnlockFadeScreen(SceneName(), canvasIndex, isImmediate, std::move(complete));
}

void BasePresenter::Publish(MethodTable& methods) {
  methods.Add("IsOpen", *this, &BasePresenter::IsOpen);
  methods.Add("AskAnew", [] {});  // called for all scenes; those with data from the server override it
  // Scenes with unsaved data, such as payments or edits, override this method, so that no restart interrupts them.
  methods.Add("IsUnfinished", [] { return false; });
  methods.Add("SetWaitCommand", *this, &BasePresenter::SetWaitCommand);
  methods.Add("WaitToRequest", *this, &BasePresenter::WaitToRequest);
  methods.Add("HasWaitRequest", *this, &BasePresenter::HasWaitRequest);
  methods.Add("AdjustSafeArea", *this, &BasePresenter::AdjustSafeArea);
  methods.Add("LockLocalScreen", *this, &BasePresenter::LockLocalScreen);
  methods.Add("LockLocalScreen",
              [this] { SceneCanvasManager::Instance().LockScreen(ProjectScene::Parse(SceneName()), 0, false); });
  methods.Add("UnlockLocalScreen", *this, &BasePresenter::UnlockLocalScreen);
  methods.Add("UnlockLocalScreen", [this] { SceneCanvasManager::Instance().UnlockScreen(SceneName()); });
  methods.Add("LockLocalFadeScreen", *this, &BasePresenter::LockLocalFadeScreen);
  methods.Add("UnlockLocalFadeScreen", *this, &BasePresenter::UnlockLocalFadeScreen);
}

}  // namespace Halvo
