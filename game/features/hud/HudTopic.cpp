#include "game/features/hud/HudTopic.h"

#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

static constexpr int BASE = int(SceneCanvas::GlobalUI::Base);

void HudTopic::LockHud(float alpha) {
  SceneCanvasManager::Instance().LockScreen(ProjectScene::GlobalUI().ToString(), BASE, alpha);
}
void HudTopic::UnlockHud() { SceneCanvasManager::Instance().UnlockScreen(ProjectScene::GlobalUI().ToString(), BASE); }

void HudTopic::PlayGlitter(const BaseUIComponent& button, Vec3 offset) {
  Hints::Glitter(button.Host(), SceneCanvas::GlobalUI::Front, offset);
}

}  // namespace Halvo
