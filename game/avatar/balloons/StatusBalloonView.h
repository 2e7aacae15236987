#pragma once
#include "game/avatar/balloons/FloatingBalloon.h"
#include "game/core/names/AreaAvatarStatus.h"

namespace Halvo {

/// Icon above players who are busy with a menu or another screen.
class StatusBalloonView final : public FloatingBalloon {
 public:
  /// Sets the icon. Returns false if this status has none.
  bool UpdateStatus(AreaAvatarStatus status);
  void UpdatePosition(Vec3 localPosition, Vec2 localScale) override;
  void SetSortingOrder(int order) override { Group().Order = order + 1; }

  void Describe(auto& field) {
    FloatingBalloon::Describe(field);
    FIELDS(field, _icon, _editArea, _dressup, _map, _loading, _shop, _gacha, _otherUI, _quiet);
  }

 private:
  WeakRef<SpriteRenderer> _icon;
  SpriteRef _editArea, _dressup, _map, _loading, _shop, _gacha, _otherUI, _quiet;
};

}  // namespace Halvo
