#include "game/features/garden/OtherAreaMenuView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/Kinds.h"
#include "game/features/garden/GardeningMenuView.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

using View = ViewConfiguration;

static constexpr float LOW = 35;  // clear of the fields

YRRichButton& OtherAreaMenuView::MakeButton(std::string_view key, float x) {
  YRRichButton& button = GardeningMenuView::CreateSkelButton(key);
  button.AddTo(*_container);
  button.SetAnchor({1, 0}, {1, 0}).SetPivot({0.5f, 0.5f}).SetPosition(x, LOW);
  button.FrontSkel()->ClearTrack(0);
  button.FrontSkel()->SetAnimation("show", false, "waiting_0");
  return button;
}

void OtherAreaMenuView::Initialize() {
  _container->SetSize(0, 0);
  // Where the button stood that ends helping: nobody is to go home with one touch too many.
  _helpButton = MakeButton("gardenmenu_help", -62);
  _backHomeButton = MakeButton("gardenmenu_home", -137);
  HideUIMotion(false);
}

void OtherAreaMenuView::ShowUIMotion(bool isAreaEnter, bool isGarden) {
  const auto& motion = MotionParameter::Instance();
  _helpButton->Host().SetActive(isGarden);  // elsewhere nothing grows that could be helped
  _backHomeButton->SetPosition(isGarden ? -137 : -62, LOW);
  Motion::Kill(_container->Host());
  Show();
  const float seconds = motion.UIShowDuration + View::NotchAddDuration + (isAreaEnter ? 0.08f : 0);
  const float delay = (isAreaEnter ? motion.UIShowDelay + 0.3f : motion.UIHideDuration) + 0.19f;
  Motion::MoveX(_container->Host(), View::IsNotch() ? View::SafeAreaFeelingRight() : 0, seconds)
      .With(motion.UIShowGapEase)
      .Delay(delay);
}

void OtherAreaMenuView::MakeRoom(bool isMenuOpen) {
  constexpr float MENU_AND_BOTH = 615, HIGH = 92;  // beside the purse, which would cover it
  const bool isInTheWay = isMenuOpen && _helpButton->Host().Active() && View::CanvasWidth() < MENU_AND_BOTH;
  _backHomeButton->SetPosition(_backHomeButton->X(), isInTheWay ? HIGH : LOW);
}

void OtherAreaMenuView::HideUIMotion(bool doMotion) {
  const auto& motion = MotionParameter::Instance();
  const float x = 168 + (View::IsNotch() ? View::SafeAreaRight() : 0);
  Motion::Kill(_container->Host());
  if (doMotion) Motion::MoveX(_container->Host(), x, motion.UIHideDuration - 0.04f).With(motion.UIHideEase);
  else _container->SetPosition(x, 0);
}

LAYOUT_KIND(OtherAreaMenuView);

}  // namespace Halvo
