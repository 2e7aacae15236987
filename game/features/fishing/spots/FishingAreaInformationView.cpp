#include "game/features/fishing/spots/FishingAreaInformationView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

static constexpr float LOW = 186, HIGH = 192;  // y positions of the balloon, hidden and shown

void FishingAreaInformationView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  UnlockConditionCanvasGroup().Alpha = 0;
  _unlockConditionBalloon->SetPosition(0, LOW);
  _lockLayer->OnTappedHandler = [this] { ShowUnlockConditionBalloon(0); };
}

void FishingAreaInformationView::UpdateData(const FishingAreaData& spot) {
  FishingPictures::LoadTitle(*_titleImage, spot.Code, _textureLoader);
  const std::string picture = "fishing_area_thumb_" + FishingPictures::SpotNumber(spot.Code);
  const float alpha = spot.IsLocked ? 0.7f : 1;
  Pictures::Show(*_areaImage, {URLConfiguration::GetFishingImageURL("area/thumb", picture)}, _textureLoader,
                 [this, alpha] { _areaImage->SetColor(0xFFFFFF, alpha); });

  SetVisible(*_unlockConditionBalloon, !spot.Conditions.empty());
  if (!spot.Conditions.empty()) _unlockConditionText->SetText(spot.Conditions.front()->Description);
  SetVisible(*_lockLayer, spot.IsLocked);
  spot.IsLocked ? _submitButton->Disable() : _submitButton->Enable();

  if (!spot.Rewards.empty()) _thumbnail->LoadItem(*spot.Rewards.front(), _textureLoader);
  SetVisible(*_limitedRewardIcon, spot.IsLimitedReward);
  ShowTerm(spot.Term.get());
  _fishInfoButton->SetImage(spot.IsLimitedFish ? _specialFishButton : _fishButton);
  _fishInfoButton->SetText(spot.IsLimitedFish ? "限定お魚" : "お魚");
  SetVisible(*_useChumIcon, spot.IsInUseChum);
  SetVisible(*_newIcon, spot.IsNew);
}

/// Shows the countdown of a limited spot, whose background has a ribbon that overlaps the panel's edges.
void FishingAreaInformationView::ShowTerm(const TermData* term) {
  const bool isLimited = term && term->End > 0;
  SetVisible(*_timeBar, isLimited);
  if (isLimited) _timeBar->UpdateData(*term);
  _background->SetImage(isLimited ? _backgroundLimited : _backgroundBase);
  _background->SetOffsetMin(isLimited ? -22 : 0, 0).SetOffsetMax(0, isLimited ? 15 : 0);
}

void FishingAreaInformationView::ShowUnlockConditionBalloon(float delay) {
  constexpr float SECONDS = 0.34f, STAYS = 3;
  if (!_lockLayer->IsActive()) return;
  GraphicGroup& group = UnlockConditionCanvasGroup();
  Node& balloon = _unlockConditionBalloon->Host();
  Motion::Cancel(group);
  Motion::Cancel(balloon);
  Motion::Fade(group, 1, SECONDS).Delay(delay);
  Motion::MoveY(balloon, HIGH, SECONDS).With(Ease::OutCubic).Delay(delay).OnEnd([&group, &balloon] {
    Motion::Fade(group, 0, SECONDS).With(Ease::InSine).Delay(STAYS);
    Motion::MoveY(balloon, LOW, SECONDS).With(Ease::InSine).Delay(STAYS);
  });
}

REGISTER_COMPONENT(FishingAreaInformationView);

}  // namespace Halvo
