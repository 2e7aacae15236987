#include "game/ui/drops/DropItemView.h"

#include "engine/motion/Easing.h"
#include "engine/scene/Kinds.h"
#include "engine/ui/Ui.h"
#include "game/core/names/Constant.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/drops/Bounce.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {
namespace {

constexpr float RAISED = 10;  // over where it was earned

bool IsGoods(std::string_view type) {
  return type == "furniture" || type == "item" || type == "cloth" || type == "faceparts";
}

int GrowthOf(int value) {
  if (value <= 1 || value > 10000) return 0;
  return value <= 10 ? 10 : value <= 100 ? 20 : value <= 1000 ? 30 : 40;
}

/// Kept, as longer names would take memory each time.
void PlaySe(const char* name) {
  static std::map<const char*, std::string> names;
  auto& kept = names[name];
  if (kept.empty()) kept = name;
  SoundManager::Instance().PlaySe(kept);
}

int OrderOf(SceneCanvas::GlobalUI canvas) {
  static const std::string scene = ProjectScene::GlobalUI().ToString();
  return SceneCanvasManager::Instance().GetSortingOrder(scene, int(canvas));
}

EffectBase* Play(EffectType type, Node& anchor, Vec3 position, SceneCanvas::GlobalUI canvas,
                 std::optional<EffectCustomData> flight = {}) {
  const float scale = ViewConfiguration::EffectCanvasScale;
  return YREffectManager::Instance().Play(type, SortingLayerDefine::BaseUI, OrderOf(canvas), &anchor, position,
                                          {scale, scale}, true, {}, flight);
}

}  // namespace

std::string_view DropItemView::TargetOf(std::string_view type, std::string_view code) {
  if (type == "coin") return UIUtility::HeaderTypeChip;
  if (type == "tesselCoin") return UIUtility::HeaderTypeGem;
  if (type == "stamina") return UIUtility::HeaderTypeStamina;
  if (type == "garden") return UIUtility::HeaderTypeGarden;
  if (type == "rankingPoint") return UIUtility::HeaderTypeEventIcon;
  if (type == "design" || type == "pcfarmanimal") return UIUtility::HeaderTypeFurnitureBasket;
  if (IsGoods(type) || type == "itemset") {
    if (code.starts_with("soil_") || code.starts_with("furniture_")) return UIUtility::HeaderTypeFurnitureBasket;
    if (code.starts_with("fishing_")) return UIUtility::HeaderTypeFishing;
  }
  return UIUtility::HeaderTypeBasket;
}

void DropItemView::Initalize() {
  _container->OnEnterHandler = [this](const Pointer& pointer) { OnTouch(pointer); };
  _container->OnUpHandler = [this] {
    if (_listener) _listener->OnEndManualCollect();
  };
  _container->Hide();
}

// ---- waiting

void DropItemView::Initialize(DropPlan plan, Ref<IDropListener> listener) {
  _plan = std::move(plan);
  _listener = std::move(listener);
  _isRare = !Data().Rare.empty();
  _isStrong = false;
  const float size = float(BaseSize() + GrowthOf(_plan.DispValue));
  _plan.Wait += std::max(_plan.ShowAjstTime, 0.f) + (_isRare ? 0.3f : 0);
  SetSize(size, size);
  SetPosition(_plan.Home);
  _state = State::Waiting;
  _time = 0;
}

/// By what it is. Some kinds are always rare.
int DropItemView::BaseSize() {
  const DropData& data = Data();
  const std::string_view type = data.Type, code = data.Code;
  if (type == "itemset" || type == "skinset" || type == "pcfarmanimal") return 72;
  if (type == "lunepart") return 56;
  if (type == "lune") return _isRare = true, 56;
  if (!IsGoods(type)) return 43;
  const std::string_view kind = code.substr(0, code.find('_'));
  if (kind == "soil" || kind == "cloth" || kind == "faceparts" || kind == "furniture") return _isStrong = true, 72;
  if (kind == "lune" || code.starts_with("material_crystal")) return _isRare = true, 56;
  return kind == "cooking" || kind == "lunepart" ? 56 : 43;
}

void DropItemView::OnUpdate(float dt) {
  if (_state == State::Idle) return;
  if (_state == State::Waiting && !_plan.Picture->IsReady) return;
  _time += dt;
  switch (_state) {
    case State::Waiting:
      if (_time >= _plan.Wait) DropAction();
      break;
    case State::Dropping: Fall(); [[fallthrough]];
    case State::Lying:
      if (_time >= _plan.DropAjstTime + 6) OnDropEnd();
      break;
    case State::Flying: Fly(); break;
    case State::Idle: break;
  }
}

// ---- falling

void DropItemView::DropAction() {
  PlaySe(SoundConstant::SoundSorceStartDrop);
  if (_plan.IsAbundanceRare) PlaySe(SoundConstant::SoundSorceAbundanceStart);
  _container->Show();
  _icon->ImageComponent().Picture = _plan.Picture->Shown;
  _icon->ImageComponent().SetEnabled(_plan.Picture->Shown != nullptr);
  _icon->ShowOutline();
  _state = State::Dropping;
  _time = 0;
  Fall();
  if (_isRare) _rareGlowEffect = Play(EffectType::CommonRareglowloop, Host(), {}, SceneCanvas::GlobalUI::Front);
  if (_listener) _listener->OnDropStart();
}

