#include "game/features/garden/AreaUITopic.h"

#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void AreaUITopic::Initialize(AreaUIPresenter& tools, IMainPresenter& main, Ref<ITextureLoader> loader) {
  SceneTopic::Initialize(main, std::move(loader));
  _tools = tools;
}

AreaUIModel& AreaUITopic::Model() const { return _tools->Model(); }
AreaUIView& AreaUITopic::View() const { return _tools->View(); }

void AreaUITopic::OpenManual(Node& button, const std::string& page, int order) const {
  Hints::Glitter(button, order);
  OpenManual(page);
}

int AreaUITopic::HintOrder() {
  return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::InformationUI().ToString(),
                                                        int(SceneCanvas::InformationUI::Base));
}

void AreaUITopic::OpenManual(const std::string& page) const { Hints::Open(Main(), page); }

}  // namespace Halvo
