#pragma once
#include "engine/data/Curve.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

#define HALVO_SECONDS(name) const float name = NamedSeconds(#name)
#define HALVO_CURVE(name) const Curve name = Curve::Named(#name)

/// Durations and curves that all screens share, from motion.xml.
class MotionParameter final : public QNKit::ComponentSingleton<MotionParameter> {
 public:
  void Initialize() {}

  HALVO_CURVE(Linear);
  HALVO_CURVE(DropCurveX);
  HALVO_CURVE(DropCurveY);
  HALVO_CURVE(DropItemScaleCurveX);
  HALVO_CURVE(DropItemScaleCurveY);
  HALVO_CURVE(DropFlyScaleCurve);
  HALVO_CURVE(DropFlyXCurve);
  HALVO_CURVE(DropFlyYFrontCurve);
  HALVO_SECONDS(UIShowDuration);
  HALVO_SECONDS(UIShowDelay);
  HALVO_CURVE(UIShowEase);
  HALVO_CURVE(UIShowGapEase);
  HALVO_CURVE(UIShowZoomEase);
  HALVO_SECONDS(UIHideDuration);
  HALVO_SECONDS(UIHideDelay);
  HALVO_CURVE(UIHideEase);
  HALVO_CURVE(UIArrowEase);
  HALVO_SECONDS(UIPanelShowDuration);
  HALVO_CURVE(UIPanelShowEase);
  HALVO_SECONDS(UIPanelTitleShowDalay);
  HALVO_SECONDS(UIPanelTitleShowDuration);
  HALVO_CURVE(UIPanelTitleShowEase);
  HALVO_CURVE(UIPanelShowBackEase);
  HALVO_CURVE(UIShopDedazavShowEase);
  HALVO_SECONDS(UIBtnOverDuration);
  HALVO_CURVE(UIBtnOverEase);
  HALVO_SECONDS(UIBtnOutDuration);
  HALVO_CURVE(UIBtnOutEase);
  HALVO_SECONDS(UIAreaDesignShowDuration);
  HALVO_CURVE(UIAreaDesignShowXEase);
  HALVO_CURVE(UIAreaDesignShowYEase);
  HALVO_CURVE(UIAreaDesignShowRotEase);
  HALVO_SECONDS(AreaShowDuration);
  HALVO_SECONDS(AreaShowDelay);
  HALVO_CURVE(AreaShowEase);
  HALVO_CURVE(AreaBtnDownEase);
  HALVO_CURVE(AreaBtnUpEase);
  HALVO_CURVE(AreaPopUpEase);
  HALVO_SECONDS(AreaPopUpDuration);
  HALVO_CURVE(MinizouJumpEase);
  HALVO_CURVE(MapScrollEventIcon);
  HALVO_CURVE(MapScrollBaseQuestIcon);
  HALVO_SECONDS(UIAreaListShowDuration);
  HALVO_CURVE(UIAreaListShowYEase);
  HALVO_SECONDS(UIAreaListHideDuration);
  HALVO_CURVE(UIAreaListHideYEase);
  HALVO_CURVE(UIAbundanceGaugeCurve);
  HALVO_SECONDS(UIBbsShowDuration);
  HALVO_CURVE(UIBbsShowEase);
  HALVO_SECONDS(UIBbsHideDuration);
  HALVO_CURVE(UIBbsHideEase);
};

#undef HALVO_SECONDS
#undef HALVO_CURVE

}  // namespace Halvo
