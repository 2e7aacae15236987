#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Closes the panels at the left side of the garden: quests, notices, harvest boost and board, except for `opening`.
/// `resetsMode`: the garden returns to its normal tools.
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

/// Closes the panels at the lower edge and the recipe books.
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

inline void CloseAllPanels(IMainPresenter& main) {
  CloseGardenPanels(main, true, true);
  ClosePulledUpPanels(main, true, true);
}

}  // namespace Halvo
