#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Closes what may lie open over the garden's left side: quests, notices, harvest time and board, but not the scene
/// that is opening itself. If it resets the mode, the player gets the usual tools back.
inline void CloseGardenPanels(IMainPresenter& main, bool doMotion, bool resetsMode,
                              const ProjectScene* opening = nullptr) {
  const auto close = [&](const ProjectScene& scene, MethodName method) {
    if (&scene != opening) main.PipeScene({scene, method, PipeCommand::List(doMotion, resetsMode)}, false);
  };
  close(ProjectScene::Quest(), "CloseQuestView");
  close(ProjectScene::Apprise(), "CloseView");
  close(ProjectScene::Abundance(), "CloseAbundance");
  close(ProjectScene::Bbs(), "CloseBbs");
}

}  // namespace Halvo
