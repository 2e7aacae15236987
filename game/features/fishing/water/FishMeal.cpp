// FishingSwimFish: approaching the buoy, pecking and biting.
#include "game/features/fishing/water/FishingSwimFish.h"
#include "game/features/fishing/water/Headings.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

using Headings::Random;

/// Returns the position of the hook in the layer of the fish.
Vec2 FishingSwimFish::Hook(const BaseUIComponent& buoy) const {
  return Host().Parent()->ToLocal(buoy.Host().WorldPosition()).Flat();
}

/// Returns a point shortly before the hook for a fish that approaches it with this heading.
static Vec2 Before(Vec2 hook, float heading) { return hook - Headings::ToVector(heading) * Random(28, 32); }

// ---- Approaching

Task<> FishingSwimFish::StartCogntion(WeakRef<BaseUIComponent> buoy) {
  constexpr float SPEED = 10, MOMENT = 0.3f;
  const Tween halt = Halt(Hook(*buoy));
  co_await halt;

  const Vec2 hook = Hook(*buoy);
  const float heading = Headings::Between(Place(), hook);
  const Vec2 end = Before(hook, heading);
  const Bow bow = RotateAnimation(heading, "swim_toF_accel");
  const float min = bow.Weight > 0 ? 3 * bow.Weight : Random(1.4f, 2);
  const float seconds = std::max(std::clamp((end - Place()).Length() / SPEED, 1.6f, 3.f), min);
  TurnTo(heading, seconds).With(Ease::InOutSine);
  const Tween way =
      SwimTo(end, bow, seconds).With(Ease::InOutQuad).OnEnd([this] { PlaySwimLoopAnimation("swim_toF"); });
  const Tween look = Motion::Sequence(Body(), {{way}, {Motion::Pause(MOMENT)}});
  co_await look;
}

/// Slows the fish down to a halt. Fast fish take longer, and turn half of the way to the hook.
Tween FishingSwimFish::Halt(Vec2 hook) {
  constexpr float FULL_FORCE = 40, SLOW = 10, MAX = 60;
  _changeNewtonDisposer.Cancel();
  Motion::Cancel(Body());
  float seconds = std::clamp(_accel / FULL_FORCE * 3, 0.1f, 1.6f);
  if (_accel > SLOW) {
    const float way = Headings::Between(Place(), hook) - Heading(), left = Headings::Normalize(way);
    const float turn =
        std::abs(way) <= 180 ? std::min(way / 2, MAX) : std::copysign(std::min((360 - std::abs(way)) / 2, MAX), -way);
    if (left >= 30 && left <= 180) PlaySingleAnimation("swim_toF_accelSoftLeft", "swim_toF");
    if (left > 180 && left <= 330) PlaySingleAnimation("swim_toF_accelSoftRight", "swim_toF");
    seconds = std::max(seconds, std::abs(turn) / MAX * 2);
    TurnTo(Heading() + turn, seconds).With(Ease::InOutQuad);
  }
  const auto glide = [this](float speed) {
    _accel = speed;
    Put(Place() + Headings::ToVector(Heading()) * (float(std::min(Loop::Delta(), 1.)) * speed));
  };
  return Motion::Number(Body(), _accel, 0, seconds, glide).With(Ease::InOutQuad);
}

/// Plays the animation for turning to a heading, or `straight` if the turn is small. Returns the curve of the way.
FishingSwimFish::Bow FishingSwimFish::RotateAnimation(float heading, std::string_view straight) {
  struct Kind {
    float Least, Weight;
    const char *Left, *Right;
  };
  constexpr Kind KINDS[]{{120, 1, "leftTurnLong", "rightTurnLong"},
                         {50, 0.7f, "leftTurn", "rightTurn"},
                         {20, 0.5f, "swim_toF_accelSoftLeft", "swim_toF_accelSoftRight"}};
  const float left = Headings::Turn(Heading(), heading);
  const bool isLeft = left <= 180;
  for (const Kind& kind : KINDS) {
    if (std::min(left, 360 - left) < kind.Least) continue;
    PlaySingleAnimation(isLeft ? kind.Left : kind.Right, "swim_toF");
    return {kind.Weight, isLeft ? -kind.Weight : kind.Weight};
  }
  PlaySwimLoopAnimation(straight);
  return {};
}

Tween FishingSwimFish::SwimTo(Vec2 end, Bow bow, float seconds) {
  const Vec2 from = Place(), aside = Headings::ToVector(Heading() + 90) * bow.Bend;
  const auto at = [&](float part, float far) { return Vec3(from + (end - from) * part + aside * far); };
  return Motion::Path(Body(), {at(0.2f, 6), at(0.5f, 9), at(0.8f, 6), at(1, 0)}, seconds);
}

