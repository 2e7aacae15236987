#include "game/features/garden/PositionControllerView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

std::array<PositionControllerView::Arrow, 6> PositionControllerView::Arrows() const {
  using May = AreaEditOperationRestriction;
  return {{{_plusXButton, 1, 0, 0, &May::PositiveX},
           {_minusXButton, -1, 0, 0, &May::NegativeX},
           {_plusYButton, 0, 1, 0, &May::PositiveY},
           {_minusYButton, 0, -1, 0, &May::NegativeY},
           {_plusZButton, 0, 0, 1, &May::PositiveZ},
           {_minusZButton, 0, 0, -1, &May::NegativeZ}}};
}

void PositionControllerView::Initialize() {
  for (auto& arrow : Arrows()) {
    arrow.Button->TakesDoubleClicks = true;
    arrow.Button->OnDown([this, arrow] {
      ResetRepeat();
      Step(arrow);
    });
    arrow.Button->OnUp([this] {
      ResetRepeat();
      _onPointUp();
    });
  }
  if (ViewConfiguration::IsNotch()) SetPosition(-32, 90);
}

// ---- Moving step by step

void PositionControllerView::ResetRepeat() {
  _repeat.Cancel();
  _repeatSpan = FIRST_SPAN;
  _moveZDistance = 1;
}

/// Moves or copies the piece, and then schedules the next step, since moving may have reset the repetition.
void PositionControllerView::Step(const Arrow& arrow) {
  if (!arrow.Button->Enabled()) return;
  if (_enableContinuousPutMode) RequestContinuousPutFurniture(arrow.X, arrow.Y);
  else RequestMoveFurniture(arrow.X, arrow.Y, arrow.Z * _moveZDistance);
  _repeat = After(*this, _repeatSpan, [this, arrow] { Step(arrow); });
  if (_enableContinuousPutMode) return;
  _repeatSpan = std::max(_repeatSpan / 2, SHORTEST_SPAN);
  _moveZDistance = std::min(_moveZDistance + 1, HIGHEST_STEP);
}

// ---- Enabled and visible arrows

void PositionControllerView::ApplyEditMovementRestriction(const AreaEditOperationRestriction& restriction) {
  _restriction = restriction;
  for (auto& arrow : Arrows()) arrow.Button->SetStatus(restriction.*arrow.Allowed);
  ResetRepeat();
}

void PositionControllerView::DisableContinuousPut() {
  for (auto& arrow : Arrows()) arrow.Button->Disable();
  ResetRepeat();
}

void PositionControllerView::SetMode(bool copies) {
  _enableContinuousPutMode = copies;
  ApplyEditMovementRestriction(_restriction);
}

void PositionControllerView::ShowArrows(bool vertical) {
  for (auto& arrow : Arrows()) {
    if ((arrow.Z != 0) == vertical) arrow.Button->ShowUIMotion();
    else arrow.Button->HideUIMotion(true);
  }
  ResetRepeat();
}

void PositionControllerView::HideUIMotion(bool doMotion) {
  for (auto& arrow : Arrows()) arrow.Button->HideUIMotion(doMotion);
  ResetRepeat();
}

REGISTER_COMPONENT(PositionControllerView);

}  // namespace Halvo
