#include "game/features/hud/GlobalUIView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static float ShowSeconds() { return MotionParameter::Instance().UIShowDuration + ViewConfiguration::NotchAddDuration; }

void GlobalUIView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  MainMenu->Initialize();
  TrMenu->Initialize();
}

void GlobalUIView::ShowUIMotion(bool isAreaEnter) {
  if (!IsActive) ShowCanvas();
  const auto& motion = MotionParameter::Instance();
  const float top = isAreaEnter ? motion.UIShowDelay + 0.3f : motion.UIHideDuration + 0.1f;
  const float menu = isAreaEnter ? top + 0.1f : top + 0.06f;
  TrMenu->ShowTRMenuMotion(top, ShowSeconds(), motion.UIShowGapEase);
  MainMenu->ShowMenuMotion(menu, ShowSeconds() + 0.08f, motion.UIShowGapEase);
}

void GlobalUIView::HideUIMotion(bool isHideTRMenuUI) {
  const auto& motion = MotionParameter::Instance();
  MainMenu->HideMenuMotion();
  if (isHideTRMenuUI) TrMenu->HideTRMenuMotion(motion.UIHideDuration + 0.1f, motion.UIHideEase);
}

void GlobalUIView::ShowTRMenuMotion() {
  TrMenu->ShowTRMenuMotion(0, ShowSeconds(), MotionParameter::Instance().UIShowGapEase);
}

REGISTER_COMPONENT(GlobalUIView);

}  // namespace Halvo
