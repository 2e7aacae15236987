#include "game/ui/windows/YRStatusBar.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/Logger.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

// ---- all gauges

void YRStatusBar::OnWake() {
  InteractiveUIComponent::OnWake();
  HideBottomText();
}

YRStatusBar& YRStatusBar::SetProgress(float value, float max) {
  constexpr float EDGES = 7;
  const float part = max > 0 ? std::clamp(value / max, 0.f, 1.f) : 0;
  _barImage->Resize(std::trunc((Width() - EDGES) * part), _barImage->Height());
  return *this;
}

YRStatusBar& YRStatusBar::SetValueTextMessage(std::string text) {
  if (_valueText) _valueText->SetText(std::move(text));
  return *this;
}

YRStatusBar& YRStatusBar::SetValueTextColor(uint32_t color) {
  if (_valueText) _valueText->SetColor(color);
  return *this;
}

YRStatusBar& YRStatusBar::SetOutline(uint32_t color, int distanceX, int distanceY, float alpha) {
  if (_valueText) _valueText->SetOutline(color, float(distanceX), float(distanceY), alpha);
  return *this;
}

YRStatusBar& YRStatusBar::UnsetOutline() {
  if (_valueText) _valueText->UnsetOutline();
  return *this;
}

YRStatusBar& YRStatusBar::SetIconTextMessage(std::string text) {
  if (_iconText) _iconText->SetText(std::move(text));
  return *this;
}

// ---- stamina

void YRStaminaBar::UpdateData(const StaminaData& data) {
  if (data.IsActiveUnlimitedStamina()) return UpdateUnlimitedStaminaData(data, true);
  SetNormalStaminaMode();
  if (data.RecoveryTimeSec >= 1) {
    SetBottomTextMessage("回復まで" + DateUtility::formatDisitColon(data.RecoveryTimeSec));
    ShowBottomText();
  } else {
    HideBottomText();
  }
  SetValueTextMessage(StringUtility::join(data.Value, " / ", data.Max));
  SetProgress(float(data.Value), float(data.Max));
}

void YRStaminaBar::UpdateUnlimitedStaminaData(const StaminaData& data, bool playEffect) {
  constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND;
  SetUnlimitedStaminaMode();
  const int64_t left = data.UnlimitedStamina ? int64_t(data.UnlimitedStamina->LeftMilliSec()) : 0;
  if (left < 1) {
    SetValueTextMessage("終了しました");
    return StopUnlimitedStaminaEffect();
  }
  SetValueTextMessage(left < MINUTE ? "もうすぐ終了"
                                    : DateUtility::formatForUnlimitedStamina(int(left / SECOND),
                                                                             StringUtility::SizeTag(7, "終了まで")));
  if (playEffect) PlayUnlimitedStaminaEffect();
}

void YRStaminaBar::Dress(const SpriteRef& frame, const SpriteRef& bar, const SpriteRef& icon, int fontSize,
                         float indent) {
  _frameImage->SetImage(frame);
  _barImage->SetImage(bar);
  _iconImage->SetImage(icon);
  if (!_valueText) return;
  _valueText->SetFontSize(fontSize).SetOffsetMin(indent, 0);
}

void YRStaminaBar::SetUnlimitedStaminaMode() {
  if (std::exchange(UnlimitedStaminaMode, true)) return;
  Dress(_unlimitedStaminaFrameImage, _unlimitedStaminaBarImage, _unlimitedStaminaIconImage, 9, 4);
  RightButton->Hide();
  HideBottomText();
  SetProgress(1, 1);
}

void YRStaminaBar::SetNormalStaminaMode() {
  if (!std::exchange(UnlimitedStaminaMode, false)) return;
  Dress(_normalFrameImage, _normalBarImage, _normalIconImage, 10, 0);
  RightButton->Show();
  StopUnlimitedStaminaEffect();
  BounceIcon();
}

void YRStaminaBar::SetUnlimitedStaminaEffectSortingOrder(const ProjectScene& scene, int canvasLayer) {
  _scene = scene.ToString();
  _canvasLayer = canvasLayer;
}

void YRStaminaBar::PlayUnlimitedStaminaEffect() {
  if (!UnlimitedStaminaMode) return;
  if (_unlimitedStaminaEffect) {
    _unlimitedStaminaEffect->Play();
    return;
  }
  if (_scene.empty()) {
    Engine::Log::Warning("SetUnlimitedStaminaEffectSortingOrderを呼んでください");
    return;
  }
  const float scale = ViewConfiguration::EffectCanvasScale;
  _unlimitedStaminaEffect =
      YREffectManager::Instance().Play(EffectType::CommonRareglowloop, SortingLayerDefine::FrontUI,
                                       SceneCanvasManager::Instance().GetSortingOrder(_scene, _canvasLayer),
                                       &_iconImage->Host(), {}, Vec2{scale, scale});
}

void YRStaminaBar::PlayUnlimitedStaminaEffectStart() {
  PlayUnlimitedStaminaEffect();
  BounceIcon();
}

void YRStaminaBar::StopUnlimitedStaminaEffect() {
  if (const WeakRef<EffectBase> effect = std::exchange(_unlimitedStaminaEffect, nullptr)) effect->Stop();
}

void YRStaminaBar::OnDestroy() { StopUnlimitedStaminaEffect(); }

void YRStaminaBar::BounceIcon() {
  Node& icon = _iconImage->Host();
  Motion::Complete(icon);
  icon.SetScale({1, 1});
  Motion::Scale(icon, {1.16f, 1.16f}, 0.1f).With(Ease::OutExpo);
  Motion::Scale(icon, {1, 1}, 0.18f).With(Ease::OutBack).Delay(0.1f);
}

REGISTER_COMPONENT(YRStatusBar);
REGISTER_COMPONENT(YRStaminaBar);

}  // namespace Halvo
