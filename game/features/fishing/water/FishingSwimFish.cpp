#include "game/features/fishing/water/FishingSwimFish.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/fishing/water/Headings.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

using Headings::Random;
using View = ViewConfiguration;

/// Shares of the canvas height above its middle. Fish turn back at the first one and never pass the second, since land
/// begins there.
constexpr float FAR_WATER = 0.2f, FAR_SHORE = 0.225f;

void FishingSwimFish::Initialize(WeakRef<ITextureLoader> loader, YRSkel& body, float swimLine) {
  constexpr float SIZE = 50;
  _textureLoader = std::move(loader);
  _swimLine = swimLine;
  _fishSkel = body;
  body.Show();
  body.Setup(0, 0, false);
  body.Skeleton().Host().SetScale({SIZE, SIZE});
  body.AddTo(*this);
  body.SetSortingOrder(ProjectScene::Fishing(), int(SceneCanvas::Fishing::Fish));
  PlaySwimLoopAnimation("swim_toF");
  ShowFish();
}

void FishingSwimFish::SetRarity(std::string_view rarity) {
  _fishSkel->SetSkin(rarity == "ultraRare" ? "yw" : rarity == "superRare" || rarity == "highRare" ? "pr" : "bl");
}

void FishingSwimFish::SetRealFishImage() {
  Pictures::Show(*RealFishImage, {URLConfiguration::GetFishingImageURL("fish", _sign->Code)}, _textureLoader);
}

// ---- Appearing and leaving

void FishingSwimFish::PreparationTransform(bool isFirstOne) {
  const Vec2 canvas = View::CanvasSize;
  Reset();
  Body().SetScale({_sign->Scale(), _sign->Scale()});
  _mass = std::max(1.8f * _sign->Scale(), 1.2f);
  // The first fish starts inside the screen. Others may start outside, except behind the far shore.
  const float right = _swimLine - 0.2f * canvas.x;
  if (isFirstOne) Put({Random(-0.3f * canvas.x, right), Random(-0.3f, FAR_WATER) * canvas.y});
  else Put({Random(-0.6f * canvas.x, right), Random(-0.6f, FAR_WATER) * canvas.y});
  Body().SetRotation(Headings::Between(Place(), {Random(-160, -30), Random(-100, 100)}));
  ChangeFishDirection();
  HideFish();
}

void FishingSwimFish::StartSwim(float delay) {
  const auto bob = [this, delay](unsigned axis, float far, float seconds) {
    Node& node = Host();
    const auto swim = [&node, axis, seconds](float to) {
      return Motion::MoveLocal(node, {to, to}, seconds, axis).With(Ease::InOutSine);
    };
    swim(-far).Delay(delay).OnEnd([swim, far] { swim(far).Loops(0); });
  };
  Motion::Cancel(Host());
  bob(Channel::X, 5, 2);
  bob(Channel::Y, 10, 4);
  _nowDirectionAngle = nullptr;
  ChangeFishDirection();
  if (delay > 0) _fishDisposer = After(*this, delay, [this] { DoSwim(); });
  else DoSwim();
}

void FishingSwimFish::DoSwim() {
  constexpr float AT_THE_START = 32;
  _isSwimming = true;
  Motion::Cancel(Body());
  _newton = 0;
  if (!_isShowFish) {
    ShowFish();
    _fishSkel->Skeleton().Play(Appearance, "show", false);
    PlaySwimLoopAnimation("swim_toF_accel");
    _newton = AT_THE_START;
    _isFirst = true;
  }
  _changeNewtonDisposer.Cancel();
  _updateNewton = _toForward = _doSwimUpdate = true;
  _isOutside = false;
}

void FishingSwimFish::ShowFish() {
  _isShowFish = true;
  Host().SetScale({1, 1});
}

/// Hides the fish by its scale. Animations continue, so that tasks awaiting them end.
void FishingSwimFish::HideFish() {
  if (!_isShowFish) return;
  _isShowFish = false;
  Host().SetScale({0, 0});
  _fishSkel->Skeleton().FadeOut(Swim, 0);
}

TaskHandle FishingSwimFish::StartEscape(Callback<void()> action, Callback<void(FishingSwimFish&)> complete) {
  const bool isHidden = _isBiteHide;
  Reset();
  action();
  const TaskHandle leaving = Start(*this, Leave(isHidden, std::move(complete)));
  if (leaving.Active()) _escape = leaving;
  return leaving;
}

Task<> FishingSwimFish::Leave(bool isHidden, Callback<void(FishingSwimFish&)> complete) {
  constexpr float FROM_THE_SHORE = 180, FAR = 34;
  if (!isHidden) {
    TurnTo(FROM_THE_SHORE, 0.24f).With(Ease::InOutSine);
    Motion::MoveLocal(Body(), {Place().x - FAR, 0}, 0.6f, Channel::X).With(Ease::OutSine);
    PlaySwimLoopAnimation("swim_toF_accel");
    const auto hiding = _fishSkel->Skeleton().Play(Appearance, "hide", false);
    co_await hiding;
    Motion::Cancel(Body());
  }
  HideFish();
  complete(*this);
}

