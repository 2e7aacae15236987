#include "game/features/quest/RankingButton.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/quest/QuestEffects.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

RankingButton& RankingButton::Initialize() {
  YRBaseButton::Initialize();
  if (BaseLabel) BaseLabel->MeshTextCharacterSpacing(-3.79f);
  return *this;
}

void RankingButton::PlaySelectEffect(bool isSelect, bool isEffect) {
  constexpr float LARGE = 1.1f, FADE_IN = 0.16f, OUT = 0.26f;
  const auto& motion = MotionParameter::Instance();
  auto& frame = _selectFrameImage->ImageComponent();
  _selectFrameImage->Show();
  Motion::Cancel(frame);
  Motion::Cancel(Host());
  if (isSelect) {
    Motion::Fade(frame, 1, FADE_IN);
    Host().SetScale({1, 1});
    Motion::Scale(Host(), {LARGE, LARGE}, motion.UIBtnOverDuration).With(motion.UIBtnOverEase);
  } else {
    _selectFrameImage->SetColor(0xFFFFFF);
    Motion::Fade(frame, 0, OUT);
    Host().SetScale({LARGE, LARGE});
    Motion::Scale(Host(), {1, 1}, OUT).With(motion.UIBtnOutEase);
  }
  if (isEffect) PlayQuestEffect(EffectType::CommonGlitterbutton, Host(), {});
}

REGISTER_COMPONENT(RankingButton);

}  // namespace Halvo
