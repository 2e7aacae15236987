#include "game/features/garden/OtherAreaMenuView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/garden/GardeningMenuView.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

YRRichButton& OtherAreaMenuView::MakeButton(std::string_view key, float x) {
  YRRichButton& button = GardeningMenuView::CreateSkelButton(key);
  button.AddTo(*_container);
  button.SetAnchor({1, 0}, {1, 0}).SetPivot({0.5f, 0.5f}).SetPosition(x, 35);
  button.FrontSkel()->ClearTrack(0);
  button.FrontSkel()->SetAnimation("show", false, "waiting_0");
  return button;
}

void OtherAreaMenuView::Initialize() {
  _container->SetSize(0, 0);
  _backHomeButton = MakeButton("gardenmenu_home", -43.5f);
  _helpButton = MakeButton("gardenmenu_help", -95.5f);
  HideUIMotion(false);
}

void OtherAreaMenuView::ShowUIMotion(bool isAreaEnter, bool isGarden) {
  const auto& motion = MotionParameter::Instance();
  _helpButton->Host().SetActive(isGarden);  // only gardens have plants
  Motion::Cancel(_container->Host());
  Show();
  const float seconds = motion.UIShowDuration + View::NotchAddDuration + (isAreaEnter ? 0.08f : 0);
  const float delay = (isAreaEnter ? motion.UIShowDelay + 0.3f : motion.UIHideDuration) + 0.19f;
  Motion::MoveX(_container->Host(), View::IsNotch() ? View::SafeAreaFeelingRight() : 0, seconds)
      .With(motion.UIShowGapEase)
      .Delay(delay);
}

void OtherAreaMenuView::HideUIMotion(bool doMotion) {
  const auto& motion = MotionParameter::Instance();
  const float x = 126 + (View::IsNotch() ? View::SafeAreaRight() : 0);
  Motion::Cancel(_container->Host());
  if (doMotion) Motion::MoveX(_container->Host(), x, motion.UIHideDuration - 0.04f).With(motion.UIHideEase);
  else _container->SetPosition(x, 0);
}

REGISTER_COMPONENT(OtherAreaMenuView);

}  // namespace Halvo
