#include "game/features/fishing/water/FishingGroundView.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Ui.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using Canvas = SceneCanvas::Fishing;

void FishingGroundView::Initialize() {
  _tapArea->SetSize(ViewConfiguration::CanvasWidth(), ViewConfiguration::CanvasHeight());
}

void FishingGroundView::RestartPreparation() {
  constexpr Vec2 RULER{387.5f, 220};  // a quarter of the scenery's size in pixels
  for (auto* const layer : {&_backSkel, &_waterFrontSkel, &_avatarFrontSkel}) {
    if (*layer) (*layer)->Host().Destroy();
    *layer = nullptr;
  }
  _areaRulerImage->SetPosition(0, 0).SetSize(RULER.x, RULER.y);
}

Task<> FishingGroundView::Load(WeakRef<YRSkel>& layer, std::string code) {
  YRSkel* const loaded =
      co_await UIComponentFactory::Instance().CreateSkel("fishing", std::move(code), 1, 0, false, true);
  layer = loaded;
}

// ---- Setup

void FishingGroundView::SetupBackgroundSkel() { Setup(*_backSkel, int(Canvas::Base)); }
void FishingGroundView::SetupWaterFrontSkel() { Setup(*_waterFrontSkel, int(Canvas::FishFront)); }
void FishingGroundView::SetupAvatarFrontSkel() {
  Setup(*_avatarFrontSkel, int(Canvas::Front));
  _avatarFrontSkel->Host().SetPosition({0, 0, 1});  // behind the controls of the same canvas
}

void FishingGroundView::Setup(YRSkel& layer, int canvas) {
  constexpr float SIZE = 50;
  layer.Skeleton().Host().SetScale({SIZE, SIZE});
  layer.AddTo(*this);
  layer.SetSortingOrder(ProjectScene::Fishing(), canvas);
  layer.ClearTrack(0);
}

void FishingGroundView::UpdateScale(float scale) {
  for (auto& layer : {_backSkel, _waterFrontSkel, _avatarFrontSkel}) {
    layer->Host().SetScale(layer->Host().Scale() * scale);
  }
}

void FishingGroundView::StartAnimation() {
  for (auto& layer : {_backSkel, _waterFrontSkel, _avatarFrontSkel}) layer->Skeleton().Play(0, "waiting_0", true);
}

void FishingGroundView::OnDown(const Pointer& pointer) {
  AreaTouchSurface::OnDown(pointer);
  PointerClick(Ui::FromScreen(Host(), pointer.Position));
}

// ---- Layer behind windows

void FishingFrontUILayer::Show(bool isGradient) {
  _background->Host().SetActive(isGradient);
  BaseUIComponent::Show();
}

REGISTER_COMPONENT(FishingGroundView);
REGISTER_COMPONENT(FishingFrontUILayer);

}  // namespace Halvo
