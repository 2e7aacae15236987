#pragma once
#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

/// Plays an effect over a quest panel. `place`: offset from the middle of `anchor`.
inline void PlayQuestEffect(EffectType type, Node& anchor, Vec2 place,
                            SceneCanvas::Quest canvas = SceneCanvas::Quest::Base,
                            const char* layer = SortingLayerDefine::FrontUI) {
  const float scale = ViewConfiguration::EffectCanvasScale;
  YREffectManager::Instance().Play(type, layer, SceneCanvasManager::Instance().GetSortingOrder("Quest", int(canvas)),
                                   &anchor, {place, 0}, Vec2{scale, scale});
}

}  // namespace Halvo
