#include "game/features/gacha/GachaStage.h"

#include "engine/async/AsyncResult.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

using Canvas = SceneCanvas::Gacha;

namespace {

enum Track { Background, Spirit, Pose, Blink };
constexpr const char* SHOW_SELECT = "show_select";
constexpr float WATER = -73;  // y position of the water's middle

void PlaySe(const char* sound) { SoundManager::Instance().PlaySe(sound); }

void Stop(WeakRef<EffectBase>& effect, bool isImmediately) {
  if (effect) effect->Stop(isImmediately);
  effect = nullptr;
}

}  // namespace

void GachaStage::Initialize() {
  const ProjectScene& scene = ProjectScene::Gacha();
  _skel->SetSortingOrder(scene, int(Canvas::Back));
  _skel->Skeleton().Play(Background, "extra_bg", true);
  ShowIdle();
  Hide();
  _skelFade->SetSortingOrder(scene, int(Canvas::FrontEffect));
  _skelFade->Hide();
  for (size_t i = 0; i < _skelBallList.size(); ++i) {
    _skelBallList[i]->SetSortingOrder(scene, int(i < _skelBallList.size() / 2 ? Canvas::BaseEffect : Canvas::Front));
    _skelBallList[i]->Skeleton().Play(0, "ready", false);
  }
}

void GachaStage::ShowIdle() { _skel->Skeleton().Play(Pose, "top_wait", true); }

// ---- Draw

Task<> GachaStage::Draw(Result result, bool isConsecutive) {
  const auto isRare = [](auto& item) {
    return item->Rarity == "rare" || item->Rarity == "highRare" || item->Rarity == "superRare";
  };
  const EffectType glow =
      std::ranges::any_of(result->Items, isRare) ? EffectType::GachaWaterglowrare : EffectType::GachaWaterglow;
  _leaving.Cancel();
  _skel->SetTimeScale(1);
  Show();
  if (!isConsecutive) Dress(result->Items);
  _skel->Skeleton().Play(Pose,
                         isConsecutive     ? "consecutive_gacha_start_1"
                         : result->UseLune ? "gacha_start-lune"
                                           : "gacha_start-gem",
                         false);
  co_await Seconds(0.22);
  Start(*this, AddDrop(isConsecutive     ? EffectType::GachaConsecutivegem
                       : result->UseLune ? EffectType::GachaLune
                                         : EffectType::GachaGem));
  co_await Seconds(0.38);
  PlaySe(SoundConstant::SoundSorceGachaGem1);
  co_await Seconds(0.9);
  PlaySe(SoundConstant::SoundSorceGachaGem2);
  co_await Seconds(0.5);
  Stop(_effectWaterglow, true);
  _effectWaterglow = GachaUtility::Play(glow, Canvas::BackEffect, *_skel, {0, WATER, 0});
  PlaySe(SoundConstant::SoundSorceGachaShine);
  co_await Seconds(0.8);
  PlaySe(SoundConstant::SoundSorceGachaWhite);
  co_await Seconds(0.25);
  _skelFade->Show();
  const auto white = _skelFade->Skeleton().Play(0, "show", false);
  co_await white;

  constexpr double LATEST = 3.5;  // seconds until the items appear if the skeleton has no event for that
  const Engine::AsyncResult<> isTime;
  After(*this, LATEST, isTime);
  Start(*this, HideFade());
  YRSkel& timed = isConsecutive && !_skelBallList.empty() ? *_skelBallList.front() : *_skel;
  timed.AddEvent(SHOW_SELECT, isTime);
  isConsecutive ? ShowBalls(result->Items) : ShowTwo();
  co_await isTime;
  timed.RemoveEvent(SHOW_SELECT);
}

/// Sets the skin for the rarities of the two items.
void GachaStage::Dress(const DataList<GachaItemData>& items) {
  const bool areTwo = items.size() == 2;
  const std::string skin = areTwo ? items[0]->Rarity + "_" + items[1]->Rarity : "normal_normal";
  if (_skel->Skeleton().SetSkin(skin)) _skel->SetSlotsToSetupPose();
}

Task<> GachaStage::HideFade() {
  const auto clear = _skelFade->Skeleton().Play(0, "hide", false);
  co_await clear;
  _skelFade->Hide();
}

void GachaStage::CallSpirit(float x, float scale) {
  Stop(_effectSpirit, true);
  _effectSpirit = GachaUtility::Play(EffectType::GachaSpirit, Canvas::BackEffect, *_skel, {x, 0, 0}, scale);
  _skel->Skeleton().Play(Spirit, "extra_spirit", true);
  _skel->Skeleton().Play(Blink, "extra_blink", true);
  After(*this, 0.15, [] { PlaySe(SoundConstant::SoundSorceGachaSpirit); });
}

