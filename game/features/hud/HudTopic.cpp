#include "game/features/hud/HudTopic.h"

#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

static constexpr int BASE = int(SceneCanvas::GlobalUI::Base), FRONT = int(SceneCanvas::GlobalUI::Front);

void HudTopic::LockHud(float alpha) {
  SceneCanvasManager::Instance().LockScreen(ProjectScene::GlobalUI().ToString(), BASE, alpha);
}
void HudTopic::UnlockHud() { SceneCanvasManager::Instance().UnlockScreen(ProjectScene::GlobalUI().ToString(), BASE); }

bool HudTopic::StartLoading() const {
  const bool isFree = Reciprocate(ProjectScene::CommonUI(), "StandbyLoading").Or(false);
  if (isFree) Pipe(ProjectScene::CommonUI(), "StartLoading", true, 0.6f);
  return isFree;
}

void HudTopic::PlayGlitter(const BaseUIComponent& button, Vec3 offset) {
  const float scale = ViewConfiguration::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::GlobalUI().ToString(), FRONT);
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order, &button.Host(),
                                   offset, {scale, scale});
}

}  // namespace Halvo
