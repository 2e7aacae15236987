#pragma once
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// "Clear" label that drops in from above. At the end of a series, flowers also slide in from the four corners.
class QuestClearDecorationView final : public BaseUIComponent {
 public:
  void Initialize();
  void ShowUIMotion(bool isAll, bool isEvent);
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _decoTopLeft, _decoTopRight, _decoBottomLeft, _decoBottomRight);
  }

 private:
  void MoveCorners(bool isIn, float seconds);
  void Park();

  WeakRef<YRElasticImage> _decoTopLeft, _decoTopRight, _decoBottomLeft, _decoBottomRight;
  WeakRef<YRSkel> _clearLabel;
  bool _isAll = false;
  ScopedSubscription _show, _drop, _hide;
};

}  // namespace Halvo
