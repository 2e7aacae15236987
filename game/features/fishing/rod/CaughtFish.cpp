// FishingAvatarView: motion of caught fish, from the water into the bucket.
#include "game/core/services/SoundManager.h"
#include "game/features/fishing/dialogs/FishingAbundanceFish.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/water/FishingSwimFish.h"
#include "game/framework/MotionParameter.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/effects/Flight.h"

namespace Halvo {

/// Returns the scale of a fish's picture. Small fish are enlarged so that they can be seen.
static float SizeOf(float fishScale) { return std::max(0.6f, fishScale); }

/// Returns the distance from the rod's tip. Larger fish hang farther away.
static Vec2 BesideTip(float size) { return {8 + 18 * size, 36 + 6 * size}; }

static void Squash(Node& image) {
  const Vec2 scale = image.Scale();
  image.SetScale(scale * Vec2{1.1f, 0.9f});
  Motion::Scale(image, scale, 0.4f).With(MotionParameter::Instance().UIBtnOutEase);
}

void FishingAvatarView::DoMotionPullUpFish(FishingSwimFish& fish, Vec2 end) {
  _getFishImage = std::exchange(fish.RealFishImage, {});
  PullOut(_getFishImage, fish.SignData() ? fish.SignData()->Scale() : 0, end, 0, _fishDisp, [fish = WeakRef(fish)] {
    if (fish) fish->HideFish();
  });
  _buoyView->Splash("watersurface_pullup");
}

void FishingAvatarView::DoMotionPullUpAbundanceFish(FishingAbundanceFish& fish, Vec2 end) {
  constexpr float ASIDE = 50, LATER = 0.2f;
  _getAbundanceFishImage = std::exchange(fish.RealFishImage, {});
  const Vec2 buoy = Buoy()->Host().Position().Flat();
  PullOut(_getAbundanceFishImage, fish.SignData ? fish.SignData->Scale() : 0, end - Vec2{ASIDE, 0}, LATER,
          _abundanceFishDisp, [this, buoy] {
            _buoyView->Splash("watersurface_pullup", buoy);
            SoundManager::Instance().PlaySe(SoundConstant::SoundSorceFishingSplash2);
          });
}

void FishingAvatarView::PullOut(WeakRef<YRImage> image, float fishScale, Vec2 end, float delay,
                                ScopedSubscription& squash, Callback<void()> starts) {
  if (!image) return starts();
  const float size = SizeOf(fishScale), shown = size * 1.6f * 1.5f;
  const Vec2 origin = Host().Position().Flat() - Vec2{0, 10};
  const Vec2 from = origin + Buoy()->Host().Position().Flat(), to = origin + end - BesideTip(size);
  Node& node = image->Host();
  node.SetPosition(from);
  node.SetScale({fishScale / 2, fishScale / 2});
  image->Hide();
  const auto come = [this, image, shown, &squash, starts = std::move(starts)] {
    starts();
    image->Show();
    Motion::Scale(image->Host(), {shown, shown}, 0.4f).With(Ease::OutQuart);
    squash = After(*this, 0.94f, [image] {
      if (image) Squash(image->Host());
    });
  };
  Motion::Path(node, FishingPullArc(from, to), 1.2f)
      .Delay(delay + 0.12f)
      .With(Ease::OutQuart)
      .OnStart(come)
      .BindTo(*this);
}

void FishingAvatarView::ChangeAbundanceFish(const FishingFishData& second) {
  constexpr float HAND_TURN = 354.2321f, HOPS = 16;
  _getFishImage = std::exchange(_getAbundanceFishImage, {});
  ResultAction(second.Rarity, second.IsKingSize);
  if (!_getFishImage) return;
  Node& image = _getFishImage->Host();
  const float x = (Host().Position().Flat() + RodTip(HAND_TURN) - BesideTip(SizeOf(second.Scale()))).x;
  const float y = image.Position().y;
  Motion::MoveLocal(image, {x, 0}, 0.6f, Channel::X).With(Ease::OutCubic);
  Motion::MoveLocal(image, {0, y + HOPS}, 0.14f, Channel::Y).With(Ease::Linear).OnEnd([this, &image, y] {
    Motion::MoveLocal(image, {0, y}, 0.3f, Channel::Y).With(Ease::Linear);
    _abundanceFishDisp = After(image, 0.26f, [&image] { Squash(image); });
  });
}

void FishingAvatarView::ReserveFish(const Node& bucket) {
  if (!_getFishImage) return;
  _fishDisp.Cancel();
  Start(*this, FlyAway(std::exchange(_getFishImage, {}), bucket.WorldPosition().Flat()));
}

Task<> FishingAvatarView::FlyAway(WeakRef<YRImage> image, Vec2 to) {
  Node& node = image->Host();
  Motion::Cancel(node);
  node.ToFront();
  const Flight flight = Flight::Between(node.WorldPosition().Flat(), to);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceMoveDrop);
  PlayFishingEffect(EffectType::CommonGlitterbutton, node, 0.6f);
  PlayFishingEffect(EffectType::CommonDropribbon, node, 1, flight.ToEffectData());
  const float scale = node.Scale().x;
  const auto fly = [&node, flight, scale](float part) {
    const float size = flight.ScaleAt(part, scale, scale * 1.3f, 0.5f);
    node.SetWorldPosition({flight.PositionAt(part), node.WorldPosition().z});
    node.SetScale({size, size});
  };
  co_await Motion::Number(node, 0, 1, flight.Seconds, fly).With(Ease::Linear);
  node.Destroy();
  UpdateBucket();
}

}  // namespace Halvo
