#include "game/features/quest/QuestClearDecorationView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static Vec2 Above() { return {ViewConfiguration::CanvasWidth() / 2, ViewConfiguration::CanvasHeight()}; }
static Vec2 InView() { return {ViewConfiguration::CanvasWidth() / 2, -30}; }

void QuestClearDecorationView::Initialize() {
  _clearLabel = UIComponentFactory::Instance().CreateSkel("questclear", 1, 0, 0, false);
  _clearLabel->SetAnchor({0, 1}, {0, 1});
  _clearLabel->SetSortingOrder(ProjectScene::Quest(), int(SceneCanvas::Quest::Clear));
  _clearLabel->AddTo(*this);
  _clearLabel->SetSkin("step");
  HideUIMotion(false);
}

void QuestClearDecorationView::MoveCorners(bool isIn, float seconds) {
  const std::pair<YRElasticImage*, Vec2> corners[]{
      {_decoTopLeft.Get(), {-264.5f, 100}},
      {_decoTopRight.Get(), {264.5f, 100}},
      {_decoBottomLeft.Get(), {-186, -100}},
      {_decoBottomRight.Get(), {186, -100}},
  };
  for (auto& [corner, parked] : corners) {
    const Vec2 place = isIn ? Vec2() : parked;
    if (seconds > 0) corner->Move(place.x, place.y, 0, {}, seconds, isIn ? Ease::OutCubic : Ease::InCubic);
    else corner->SetPosition(place);
  }
}

void QuestClearDecorationView::Park() {
  _clearLabel->SetPosition(Above());
  _clearLabel->SetAnimation("ready", false);
  Hide();
}

void QuestClearDecorationView::ShowUIMotion(bool isAll, bool isEvent) {
  _hide.Cancel();
  _isAll = isAll;
  Show();
  if (isAll) MoveCorners(true, 0.45f);
  _clearLabel->SetSkin(!isAll ? "step" : isEvent ? "event_comp" : "comp");
  _clearLabel->SetPosition(Above());
  _show = After(*this, 0.3, [this] { _clearLabel->SetAnimation("show", false); });
  _drop = After(*this, 0.31, [this] { _clearLabel->SetPosition(InView()); });
}

void QuestClearDecorationView::HideUIMotion(bool doMotion) {
  _show.Cancel();
  _drop.Cancel();
  if (!doMotion) {
    MoveCorners(false, 0);
    return Park();
  }
  if (_isAll) MoveCorners(false, 0.45f);
  _hide = After(*this, 1, [this] { Park(); });
}

REGISTER_COMPONENT(QuestClearDecorationView);

}  // namespace Halvo
