#include "game/features/garden/AreaUISubPresenter.h"

#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void AreaUISubPresenter::Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  SubPresenter::Initialize(main, std::move(loader));
  _tools = tools;
}

AreaUIModel& AreaUISubPresenter::Model() const { return _tools->Model(); }
AreaUIView& AreaUISubPresenter::View() const { return _tools->View(); }

void AreaUISubPresenter::OpenManual(Node& button, const std::string& page, int order) const {
  Hints::Glitter(button, order);
  OpenManual(page);
}

int AreaUISubPresenter::HintSortingOrder() {
  return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::InformationUI().ToString(),
                                                        int(SceneCanvas::InformationUI::Base));
}

void AreaUISubPresenter::OpenManual(const std::string& page) const { Hints::Open(Main(), page); }

}  // namespace Halvo
