#include "game/features/quest/QuestStepIconView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/quest/QuestEffects.h"
#include "game/framework/MotionParameter.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr float SELECTED_SCALE = 1.2f, SOON = 0.1f;
static constexpr Vec2 TEXT_PLACE{0.65f, 0};
static constexpr Vec2 ABOVE_THE_NUMBER{24, 15};  // position of the balloon on the current step

// ---- Parts

void QuestStepIconView::OnWake() {
  InteractiveUIComponent::OnWake();
  UnsetPresentChanceTarget();
}

void QuestStepIconView::InitNextLineType(bool isDown) {
  _background->SetPosition(0, isDown ? 1 : 1.5f);
  _dotLine->Rotate(isDown ? -9.5f : 10.56f).SetPosition(isDown ? Vec2{24, -15.3f} : Vec2{21.7f, -18.4f});
  _rainbowLine->SetImage(QuestSprite(isDown ? "quest-rainbow-down" : "quest-rainbow-up"));
  _rainbowLine->SetSize(52, isDown ? 19 : 21).SetPosition(isDown ? Vec2{24.4f, -27.8f} : Vec2{23.9f, -22});
}

void QuestStepIconView::HideNextLine() {
  _isLast = true;
  _dotLine->Hide();
  _rainbowLine->Hide();
}

void QuestStepIconView::SetPresentChanceTarget(const std::string& status, const std::string& type) {
  _presentStatus = status;
  _presentBalloon->SetImage(QuestSprite(status == "finished" ? "quest-present-off" : "quest-present"));
  _presentBox->SetImage(Resources::Get<Sprite>(type == "previous" ? "ui/box-present" : "ui/box-first"));
  _presentBalloon->Show();
}

void QuestStepIconView::ShowMarker(const QuestPanelFormat& format, Vec2 place) {
  _markerPlace = place;
  if (!_currentIcon) {
    const auto picture = QuestSprite(format.CurrentStepIcon == "EventStepIcon"       ? "quest-here-event"
                                     : format.CurrentStepIcon == "MiniEventStepIcon" ? "quest-here-mini"
                                                                                     : "quest-here-base");
    constexpr Vec2 SIZE{23, 26};
    constexpr float TURN = 3.21f;
    _currentIcon = UIComponentFactory::Instance().CreateImage(SIZE.x, SIZE.y, 0xFFFFFF, 1);
    _currentIcon->SetImage(picture).Rotate(TURN).AddTo(*this);
    _currentIcon->SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f}).SetPivot({0.5f, 0.5f});
    _currentIcon->ImageComponent().Touchable = false;
  }
  _currentIcon->Show();
  Motion::Cancel(_currentIcon->Host());
  _currentIcon->SetPosition(place);
}

void QuestStepIconView::HideMarker() {
  if (!_currentIcon) return;
  _currentIcon->Hide();
  Motion::Cancel(_currentIcon->Host());
  _currentIcon->SetPosition(_markerPlace);
  _currentIcon->Host().SetScale({1, 1});
}

/// Shows a rainbow to the next step if this step is cleared, otherwise dots.
void QuestStepIconView::ShowLine(bool isClear, bool isNowClear, float seconds) {
  Motion::Cancel(_dotLine->ImageComponent());
  Motion::Cancel(_rainbowLine->ImageComponent());
  _dotLine->SetColor(0xFFFFFF);
  _rainbowLine->SetColor(0xFFFFFF);
  if (_isLast) return;
  if (!isClear) {
    _dotLine->Show();
    return _rainbowLine->Hide();
  }
  _rainbowLine->Show();
  if (!isNowClear) return _dotLine->Hide();
  Motion::Fade(_dotLine->ImageComponent(), 0, SOON).BindTo(*this).OnEnd([this] { _dotLine->Hide(); });
  _rainbowLine->SetColor(0xFFFFFF, 0);
  Motion::Fade(_rainbowLine->ImageComponent(), 1, seconds);
}

void QuestStepIconView::Glow(float alpha, float seconds, float delay) {
  auto& glow = _backgroundSelected->ImageComponent();
  Motion::Cancel(glow);
  if (seconds == 0) glow.Tint.a = alpha;
  else Motion::Fade(glow, alpha, seconds).With(Ease::OutCubic).Delay(delay);
}