void GachaStage::ShowTwo() {
  constexpr float SIZE = 1.2f, ASIDE = 126, BELOW = -140;
  CallSpirit(0, SIZE);
  _skel->Skeleton().Play(Pose, "gacha_lottery", false);
  _skel->Skeleton().Queue(Pose, "gacha_select-left", true, 0);
  const auto drop = [this](float x, float high, float low, double delay) {
    Start(*this,
          AddLotteryDrop(EffectType::GachaLotterydrop, Canvas::BackEffect, *_skel, {x, BELOW}, high, low, delay));
  };
  drop(-ASIDE, 111, 27, 0.36);
  drop(ASIDE, 120, 35, 0.5);
  for (const double at : {2., 2.13}) After(*this, at, [] { PlaySe(SoundConstant::SoundSorceGachaBound); });
}

void GachaStage::ShowBalls(const DataList<GachaItemData>& items) {
  constexpr float BESIDE_THE_BALLS = 200;
  constexpr double APART = 0.1, SOONER = 0.25;  // starts the lower row before the upper one is complete
  CallSpirit(BESIDE_THE_BALLS, 1.2f);
  const size_t row = _skelBallList.size() / 2;
  for (size_t i = 0; i < std::min(items.size(), _skelBallList.size()); ++i) {
    YRSkel& ball = *_skelBallList[i];
    if (ball.Skeleton().SetSkin(items[i]->Rarity)) ball.SetSlotsToSetupPose();
    Start(*this, AddBall(ball, i >= row, APART * double(i) - (i >= row ? SOONER : 0)));
  }
  _skel->Skeleton().Play(Pose, "consecutive_gacha_lottery", false);
  _skel->Skeleton().Queue(Pose, "consecutive_gacha_wait-lottery", true, 0);
}

Task<> GachaStage::AddBall(YRSkel& ball, bool isBelow, double delay) {
  constexpr float DEEP = -240, HIGH = 11, LOW = -73;
  if (delay > 0) co_await Seconds(delay);
  ball.Skeleton().Play(0, isBelow ? "start_slow" : "start", false);
  co_await AddLotteryDrop(EffectType::GachaConsecutivelotterydrop, Canvas::FrontEffect, ball, {0, DEEP}, HIGH, LOW,
                          0.3);
}

/// Lets a gem or a rune fall into the spring.
Task<> GachaStage::AddDrop(EffectType type) {
  constexpr float TOP = 280, SPRING = -50;
  const WeakRef<EffectBase> drop(GachaUtility::Play(type, Canvas::BackEffect, *_skel, {0, TOP, 0}));
  if (!drop) co_return;
  const Tween fall = Motion::MoveLocal(drop->Host(), {0, SPRING}, 1.4f, Channel::Y).With(Ease::InSine);
  co_await fall;
  drop->Stop();
}

/// Lets a drop rise from the spring and fall back.
Task<> GachaStage::AddLotteryDrop(EffectType type, Canvas canvas, YRSkel& anchor, Vec2 from, float high, float low,
                                  double delay) {
  co_await Seconds(delay);
  const WeakRef<EffectBase> drop(GachaUtility::Play(type, canvas, anchor, {from.x, from.y, 0}));
  if (!drop) co_return;
  const Tween rise = Motion::MoveLocal(drop->Host(), {0, high}, 0.53f, Channel::Y).With(Ease::OutQuad);
  co_await rise;
  const Tween sink = Motion::MoveLocal(drop->Host(), {0, low}, 0.9f, Channel::Y).With(Ease::InOutQuad);
  co_await sink;
  drop->Stop();
}

// ---- Result

void GachaStage::LookAt(int index) {
  _skel->Skeleton().Play(Pose, index == 0 ? "gacha_select-left" : "gacha_select-right", true);
}

void GachaStage::PlayJoy(bool isConsecutive) {
  constexpr float SECONDS = 1.15f, UP = 100, SMALLER = 0.8f;
  _skel->Skeleton().Play(Pose, isConsecutive ? "consecutive_gacha_result" : "gacha_result", false);
  _leaving = After(*this, 0.8, [this] { HideSpirit(); });
  for (auto* effect : {&_effectSpirit, &_effectWaterglow}) {
    if (!*effect) continue;
    Node& node = (*effect)->Host();
    Stop(*effect, false);
    Motion::MoveLocal(node, {0, UP}, SECONDS, Channel::Y).With(Ease::InOutSine);
    Motion::Scale(node, node.Scale() * SMALLER, SECONDS).With(Ease::InOutSine);
  }
}

void GachaStage::HideSpirit() {
  _skel->Skeleton().FadeOut(Spirit, 0);
  for (auto* effect : {&_effectSpirit, &_effectWaterglow}) Stop(*effect, true);
}

REGISTER_COMPONENT(GachaStage);

}  // namespace Halvo
