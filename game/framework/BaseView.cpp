#include "game/framework/BaseView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SharedCamera.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void BaseView::OnStart() {
  if (_systemBaseCanvas) SetCanvasSize();
}

void BaseView::Initialize(const std::string& sceneName) {
  _sceneName = sceneName;
  if (sceneName == ProjectScene::Main().ToString()) UICamera::Set(_camera);
  else _camera = UICamera::Get();
  IsActive = true;

  auto& order = SceneCanvasManager::Instance();
  order.ManageSortingOrder(sceneName);
  for (auto& canvas : _canvasList) {
    canvas->Initialize();
    canvas->Canvas().SourceCamera = _camera;
    canvas->Canvas().SortingLayer = SortingLayerDefine::BaseUI;
    order.SetSortingOrder(sceneName, canvas->Canvas());
  }
  if (ITextureLoader::CreateForView) _uiTextureLoader = ITextureLoader::CreateForView();
}

void BaseView::SetCanvasSize() {
  Canvas& canvas = *_systemBaseCanvas;
  canvas.SetReference(ViewConfiguration::BaseReferenceResolution +
                      Vec2{ViewConfiguration::SafeAreaLeft() + ViewConfiguration::SafeAreaRight(),
                           ViewConfiguration::SafeAreaTop() + ViewConfiguration::SafeAreaBottom()});
  ViewConfiguration::CanvasSize = canvas.Host().Rectangle().Size();
  ViewConfiguration::CanvasScale = canvas.Host().Scale();
  ViewConfiguration::EffectCanvasScale = 1 / (canvas.Host().Scale().x * 0.01f);
}

void BaseView::AdjustSafeArea() {
  for (auto& canvas : _canvasList) canvas->AdjustSafeArea();
}

void BaseView::AddCanvas(int index, BaseUIComponent& child, bool toSafeArea) {
  const YRCanvas& canvas = GetCanvas(index);
  if (toSafeArea) child.AddTo(canvas.SafeAreaContainer());
  else child.AddTo(canvas.Canvas());
}

void BaseView::SetCanvasesActive(bool on) {
  IsActive = on;
  for (auto& canvas : _canvasList) {
    if (!canvas) continue;
    canvas->Canvas().Host().SetActive(on);
    canvas->SafeAreaContainer().Host().SetActive(on);
  }
}

REGISTER_COMPONENT(BaseView);

}  // namespace Halvo