void QuestStepIconView::ScaleBackground(float scale, float seconds, Easing ease, float delay) {
  Motion::Cancel(_background->Host());
  if (seconds == 0) _background->Host().SetScale({scale, scale});
  else Motion::Scale(_background->Host(), {scale, scale}, seconds).With(ease).Delay(delay);
}

void QuestStepIconView::Glitter() {
  PlayQuestEffect(EffectType::CommonGlittersmalllongyw, Host(), _background->Host().Position().Flat());
}

// ---- Balloon

/// Returns the balloon's scale and position at rest.
QuestStepIconView::BalloonPose QuestStepIconView::PoseOfBalloon() const {
  if (_presentStatus == "current")
    return _isCurrentStep ? BalloonPose{1.05f, ABOVE_THE_NUMBER} : BalloonPose{0.95f, {14, 5}};
  return {0.8f, _isCurrentStep ? ABOVE_THE_NUMBER : Vec2{15, 4}};
}

void QuestStepIconView::MoveBalloon(BalloonPose pose, float scaleSeconds, float moveSeconds, float delay) {
  Node& balloon = _presentBalloon->Host();
  Motion::Cancel(balloon);
  if (moveSeconds == 0) {
    balloon.SetScale({pose.Scale, pose.Scale});
    _presentBalloon->SetPosition(pose.Place);
    return;
  }
  Motion::Scale(balloon, {pose.Scale, pose.Scale}, scaleSeconds).With(Ease::OutCubic).Delay(delay);
  Motion::Move(balloon, pose.Place, moveSeconds).With(Ease::OutCubic).Delay(delay);
}

void QuestStepIconView::RestBalloon() {
  if (_presentBalloon->IsActive() && !_presentStatus.empty()) MoveBalloon(PoseOfBalloon(), 0.3f, 0.3f);
}

// ---- Current step

void QuestStepIconView::SetCurrentImage(const QuestPanelFormat& format, bool doMotion) {
  constexpr BalloonPose HERE{1.05f, ABOVE_THE_NUMBER}, LAST{0.8f, ABOVE_THE_NUMBER};
  _isCurrentStep = true;
  ShowLine(false, false, 0);
  ShowMarker(format, {format.CurrentStepIconX, format.CurrentStepIconY});
  _stepText->SetOutline(0xFFFFFF, 0, 0).SetFontSize(11).MeshTextCharacterSpacing(-4.5f).SetColor(0x60C3A4);
  const Vec2 text{_stepText->Text().size() > 1 ? 11.3f : 10.36f, 4.3f};
  Motion::Cancel(_stepText->Host());
  if (doMotion) Motion::Move(_stepText->Host(), text, 0.3f).With(Ease::OutCubic).Delay(SOON);
  else _stepText->SetPosition(text);
  ScaleBackground(SELECTED_SCALE, doMotion ? 0.3f : 0, Ease::OutCubic, SOON);
  if (_isSelected) Glow(1, doMotion ? 0.3f : 0, SOON);
  if (!doMotion) return MoveBalloon(HERE, 0, 0);
  if (_presentStatus != "current" && _isLast) MoveBalloon(LAST, 0.6f, 0.3f);
  else MoveBalloon(HERE, 0.3f, 0.3f, SOON);
  Glitter();
}

void QuestStepIconView::UnsetCurrentImage(uint32_t color, bool isClear, bool isNowClear, bool doMotion) {
  const float seconds = doMotion ? 0.3f : 0;
  _isCurrentStep = false;
  ShowLine(isClear, isNowClear, doMotion ? 0.4f : 0);
  if (isClear) MoveBalloon({0.8f, {15, 4}}, seconds, seconds);
  else if (_presentStatus.empty()) UnsetPresentChanceTarget();
  else MoveBalloon(PoseOfBalloon(), 0.3f, 0.3f);
  HideMarker();
  ScaleBackground(1, seconds, Ease::OutBack, SOON);
  if (!_isSelected) Glow(0, seconds);
  Motion::Cancel(_stepText->Host());
  if (doMotion) Motion::Move(_stepText->Host(), TEXT_PLACE, seconds).With(Ease::OutCubic);
  else _stepText->SetPosition(TEXT_PLACE);
  _stepText->SetColor(color);
}

// ---- Selected page

