#pragma once
#include "game/area/model/AreaEditOperationRestriction.h"
#include "game/features/garden/EditButtons.h"

namespace Halvo {

/// Arrow buttons that move the held piece, or place copies beside it. While pressed they repeat with growing speed.
class PositionControllerView final : public BaseUIComponent {
 public:
  Callback<void(int x, int y, int z)> RequestMoveFurniture;
  Callback<void(int x, int y)> RequestContinuousPutFurniture;

  void Initialize();
  void SetOnPointUp(Callback<void()> onUp) { _onPointUp = std::move(onUp); }
  void ApplyEditMovementRestriction(const AreaEditOperationRestriction& restriction);
  /// Disables the arrows until another piece is held.
  void DisableContinuousPut();
  void SetContinuousPutMode() { SetMode(true); }
  void SetMoveMode() { SetMode(false); }
  void ShowHorizontalController() { ShowArrows(false); }
  void ShowVerticalController() { ShowArrows(true); }
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _plusXButton, _minusXButton, _plusYButton, _minusYButton, _plusZButton, _minusZButton);
  }

 private:
  struct Arrow {
    WeakRef<EditModeButton> Button;
    int X, Y, Z;
    bool AreaEditOperationRestriction::*Allowed;
  };
  std::array<Arrow, 6> Arrows() const;
  void ShowArrows(bool vertical);
  void SetMode(bool copies);
  void Step(const Arrow& arrow);
  void ResetRepeat();

  static constexpr float FIRST_SPAN = 0.2f, SHORTEST_SPAN = 0.04f;  // seconds between two steps
  static constexpr int HIGHEST_STEP = 15;

  WeakRef<EditModeButton> _plusXButton, _minusXButton, _plusYButton, _minusYButton, _plusZButton, _minusZButton;
  Callback<void()> _onPointUp;
  AreaEditOperationRestriction _restriction;
  bool _enableContinuousPutMode = false;
  float _repeatSpan = FIRST_SPAN;
  int _moveZDistance = 1;
  ScopedSubscription _repeat;
};

}  // namespace Halvo
