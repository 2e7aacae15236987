#include "game/framework/RootPresenter.h"

#include "engine/data/Resources.h"
#include "game/content/ContentLoader.h"

namespace Halvo {

RootPresenter::RootPresenter() = default;
RootPresenter::~RootPresenter() = default;

bool RootPresenter::IsExecutingMemCachePurge() const {
  return _contentLoader && _contentLoader->IsExecutingMemCachePurge();
}

void RootPresenter::CloseScene(const ProjectScene& scene) { Start(*this, CloseSceneAsync({scene.ToString()})); }

Task<> RootPresenter::CloseSceneAsync(std::vector<std::string> scenes) {
  co_await _scenes.Closes(std::move(scenes));
  Assets::Trim();
}

Task<> RootPresenter::CloseAllScenesBut(std::vector<std::string> staying) {
  co_await _scenes.CloseAllBut(std::move(staying));
  Assets::Trim();
}

void RootPresenter::SuperShortcut() {
  if (HasQuestTaskShortcut()) {
    Pipe(ProjectScene::Quest(), "SetQuestShortcutType", std::exchange(Model.QuestShortcutType, {}));
    Pipe(ProjectScene::Quest(), "OnTappedShortcutButton", std::exchange(Model.QuestTaskShortcutType, {}),
         std::exchange(Model.QuestTaskShortcutCode, {}), "");
  } else if (HasShortcut()) {
    Pipe(ProjectScene::Area(), "TryAreaNpcTap", std::exchange(Model.ShortcutType, {}));
  }
}

void RootPresenter::ClearSuperShortcut() {
  SetQuestTaskShortcut({}, {}, {});
  Model.ShortcutType.clear();
}

void RootPresenter::SetQuestTaskShortcut(const std::string& questType, const std::string& type,
                                         const std::string& code) {
  Model.QuestShortcutType = questType;
  Model.QuestTaskShortcutType = type;
  Model.QuestTaskShortcutCode = code;
}

bool RootPresenter::IsUnfinished() {
  const auto isUnfinished = [this](const std::string& scene) {
    return scene != SceneName() && ReciprocateScene({scene, "IsUnfinished"}).Or(false);
  };
  return std::ranges::any_of(_scenes.AllLoaded(), isUnfinished);
}

void RootPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("IsUnfinished", *this, &RootPresenter::IsUnfinished);
  methods.Add("GetSelfCode", *this, &RootPresenter::GetSelfCode);
  methods.Add("SetZovivuriId", Model, &MainModel::SetZovivuriId);
}

}  // namespace Halvo