void QuestStepIconView::Select(bool normalChange) {
  _isSelected = true;
  Glow(1, 0.2f);
  if (!normalChange) return;
  const auto& motion = MotionParameter::Instance();
  Node& back = _background->Host();
  const float rest = _isCurrentStep ? SELECTED_SCALE : 1, swollen = _isCurrentStep ? 1.4f : SELECTED_SCALE;
  Motion::Cancel(back);
  back.SetScale({swollen, swollen});
  Motion::Scale(back, {rest, rest}, motion.UIBtnOutDuration).With(motion.UIBtnOutEase);
  if (_isCurrentStep && _currentIcon) {
    Node& marker = _currentIcon->Host();
    Motion::Cancel(marker);
    marker.SetScale({1, 1});
    _currentIcon->SetPosition(_markerPlace);
    Motion::MoveY(marker, _markerPlace.y + 8, 0.24f).With(Ease::OutQuad).Loops(4);
  }
  if (!_presentBalloon->IsActive() || _presentStatus.empty()) return;
  const BalloonPose pose = PoseOfBalloon();
  if (_presentStatus != "current") return MoveBalloon(pose, 0.6f, 0.3f);
  Node& balloon = _presentBalloon->Host();
  Motion::Cancel(balloon);
  balloon.SetScale({pose.Scale, pose.Scale});
  Motion::Scale(balloon, Vec2{1, 1} * (pose.Scale + 0.05f), 0.6f).With(Ease::InOutSine).Loops(0);
  Motion::Move(balloon, pose.Place, 0.3f).With(Ease::OutCubic);
}

void QuestStepIconView::Unselect(bool normalChange) {
  _isSelected = false;
  Glow(0, 0.3f);
  if (!normalChange) return;
  ScaleBackground(_isCurrentStep ? SELECTED_SCALE : 1, 0.3f, Ease::OutBack);
  RestBalloon();
}

// ---- Icon of the first page

void QuestTopIconView::HideSelectIcon() {
  HideCurrentIcon = true;
  if (_currentIcon) _currentIcon->Hide();
}

void QuestTopIconView::SetCurrentImage(const QuestPanelFormat& format, bool doMotion) {
  _isCurrentStep = true;
  ShowLine(false, false, 0);
  if (!HideCurrentIcon) ShowMarker(format, {56, -1.2f});
  ScaleBackground(1, doMotion ? 0.3f : 0, Ease::OutCubic);
  if (_isSelected) Glow(1, doMotion ? 0.3f : 0);
  if (doMotion) Glitter();
}

void QuestTopIconView::UnsetCurrentImage(uint32_t, bool isClear, bool isNowClear, bool doMotion) {
  _isCurrentStep = false;
  ShowLine(isClear, isNowClear, 0.4f);
  HideMarker();
  ScaleBackground(1, doMotion ? 0.3f : 0, Ease::OutBack, SOON);
  if (!_isSelected) Glow(0, doMotion ? 0.3f : 0);
}

void QuestTopIconView::Select(bool normalChange) {
  _isSelected = true;
  Glow(1, 0.24f);
  if (!normalChange) return;
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(_background->Host());
  _background->Host().SetScale({1.06f, 1.06f});
  Motion::Scale(_background->Host(), {1, 1}, motion.UIBtnOutDuration + 0.1f).With(motion.UIBtnOutEase);
}

void QuestTopIconView::Unselect(bool normalChange) {
  _isSelected = false;
  Glow(0, 0.3f);
  if (normalChange) ScaleBackground(1, 0.3f, Ease::OutBack);
}

// ---- Bookmarks

void QuestTypeSelectButton::Put(float x, const SpriteRef& picture) {
  _button->SetPosition(x, _button->Y());
  if (picture) _button->SetImage(picture);
}

void QuestTypeSelectButton::Disable() {
  Put(ASIDE, _disableBackground);
  _button->UseDisableColor = false;
  _button->Disable();
}

void QuestTypeSelectButton::Enable() {
  _button->UseDisableColor = false;
  _button->Enable();
  Unselect();
}

REGISTER_COMPONENT(QuestStepIconView);
REGISTER_COMPONENT(QuestTopIconView);
REGISTER_COMPONENT(QuestTypeSelectButton);

}  // namespace Halvo