void DropItemView::Fall() {
  const auto& motion = MotionParameter::Instance();
  const float part = std::min(_time / (_plan.DurationAjstTime + 0.8f), 1.f);
  const Vec2 from = _plan.Home + Vec2{0, RAISED}, way = Rest() - from;
  SetPosition(from + way * Vec2{motion.DropCurveX.At(part), motion.DropCurveY.At(part)});
  Host().SetScale({motion.DropItemScaleCurveX.At(part), motion.DropItemScaleCurveY.At(part)});
  if (part >= 1) _state = State::Lying;
}

void DropItemView::UpdatePosition(Vec2 home) {
  _plan.Home = home;
  if (_state == State::Lying) SetPosition(Rest());
}

// ---- collecting

/// All that lie under the finger go along.
void DropItemView::OnTouch(const Pointer& pointer) {
  CollectAuto();
  if (_listener) _listener->OnStartManualCollect();
  for (const Node* node : Ui::At(pointer.Position)) {
    if (auto* const other = node->Above<DropItemView>()) other->CollectAuto();
  }
}

void DropItemView::CollectAuto() {
  if (_state == State::Dropping || _state == State::Lying) OnDropEnd();
}

void DropItemView::OnDropEnd() {
  _state = State::Flying;
  _time = 0;
  if (_listener) _listener->OnCollectStart(*this);

  _from = Host().WorldPosition().Flat();
  _to = UIUtility::GetHeaderObjectUIPosition(TargetOf(Data().Type, Data().Code));
  const Vec2 screen = ViewConfiguration::CanvasSize * ViewConfiguration::CanvasScale;
  const float farthest = screen.Length() * 0.7f;
  const float distance = std::clamp((_to - _from).Length(), farthest * 0.2f, farthest);
  _duration = distance / farthest * 0.6f + 0.45f + (_isRare ? 0.5f : _isStrong ? 0.3f : 0);
  _split = _from.y == _to.y ? 0.5f : _from.y < _to.y ? 0.72f : 0.38f;
  const float near = std::clamp(1 - std::abs(_to.y - _from.y) / 300, 0.f, 1.f);
  _peak = std::max(_from.y, _to.y) + 130 + 120 * near;

  PlaySe(SoundConstant::SoundSorceMoveDrop);
  if (_rareGlowEffect) std::exchange(_rareGlowEffect, {})->Stop();
  Host().ToFront();
  PlayHere(_isRare ? EffectType::CommonCirclelight : EffectType::CommonGlitterbutton);
  const Vec2 unit = ViewConfiguration::CanvasScale * ViewConfiguration::EffectCanvasScale, way = (_to - _from) / unit;
  EffectCustomData flight(way.x, way.y, _duration);
  flight.HiY = (_peak - _from.y) / unit.y;
  flight.MotionSpPer = _split;
  PlayHere(_isRare ? EffectType::CommonRaredropribbon : EffectType::CommonDropribbon, &flight);
}

void DropItemView::PlayHere(EffectType type, const EffectCustomData* flight) {
  Play(type, *Host().Parent(), Host().Position(), SceneCanvas::GlobalUI::Base,
       flight ? std::optional(*flight) : std::nullopt);
}

void DropItemView::Fly() {
  const auto& motion = MotionParameter::Instance();
  const float part = std::min(_time / _duration, 1.f), rises = std::min(part / _split, 1.f),
              falls = std::max((part - _split) / (1 - _split), 0.f);
  const float x = _from.x + (_to.x - _from.x) * motion.DropFlyXCurve.At(part);
  const float y = part < _split ? _from.y + (_peak - _from.y) * motion.DropFlyYFrontCurve.At(rises)
                                : _peak + (_to.y - _peak) * At(Ease::InQuad, falls);
  const float scale = part < _split ? 1.1f + 0.2f * At(Ease::OutQuad, rises) : 1.3f - 0.6f * At(Ease::InQuad, falls);
  Host().SetWorldPosition({x, y, Host().WorldPosition().z});
  Host().SetScale({scale, scale});
  if (part >= 1) OnCollectEnd();
}

void DropItemView::OnCollectEnd() {
  _state = State::Idle;
  Node* const target = UIUtility::GetHeaderObjectTransform(TargetOf(Data().Type, Data().Code));
  if (target && target->Parent()) {
    Play(EffectType::CommonGlittersmall, *target->Parent(), target->Position(), SceneCanvas::GlobalUI::Base);
    Bounce::Start(*target);
  }
  PlaySe(SoundConstant::SoundSorceEndDrop);
  if (_listener) _listener->OnCollectComplete(*this);
}

void DropItemView::Reset() {
  _state = State::Idle;
  if (_rareGlowEffect) std::exchange(_rareGlowEffect, {})->Stop(true);
  _plan = {};
  _listener = {};
  if (_icon) _icon->ImageComponent().Picture = nullptr;
  if (_container) _container->Hide();
}

LAYOUT_KIND(DropItemView);

}  // namespace Halvo
