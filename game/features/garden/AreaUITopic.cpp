#include "game/features/garden/AreaUITopic.h"

#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

void AreaUITopic::Initialize(AreaUIPresenter& tools, IMainPresenter& main, Ref<ITextureLoader> loader) {
  SceneTopic::Initialize(main, std::move(loader));
  _tools = tools;
}

AreaUIModel& AreaUITopic::Model() const { return _tools->Model(); }
AreaUIView& AreaUITopic::View() const { return _tools->View(); }

void AreaUITopic::OpenManual(Node& button, const std::string& page, int order) const {
  const float scale = ViewConfiguration::EffectCanvasScale;
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order, &button,
                                   {-7, 10, 0}, {scale, scale});
  OpenManual(page);
}

int AreaUITopic::HintOrder() {
  return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::InformationUI().ToString(),
                                                        int(SceneCanvas::InformationUI::Base));
}

void AreaUITopic::OpenManual(const std::string& page) const {
  if (page.empty()) return;
  PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", page, 0.24f);
}

}  // namespace Halvo
