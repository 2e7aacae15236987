#include "game/features/hud/HudTopic.h"

#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

static constexpr int BASE = int(SceneCanvas::GlobalUI::Base);

void HudTopic::LockHud() { SceneCanvasManager::Instance().LockScreen(ProjectScene::GlobalUI().ToString(), BASE, 0.5f); }
void HudTopic::UnlockHud() { SceneCanvasManager::Instance().UnlockScreen(ProjectScene::GlobalUI().ToString(), BASE); }

}  // namespace Halvo