// ---- Pecking and biting

Task<> FishingSwimFish::StartInvestigate(WeakRef<BaseUIComponent> buoy, Callback<void()> action) {
  // Turn around the hook in degrees, with its cumulated probability.
  struct Peck {
    float Below, Turn;
  };
  constexpr Peck PECKS[]{{0.35f, -60}, {0.7f, 60}, {0.75f, 140}, {0.9f, -140}, {0.95f, 180}, {1, -180}};
  const float turn = std::ranges::upper_bound(PECKS, Random(0, 1), {}, &Peck::Below)->Turn;
  const bool isSudden = std::abs(turn) == 60 && Random(0, 1) > 0.8f;
  const float share = Random(0, 1) < 0.8f ? 0.73f : 0.24f;  // part of the turn that is made before the peck
  const float heading = Heading(), next = Headings::Normalize(heading + turn);
  co_await Snap(buoy, heading + turn * share, isSudden ? Ease::OutQuad : Ease::InOutQuad, std::move(action));

  Motion::Cancel(Host());
  Motion::MoveLocal(Host(), {0, -5}, 1, Channel::Y).With(Ease::InOutSine).Loops(0);
  Motion::MoveLocal(Host(), {-10, 0}, 2, Channel::X).With(Ease::InOutSine).Loops(0);
  const Bow bow = RotateAnimation(next, "swim_toF");
  const float seconds = bow.Weight > 0 ? 5 * bow.Weight : 2;
  TurnTo(next, seconds).With(Ease::OutCubic);
  const Tween back = Motion::MoveLocal(Body(), Before(Hook(*buoy), next), seconds).With(Ease::OutCubic);
  co_await back;
}

/// Moves the fish to the hook.
Task<> FishingSwimFish::Snap(WeakRef<BaseUIComponent> buoy, float heading, Ease ease, Callback<void()> soon) {
  const Bow bow = RotateAnimation(heading, "swim_toF_accel");
  const float seconds = bow.Weight > 0 ? 2 * bow.Weight : Random(1.4f, 2);
  Motion::Cancel(Host());
  Motion::MoveLocal(Host(), {}, seconds).With(Ease::InOutSine);
  if (soon) {
    const float before = ease == Ease::OutQuad ? 0.4f : 0.5f;
    _buoyDisposer = After(*this, std::max(seconds - before, 0.f), std::move(soon));
  }
  TurnTo(heading, seconds).With(Ease::InQuad);
  const Tween way = SwimTo(Hook(*buoy), bow, seconds).With(ease);
  co_await way;
}

Task<> FishingSwimFish::StartBite(WeakRef<BaseUIComponent> buoy, Callback<void()> action) {
  constexpr float FROM_THE_SHORE = 180;
  const float heading = Heading() + (FROM_THE_SHORE - Heading()) * 0.2f;
  Motion::Cancel(Body());
  co_await Snap(buoy, heading, Random(0, 1) > 0.8f ? Ease::OutQuad : Ease::InOutQuad);

  Motion::Cancel(Body());
  PlaySwimLoopAnimation("swim_toBite");
  _isBiteHide = true;
  _fishSkel->Skeleton().Play(Appearance, "hide", false);
  Struggle(*buoy);
  action();
}

/// Pulls the buoy away from the shore, and then back and forth.
void FishingSwimFish::Struggle(BaseUIComponent& buoy) {
  constexpr float FROM_THE_SHORE = 180, BACK = 34;
  const auto tear = [](Node& node, float far) {
    const float x = node.Position().x - far;
    Motion::MoveLocal(node, {x, 0}, 0.4f, Channel::X).With(Ease::OutQuad).OnEnd([&node, x] {
      Motion::MoveLocal(node, {x + BACK, 0}, 0.5f, Channel::X).With(Ease::InOutQuad).Loops(0);
    });
  };
  TurnTo(FROM_THE_SHORE, 0.4f);
  tear(Body(), 38);
  tear(buoy.Host(), 34);

  const float scale = ViewConfiguration::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder("Fishing", int(SceneCanvas::Fishing::Front));
  _biteLoopEffect = YREffectManager::Instance().Play(EffectType::CommonBiteloop, SortingLayerDefine::BaseUI, order,
                                                     &buoy.Host(), {}, Vec2{scale, scale});
}

void FishingSwimFish::StopBiteLoop() {
  if (_biteLoopEffect) _biteLoopEffect->Stop();
  _biteLoopEffect = nullptr;
}

}  // namespace Halvo
