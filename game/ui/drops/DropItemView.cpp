#include "game/ui/drops/DropItemView.h"

#include "engine/motion/Easing.h"
#include "engine/scene/ComponentRegistry.h"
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

constexpr float RAISED = 10;  // start of the fall, above the place where the drop was earned

bool IsThing(std::string_view type) {
  return type == "furniture" || type == "item" || type == "cloth" || type == "faceparts";
}

int GrowthOf(int value) {
  if (value <= 1 || value > 10000) return 0;
  return value <= 10 ? 10 : value <= 100 ? 20 : value <= 1000 ? 30 : 40;
}

/// Reuses the strings, since converting a long name would allocate memory each time.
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

std::string_view DropItemView::FlightTarget(std::string_view type, std::string_view code) {
  if (type == "coin") return UIUtility::HeaderTypeChip;
  if (type == "tesselCoin") return UIUtility::HeaderTypeGem;
  if (type == "stamina") return UIUtility::HeaderTypeStamina;
  if (type == "garden") return UIUtility::HeaderTypeGarden;
  if (type == "rankingPoint") return UIUtility::HeaderTypeEventIcon;
  if (type == "design" || type == "pcfarmanimal") return UIUtility::HeaderTypeFurnitureBasket;
  if (IsThing(type) || type == "itemset") {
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

void DropItemView::Initialize(DropPlan plan, WeakRef<IDropListener> listener) {
  _plan = std::move(plan);
  _listener = std::move(listener);
  _isRare = !Data().Rare.empty();
  _isStrong = false;
  const float size = float(BaseSize() + GrowthOf(_plan.DispValue));
  _plan.Wait += std::max(_plan.ShowAjstTime, 0.f) + (_isRare ? 0.3f : 0);
  SetSize(size, size);
  SetPosition(_plan.Origin);
  _state = State::Waiting;
  _time = 0;
}

/// Returns the icon's size for this kind of drop. Also marks kinds that are always rare.
int DropItemView::BaseSize() {
  const DropData& data = Data();
  const std::string_view type = data.Type, code = data.Code;
  if (type == "itemset" || type == "skinset" || type == "pcfarmanimal") return 72;
  if (type == "lunepart") return 56;
  if (type == "lune") return _isRare = true, 56;
  if (!IsThing(type)) return 43;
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
  const Vec2 from = _plan.Origin + Vec2{0, RAISED}, way = Rest() - from;
  SetPosition(from + way * Vec2{motion.DropCurveX.At(part), motion.DropCurveY.At(part)});
  Host().SetScale({motion.DropItemScaleCurveX.At(part), motion.DropItemScaleCurveY.At(part)});
  if (part >= 1) _state = State::Lying;
}

void DropItemView::UpdatePosition(Vec2 home) {
  _plan.Origin = home;
  if (_state == State::Lying) SetPosition(Rest());
}

// ---- collecting

/// Collects all icons under the finger.
void DropItemView::OnTouch(const Pointer& pointer) {
  CollectAuto();
  if (_listener) _listener->OnStartManualCollect();
  for (const Node* node : Ui::GraphicsAt(pointer.Position)) {
    if (auto* const other = node->FindUpwards<DropItemView>()) other->CollectAuto();
  }
}

void DropItemView::CollectAuto() {
  if (_state == State::Dropping || _state == State::Lying) OnDropEnd();
}

void DropItemView::OnDropEnd() {
  _state = State::Flying;
  _time = 0;
  if (_listener) _listener->OnCollectStart(*this);

  _flight = Flight::Between(Host().WorldPosition().Flat(),
                            UIUtility::GetHeaderObjectUIPosition(FlightTarget(Data().Type, Data().Code)));
  _flight.Seconds += _isRare ? 0.5f : _isStrong ? 0.3f : 0;

  PlaySe(SoundConstant::SoundSorceMoveDrop);
  if (_rareGlowEffect) std::exchange(_rareGlowEffect, {})->Stop();
  Host().ToFront();
  PlayHere(_isRare ? EffectType::CommonCirclelight : EffectType::CommonGlitterbutton);
  const EffectCustomData trail = _flight.ToEffectData();
  PlayHere(_isRare ? EffectType::CommonRaredropribbon : EffectType::CommonDropribbon, &trail);
}

void DropItemView::PlayHere(EffectType type, const EffectCustomData* flight) {
  Play(type, *Host().Parent(), Host().Position(), SceneCanvas::GlobalUI::Base,
       flight ? std::optional(*flight) : std::nullopt);
}

void DropItemView::Fly() {
  const float part = std::min(_time / _flight.Seconds, 1.f), scale = _flight.ScaleAt(part, 1.1f, 1.3f, 0.7f);
  Host().SetWorldPosition({_flight.PositionAt(part), Host().WorldPosition().z});
  Host().SetScale({scale, scale});
  if (part >= 1) OnCollectEnd();
}

void DropItemView::OnCollectEnd() {
  _state = State::Idle;
  Node* const target = UIUtility::GetHeaderObjectTransform(FlightTarget(Data().Type, Data().Code));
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

/// The part of a drop that takes touches. It has no clicks: a quick press on what lies below is no second click.
class DropTouchArea final : public InteractiveUIComponent {
 public:
  unsigned HandledEvents() const override { return Tap & ~Click; }
};

REGISTER_COMPONENT(DropTouchArea);
REGISTER_COMPONENT(DropItemView);

}  // namespace Halvo
