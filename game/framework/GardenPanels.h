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

/// Closes what is pulled up from the lower edge, and the books of recipes.
inline void ClosePulledUpPanels(IMainPresenter& main, bool doMotion, bool resetsMode) {
  const auto tell = [&](const ProjectScene& scene, MethodName method, auto... with) {
    main.PipeScene({scene, method, PipeCommand::List(with...)}, false);
  };
  tell(ProjectScene::CookingBook(), "CheckOpenToClose");
  tell(ProjectScene::CraftBook(), "CheckOpenToClose");
  for (auto* scene : {&ProjectScene::Pocket(), &ProjectScene::Skinset(), &ProjectScene::FarmAnimal()}) {
    tell(*scene, "HideUIMotion", doMotion, resetsMode, true);
  }
  tell(ProjectScene::Friends(), "OnEndShowFriendsList", false);
}

}  // namespace Halvo
