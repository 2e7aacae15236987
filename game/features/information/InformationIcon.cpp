#include "game/features/information/InformationIcon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/GardenSight.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {
namespace {

constexpr Vec2 PRESSED{1.2f, 1.2f};

/// Returns the layer of sparks that play once: above the garden's icons, but below a page that covers them.
const char* SparkLayer() {
  return GardenSight::Cover().empty() ? SortingLayerDefine::FrontUI : SortingLayerDefine::BaseUI;
}

EffectBase* Play(EffectType type, Node* anchor, Vec3 place, const char* layer = SparkLayer()) {
  const float scale = ViewConfiguration::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::InformationUI().ToString(),
                                                                   int(SceneCanvas::InformationUI::Base));
  return YREffectManager::Instance().Play(type, layer, order, anchor, place, {scale, scale});
}

}  // namespace

void InformationIcon::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  HideJustWaitBalloon(false);
  Hide();
}

void InformationIcon::SetLocked(bool isLocked) {
  _isLocked = isLocked;
  _lockFrameImage->Host().SetActive(isLocked);
  _lockIconImage->Host().SetActive(isLocked);
}

void InformationIcon::SetSelect(bool isSelect, bool isEffect) {
  Image& light = _selectImage->ImageComponent();
  Motion::Cancel(light);
  Motion::Fade(light, isSelect ? 1 : 0, isSelect ? 0.16f : 0.26f);
  if (isEffect) PlayEffect(EffectType::CommonGlittersmalllongyw);
}

// ---- Touches

void InformationIcon::OnDownMotion() {
  const auto& motion = MotionParameter::Instance();
  Host().SetScale({1, 1});
  Motion::Scale(Host(), PRESSED, motion.UIBtnOverDuration).With(motion.UIBtnOverEase);
}

void InformationIcon::OnUpMotion() {
  const auto& motion = MotionParameter::Instance();
  Host().SetScale(PRESSED);
  Motion::Scale(Host(), {1, 1}, motion.UIBtnOutDuration).With(motion.UIBtnOutEase);
}

// ---- Effects and balloons

EffectBase* InformationIcon::PlayEffect(EffectType type, Vec3 offset) const { return Play(type, &Host(), offset); }
EffectBase* InformationIcon::PlayLoop(EffectType type) const {
  return Play(type, &Host(), {}, SortingLayerDefine::BaseUI);
}
void InformationIcon::PlayEffectInColumn(EffectType type) const { Play(type, Host().Parent(), Host().Position()); }

void InformationIcon::ShowJustWaitBalloon(float delay, double seconds) {
  if (_justWaitBalloon) _justWaitBalloon->ShowUIMotion(delay, seconds);
}
void InformationIcon::HideJustWaitBalloon(bool doMotion) {
  if (_justWaitBalloon) _justWaitBalloon->HideUIMotion(doMotion);
}

// ---- Icons with a count

void InformationCountIcon::UpdateNotification(int count) {
  constexpr int TOO_MANY = 100;
  _notificationCount = count;
  if (count < 1) return _notiImage->Hide();
  _notiText->SetText(count < TOO_MANY ? std::to_string(count) : "");
  _notiImage->Show();
}

void InformationBbsIcon::SetTint(uint32_t color) {
  _backgroundImage->SetColor(color);
  _iconImage->SetColor(color);
}

REGISTER_COMPONENT(InformationNewsIcon);
REGISTER_COMPONENT(InformationBbsIcon);

}  // namespace Halvo
