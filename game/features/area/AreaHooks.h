#pragma once
#include "game/features/area/AreaSubPresenter.h"

namespace Halvo {

/// Functions that other scenes call: close-ups, locks and the harvest boost.
class AreaHooks final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  /// Returns whether events are still locked for this player.
  bool IsEventLock() const;
  void SymblZoomOutMotion(Vec3 addCameraPos, float addDuration);

 private:
  void AbundanceUpdate(const std::string& areaId);
};

}  // namespace Halvo
