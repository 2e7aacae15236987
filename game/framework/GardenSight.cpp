#include "game/framework/GardenSight.h"

#include "engine/render/Window.h"
#include "engine/ui/Input.h"
#include "engine/ui/Ui.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

bool GardenSight::IsSeen(IMainPresenter& main, std::string_view own) {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const bool isElsewhere = mode == SelectMode::HideUI || mode == SelectMode::Camera || IsFurnishing(mode);
  if (isElsewhere || Input::Focus()) return false;
  const auto answers = [&main](const ProjectScene& scene, MethodName question, bool otherwise) {
    return main.ReciprocateScene({scene, std::move(question)}).Or(otherwise);
  };
  return answers(ProjectScene::Area(), "IsEndAreaEnterProcess", true) &&
         !answers(ProjectScene::Area(), "IsPlayingFilm", false) &&
         !answers(ProjectScene::CommonUI(), "IsActiveLoading", false) && Cover(own).empty();
}

bool GardenSight::IsFree(IMainPresenter& main, std::string_view own) {
  return !main.ReciprocateScene({ProjectScene::Quest(), "IsPlayingQuestClearAnimation"}).Or(false) && IsSeen(main, own);
}

bool GardenSight::IsIdle(IMainPresenter& main) {
  return ModeUtility::CurrentAreaMode == SelectMode::Normal && IsFree(main);
}

std::string_view GardenSight::Cover(std::string_view own) {
  constexpr std::string_view GARDEN[]{"Area", "AreaUI", "GlobalUI", "InformationUI"};
  const auto& locks = SceneCanvasManager::Instance();
  const auto locked = std::ranges::find_if(GARDEN, [&](auto scene) { return scene != own && locks.IsLocked(scene); });
  if (locked != std::end(GARDEN)) return *locked;
  for (const Node* const touched : Ui::GraphicsAt(Screen::Size() / 2)) {
    const std::string& scene = touched->GetScene().Name;
    if (scene != own) return std::ranges::find(GARDEN, scene) == std::end(GARDEN) ? scene : std::string_view();
  }
  return {};
}

}  // namespace Halvo
