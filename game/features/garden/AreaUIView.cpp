#include "game/features/garden/AreaUIView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- Effect on the tapped ground

void DestinationEffectView::Show() {
  constexpr float SECONDS = 0.4f;
  const float width = Width(), height = Height();
  _fill->SetSize(width / 4, height / 4);
  _fill->SetPosition((width - width / 4) / 2, (height - height / 4) / -2);
  _frame->SetSize(0, 0);
  _frame->SetPosition(width / 2, height / -2);
  for (auto& part : {_fill, _frame}) part->SetColor(0xFFFFFF, 1);
  BaseUIComponent::Show();
  _fill->Resize(width, height, {}, SECONDS, Ease::OutCirc);
  _fill->Move(0, 0, 0, {}, SECONDS, Ease::OutCirc);
  _fill->HideGradually([this] { Hide(); }, SECONDS, Ease::InCirc, SECONDS - 0.02f);
  _frame->Resize(width * 2, height * 2, {}, SECONDS, Ease::OutCirc);
  _frame->Move(width / -2, height / 2, 0, {}, SECONDS, Ease::OutCirc);
  _frame->HideGradually({}, SECONDS, Ease::InCirc, SECONDS - 0.2f);
}

void AreaUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  const WeakRef<ITextureLoader> loader = UITextureLoader();
  _willPlantBalloon->Host().ToBack();
  _selectedPlantInfoBalloon->Host().ToBack();
  _otherAreaMenu->Initialize();
  _gardeningMenu->Initialize();
  _gardeningUI->Initialize();
  _gardeningUI->SelectedItemCount().Initialize();
  _plantList->Initialize(loader);
  _willPlantBalloon->Initialize(loader);
  _selectedPlantInfoBalloon->Initialize(loader);
  _usableItemsView->Initialize(loader);
  _usableItemsView->HideUIMotion(false);
  _multipleTimeView->Initialize(loader);
  HideMultipleTimeView(false);
  _multipleTimeWindow->Initialize(loader);
  _multipleTimeWindow->Hide();
  const int base = int(SceneCanvas::AreaUI::Base);
  AddCanvas(base, _gardeningMenu->BasketView(), true);
  AddCanvas(base, _gardeningMenu->ItemDropCountView(), true);
}

void AreaUIView::SetMode(SelectMode mode, std::shared_ptr<UserItemData> useItemData) {
  if (mode == SelectMode::Water || mode == SelectMode::Harvest) _usableItemsView->ShowUIMotion();
  else _usableItemsView->HideUIMotion(true);
  _gardeningUI->SetMode(mode, std::move(useItemData));
}

// ---- Bonus time

void AreaUIView::ShowMultipleTimeView(bool isAreaEnter, bool isShowingHeaderAlert, bool animation) {
  if (!_multipleTimeView->NeedsShow()) return;
  const auto& motion = MotionParameter::Instance();
  const float delay = isAreaEnter ? motion.UIShowDelay + 0.2f : motion.UIHideDuration + 0.1f;
  const float y = isShowingHeaderAlert ? -25 : -2;
  Node& node = _multipleTimeView->Host();
  Motion::Cancel(node);
  if (animation) Motion::MoveY(node, y, motion.UIShowDuration).With(motion.UIShowGapEase).Delay(delay);
  else _multipleTimeView->SetPosition(_multipleTimeView->X(), y);
}

void AreaUIView::HideMultipleTimeView(bool animation) {
  const auto& motion = MotionParameter::Instance();
  constexpr float HIDDEN_Y = 80;
  Node& node = _multipleTimeView->Host();
  Motion::Cancel(node);
  if (animation) Motion::MoveY(node, HIDDEN_Y, motion.UIHideDuration).With(motion.UIHideEase);
  else _multipleTimeView->SetPosition(_multipleTimeView->X(), HIDDEN_Y);
}

// ---- Bars above and below films

void AreaUIView::PlaceScreenMargins(float offset) {
  _screenMarginPosY = offset;
  _topScreenMargin->SetPosition(0, offset);
  _bottomScreenMargin->SetPosition(0, -offset);
}

void AreaUIView::MoveScreenMargins(float to) {
  _cinema.Cancel();
  _cinema = Motion::Number(*this, _screenMarginPosY, to, 1, [this](float y) {
              PlaceScreenMargins(y);
            }).With(Ease::InOutCubic);
}

void AreaUIView::ShowScreenUIMotion() {
  _showCinemaScreen = true;
  PlaceScreenMargins(20);
  MoveScreenMargins(0);
}

void AreaUIView::HideScreenUIMotion(bool doMotion) {
  if (!std::exchange(_showCinemaScreen, false)) return;
  _cinema.Cancel();
  doMotion ? MoveScreenMargins(20) : PlaceScreenMargins(20);
}

REGISTER_COMPONENT(DestinationEffectView);
REGISTER_COMPONENT(AreaUIView);

}  // namespace Halvo
