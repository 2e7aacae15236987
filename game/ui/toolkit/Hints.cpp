#include "game/ui/toolkit/Hints.h"

#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

void Hints::Connect(YRBaseButton& button, IMainPresenter& main, std::string page, const CanvasId& canvas) {
  button.OnClick([&button, root = WeakRef<IMainPresenter>(main), page = std::move(page), canvas] {
    Glitter(button.Host(), canvas);
    Open(*root, page);
  });
}

void Hints::Open(IMainPresenter& main, const std::string& page) {
  constexpr float AFTER_THE_GLITTER = 0.24f;
  if (!page.empty()) main.PipeScene({ProjectScene::Faq(), "OpenManualPage", {page, AFTER_THE_GLITTER}}, true);
}

void Hints::Glitter(Node& button, const CanvasId& canvas, Vec3 offset) {
  Glitter(button, SceneCanvasManager::Instance().GetSortingOrder(canvas.Scene, canvas.Index), offset);
}

void Hints::Glitter(Node& button, int order, Vec3 offset) {
  const float scale = ViewConfiguration::EffectCanvasScale;
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order, &button, offset,
                                   {scale, scale});
}

}  // namespace Halvo