void FishingSwimFish::Reset() {
  StopBiteLoop();
  _isBiteHide = _doSwimUpdate = _isOutside = _isSwimming = false;
  for (ScopedSubscription* const slot : {&_changeNewtonDisposer, &_fishDisposer, &_buoyDisposer, &_escape})
    slot->Cancel();
  _fishSkel->Skeleton().FadeOut(Swim, 0);
  Motion::Cancel(Host());
  Motion::Cancel(Body());
}

// ---- Swimming

/// Moves the fish by one physics step. It alternately accelerates and slows down, and drifts to one side.
void FishingSwimFish::MoveUpdate(float dt) {
  constexpr float SHALLOW = 100;  // distance from the shore at which fish slow down
  if (!_doSwimUpdate) return;
  Node& body = Body();
  AnchoredRect& rectangle = body.Rectangle();
  const Vec2 from = rectangle.Position();
  if (!IsInside(from)) return TurnBack();
  body.SetRotation(body.Rotation() + _angle);
  if (_updateNewton) ChangeNewton(dt);
  ChangeFishDirection();
  _accel = _newton / _mass;
  Vec2 offset = Headings::ToVector(body.Rotation()) * (dt * _accel);
  if (offset.x > 0) offset.x *= std::clamp((_swimLine - from.x - offset.x) / SHALLOW, 0.f, 1.f);
  rectangle.SetPosition(from + offset);
}

void FishingSwimFish::ChangeNewton(float dt) {
  constexpr float FORWARD = 40, ENOUGH = 1;
  const float wanted = _toForward ? FORWARD : 0;
  _newton += (wanted - _newton) / (dt * (_toForward ? 1000 : 5000));
  if ((_toForward ? wanted - _newton : _newton - wanted) > ENOUGH) return;

  _updateNewton = false;
  if (!_toForward) PlaySwimLoopAnimation("swim_toF_slow");
  const float seconds = _toForward ? Random(_isFirst ? 2 : 0.1f, 4) : Random(0.1f, _isFirst ? 0.6f : 2);
  _changeNewtonDisposer = After(*this, seconds, [this] {
    const float drift = _toForward ? 0.3f : 0.8f;
    _angle = Random(-drift, drift);
    _isFirst = _isFirst && _toForward;
    _toForward = !_toForward;
    _updateNewton = true;
    PlaySwimLoopAnimation(_toForward ? "swim_toF_accel" : "swim_toF");
  });
}

void FishingSwimFish::DoMoveForward() {
  _changeNewtonDisposer.Cancel();
  Motion::Cancel(Body());
  _doSwimUpdate = _toForward = _updateNewton = true;
  _isOutside = _isFirst = false;
  _angle = Random(-0.4f, 0.4f);
  PlaySwimLoopAnimation("swim_toF_accel");
}

bool FishingSwimFish::IsInside(Vec2 place) const {
  constexpr float TO_THE_SHORE = 30, NEAR_WATER = -1 / 2.6f;
  const Vec2 canvas = View::CanvasSize;
  return place.x >= canvas.x * NEAR_WATER && place.x <= _swimLine - TO_THE_SHORE && place.y >= canvas.y * NEAR_WATER &&
         place.y <= canvas.y * FAR_WATER;
}

void FishingSwimFish::TurnBack() {
  constexpr float SPEED = 30;
  const float middle = -View::CanvasWidth() / 4;
  const Vec2 target{Random(middle - 50, middle + 50), Random(-130, 130)};
  const float left = Headings::Turn(Heading(), Headings::Between(Place(), target)), angle = std::min(left, 360 - left);
  _changeNewtonDisposer.Cancel();
  _doSwimUpdate = false;
  _isOutside = true;
  if (left >= 40 && left <= 180) PlaySingleAnimation("leftTurn", "swim_toF_accel");
  else if (left > 180 && left <= 320) PlaySingleAnimation("rightTurn", "swim_toF_accel");
  else PlaySwimLoopAnimation("swim_toF_accel");
  TurnTo(Heading() + left, std::max(2.f, angle / 180 * 3.6f))
      .OnStep([this] {
        ChangeFishDirection();
        const Vec2 place = Place() + Headings::ToVector(Heading());
        Put({std::min(place.x, _swimLine), std::min(place.y, View::CanvasHeight() * FAR_SHORE)});
      })
      .OnEnd([this] {
        _updateNewton = _toForward = _doSwimUpdate = true;
        _newton = SPEED * _mass;
        _angle = Random(-0.4f, 0.4f);
        _isOutside = false;
      });
}

// ---- Animations

Tween FishingSwimFish::TurnTo(float heading, float seconds) {
  return Motion::Turn(Body(), heading, seconds).With(Ease::OutQuad).OnStep([this] { ChangeFishDirection(); });
}

void FishingSwimFish::ChangeFishDirection() {
  const float heading = Heading();
  static constexpr const char *RIGHT = "right", *LEFT = "left", *UP = "up";
  const char* const name = heading < 70 || heading > 290 ? RIGHT : heading > 110 && heading < 250 ? LEFT : UP;
  if (name == _nowDirectionAngle) return;
  _nowDirectionAngle = name;
  _fishSkel->Skeleton().Play(Facing, name, false);
}

void FishingSwimFish::PlaySingleAnimation(std::string_view name, std::string_view loop) {
  _fishSkel->Skeleton().Play(Swim, name, false);
  _fishSkel->Skeleton().Queue(Swim, loop, true, 0);
}

REGISTER_COMPONENT(FishingSwimFish);

}  // namespace Halvo
