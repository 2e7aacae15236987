#include "game/ui/drops/DropCountView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/drops/Bounce.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

void DropCountView::Initialize(Vec2 defaultPosition, std::string_view type, bool isRare) {
  _defaultPosition = defaultPosition;
  SetPosition(defaultPosition);
  constexpr std::pair<std::string_view, uint32_t> COLORS[]{{"stamina", 0xF93B00}, {"furniture", 0xFF8B00},
                                                           {"item", 0xFF8B00},    {"coin", 0xB5AC00},
                                                           {"garden", 0x02B202},  {"gem", 0xA66DF1}};
  for (auto& [name, color] : COLORS) {
    if (name == type) _color = color;
  }
  _isRight = type != "item";
  if (type == "item" && isRare) _color = 0xFF4400;
  _isRare = isRare;
  _valueText->SetAlignment(_isRight ? TextAnchor::Right : TextAnchor::Left).SetFontSize(isRare ? 19 : 18);
  SetAlpha(1);
  Reset();
}

void DropCountView::SetAlpha(float alpha) { _valueText->SetColor(_color, alpha).SetOutline(0xFFFFFF, 1, 1, alpha); }

void DropCountView::AddValue(int val, bool isLast, std::optional<Vec2> initDefaultPos) {
  if (!_isShow) ShowUIMotion(initDefaultPos);
  _hideObserver.Cancel();
  _value += val;
  _from = _dispValue;
  _time = 0;
  _duration = std::lerp(0.12f, 0.5f, std::clamp(float(_value - _dispValue) / 100, 0.f, 1.f));
  if (_value == 1) ShowValue(1);
  if (isLast) _hideObserver = After(*this, 2.6, [this] { HideUIMotion(0); });
}

void DropCountView::OnUpdate(float dt) {
  if (_dispValue == _value) return;
  _time += dt;
  const float part = std::min(_time / _duration, 1.f);
  ShowValue(part < 1 ? _from + int(float(_value - _from) * part) : _value);
}

void DropCountView::ShowValue(int value) {
  if (_dispValue == value) return;
  _dispValue = value;
  _valueText->SetText(StringUtility::join(_isRare ? "+レア " : "+ ", value));
  _valueText->SetSize(_valueText->TextPreferredWidth(), _valueText->Height());
}

void DropCountView::ShowUIMotion(std::optional<Vec2> initDefaultPos) {
  Motion::Cancel(Host());
  Motion::Cancel(*this);
  _isShow = true;
  _defaultPosition = initDefaultPos.value_or(_defaultPosition);
  SetPosition(HiddenX(), _defaultPosition.y - (HelpMode ? 36 : 0));
  Motion::MoveX(Host(), _defaultPosition.x, 0.2f).With(Ease::OutCubic);
  SetAlpha(0);
  Motion::Number(*this, 0, 1, 0.16f, [this](float alpha) { SetAlpha(alpha); }).With(Ease::OutSine);
}

void DropCountView::HideUIMotion(float delay, std::optional<Vec2> initDefaultPos) {
  if (!std::exchange(_isShow, false)) return;
  _defaultPosition = initDefaultPos.value_or(_defaultPosition);
  Motion::MoveX(Host(), HiddenX(), 0.18f).Delay(delay).With(Ease::InCubic);
  Motion::Number(*this, 1, 0, 0.18f, [this](float alpha) { SetAlpha(alpha); })
      .Delay(delay)
      .With(Ease::InSine)
      .OnEnd([this] { Reset(); });
}

void DropCountView::Reset() {
  _dispValue = _value = 0;
  _valueText->SetText("");
}

// ---- basket

void BasketView::Reset() {
  _icon->SetSize(46, 50).SetPosition(-23, 25);
  HideIcon();
}

void BasketView::HideIcon() { BaseUIComponent::Hide(); }

void BasketView::Show() {
  _hideTimer.Cancel();
  Motion::Cancel(Host(), Channel::Scale);
  Host().SetScale({});
  BaseUIComponent::Show();
  Motion::Scale(Host(), {1, 1}, 0.14f).With(Ease::OutExpo);
}

void BasketView::Collect(bool isLast) {
  _hideTimer.Cancel();
  Motion::Cancel(Host(), Channel::Scale);
  Bounce::Start(Host());
  if (isLast) {
    _hideTimer = After(*this, 2.244, [this] {
      Motion::Scale(Host(), {1.2f, 1.2f}, 0.2f).With(Ease::OutExpo);
      Motion::Scale(Host(), {}, 0.28f).Delay(0.2f).With(Ease::InExpo).OnEnd([this] { HideIcon(); });
    });
  }
  if (!Host().Parent()) return;
  const float scale = ViewConfiguration::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::GlobalUI().ToString(),
                                                                   int(SceneCanvas::GlobalUI::Base));
  YREffectManager::Instance().Play(EffectType::CommonGlittersmall, SortingLayerDefine::BaseUI, order, Host().Parent(),
                                   Host().Position(), {scale, scale});
}

REGISTER_COMPONENT(DropCountView);
REGISTER_COMPONENT(BasketView);

}  // namespace Halvo
