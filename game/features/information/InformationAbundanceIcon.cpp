#include "game/features/information/InformationAbundanceIcon.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {
namespace {

constexpr float GAUGE_WIDTH = 54, GAUGE_HEIGHT = 27.5f;
constexpr float TAIL_OUT = 346, TAIL_IN = 50;  // degrees between which the squirrel's tail swings
constexpr float AT_ONCE = 0.08f;               // seconds in which the lettering appears
constexpr const char* FULL = "満タンだよ！";

/// Fades the part to `alpha` and back, endlessly.
void PulseTo(const YRImage& part, float alpha, float delay) {
  Motion::Fade(part.ImageComponent(), alpha, 1).With(Ease::InOutSine).Loops(0).Delay(delay);
}

}  // namespace

void InformationAbundanceIcon::SetData(bool isCountUp, float part, bool isBonus, std::string firstMessage,
                                       bool doMotion) {
  _isAvailable = true;
  Show();
  _part = std::clamp(part, 0.0f, 1.0f);
  Motion::Cancel(_rectMask->Host());
  const Vec2 size = isCountUp ? GetCountGaugeSize() : Vec2{GAUGE_WIDTH, (1 - _part) * GAUGE_HEIGHT};
  _rectMask->SetSize(size.x, size.y);
  SetBonus(isBonus);
  const Look look = !isCountUp ? Timer : _part < 1 ? CountUp : Full;
  if (look == Timer) _timerText->SetText("");
  ChangeLook(look, doMotion);
  if (doMotion) return;
  if (look == Timer) _message = std::move(firstMessage);
  if (look == Full && !IsLocked()) _message = FULL;
}

void InformationAbundanceIcon::SetUnAvailable() {
  _isAvailable = false;
  Hide();
}

Vec2 InformationAbundanceIcon::GetCountGaugeSize() const {
  return {GAUGE_WIDTH, MotionParameter::Instance().UIAbundanceGaugeCurve.At(_part) * GAUGE_HEIGHT};
}

// ---- Looks

void InformationAbundanceIcon::ChangeLook(Look look, bool doMotion) {
  const bool isSeen = _isShown && !IsLocked();
  if (const auto effect = std::exchange(_timerLoopEffect, nullptr)) effect->Stop(look == Timer);
  if (look == Timer) _timerLoopEffect = PlayLoop(EffectType::CommonUpsoftparticleloop);
  if (doMotion) {
    if (look == Timer) PlayEffectInColumn(EffectType::CommonGlitterbutton);
    else if (isSeen) PlayEffect(look == Full ? EffectType::CommonGlittersmalllongyw : EffectType::CommonGlitterbutton);
    look == Timer ? Pop(1.1f, 0.34f) : Pop(1.2f, 0.3f);
  }
  // Seconds in which the timer appears and disappears, and in which the other two looks change.
  constexpr float COMES = 0.12f, GOES = 0.16f, OTHERWISE = 0.36f;
  const Ease ease = look == Timer ? Ease::Linear : Ease::OutSine;
  for (const Look one : {CountUp, Full, Timer}) {
    ShowParts(one, one == look, doMotion, look != Timer ? OTHERWISE : one == look ? COMES : GOES, ease);
  }
  if (look == Timer) Pulse(doMotion ? COMES : 0);
  if (look == Full) ShowLettering(doMotion);
  else HideLettering(look == Timer && doMotion, GOES);
  _timerDisplay->Host().SetActive(look == Timer);
  _title->Host().SetActive(look != Timer);
}

void InformationAbundanceIcon::ShowParts(Look look, bool on, bool doMotion, float seconds, Ease ease) {
  const auto& parts = look == CountUp ? _countUp : look == Full ? _full : _timer;
  for (auto& part : parts) {
    Image& image = part->ImageComponent();
    const bool isPlate = look == Full && on && part == parts.front();
    Motion::Cancel(image);
    if (on) part->Show();
    if (!doMotion || !part->IsActive()) {
      part->SetColor(0xFFFFFF, on ? 1 : 0).Host().SetActive(on);
    } else {
      Motion::Fade(image, on ? 1 : 0, isPlate ? AT_ONCE : seconds)
          .With(isPlate ? Ease::Linear : ease)
          .BindTo(*part)
          .OnEnd([part, on] { part->Host().SetActive(on); });
    }
  }
}

void InformationAbundanceIcon::Pulse(float delay) {
  constexpr float MIN[]{0.5f, 0.7f, 0};
  for (size_t i = 0; i < _timer.size(); ++i) PulseTo(*_timer[i], MIN[std::min(i, std::size(MIN) - 1)], delay);
}

void InformationAbundanceIcon::ShowLettering(bool doMotion) {
  Node& letters = _stringImgMax->Host();
  Image& image = _stringImgMax->ImageComponent();
  Motion::Cancel(letters);
  Motion::Cancel(image);
  _stringImgMax->SetColor(0xFFFFFF, doMotion ? 0 : 1).Show();
  if (doMotion) Motion::Fade(image, 1, AT_ONCE).With(Ease::Linear);
  letters.SetScale({});
  const float small = doMotion ? 0.96f : 0.98f, seconds = doMotion ? 1.8f : 2;
  Motion::Scale(letters, {1.08f, 1.08f}, doMotion ? 0.3f : 0.6f)
      .With(Ease::InOutQuad)
      .OnEnd([&letters, small, seconds] {
        Motion::Scale(letters, {small, small}, seconds).With(Ease::InOutQuad).Loops(0);
      });
}

void InformationAbundanceIcon::HideLettering(bool doMotion, float seconds) {
  Node& letters = _stringImgMax->Host();
  Motion::Cancel(letters);
  Motion::Cancel(_stringImgMax->ImageComponent());
  if (!doMotion || !_stringImgMax->IsActive()) return _stringImgMax->Hide();
  Motion::Fade(_stringImgMax->ImageComponent(), 0, seconds).With(Ease::Linear).BindTo(*this).OnEnd([this] {
    _stringImgMax->Hide();
  });
  Motion::Scale(letters, {1.2f, 1.2f}, 0.02f).With(Ease::Linear).OnEnd([&letters] {
    Motion::Scale(letters, {0.3f, 0.3f}, 0.1f).With(Ease::Linear);
  });
}

void InformationAbundanceIcon::Pop(float from, float seconds) {
  _bodyTween.Cancel();
  Host().SetScale({from, from});
  _bodyTween = Motion::Scale(Host(), {1, 1}, seconds).With(Ease::OutBack);
}

// ---- Progress

void InformationAbundanceIcon::UpdateAbundanceHarvestCount(float part) {
  constexpr float UNTIL_FILLING = 1, BACK = 0.4f;
  part = std::min(part, 1.0f);
  if (!_isAvailable || part == _part) return;  // an earlier harvest may still be filling the gauge
  const float seconds = std::max((part - _part) * 3 + 0.6f, 0.0f);
  _part = part;
  if (!IsLocked()) {
    PlayEffect(EffectType::CommonGlitterabsorption, {0, -3.4f});
    const auto& motion = MotionParameter::Instance();
    _bodyTween.Cancel();
    _bodyTween = Motion::Sequence(
        *this, {{Motion::Scale(Host(), {1.1f, 1.1f}, 0.66f).With(motion.UIBtnOverEase).Delay(0.3f)},
                {Motion::Scale(Host(), {1, 1}, BACK).With(motion.UIBtnOutEase).Delay(std::max(seconds, 1.5f) - BACK)}});
  }
  Motion::Cancel(_rectMask->Host());
  Motion::Resize(_rectMask->Host(), GetCountGaugeSize(), seconds)
      .With(Ease::OutQuad)
      .Delay(UNTIL_FILLING)
      .BindTo(*this)
      .OnEnd([this] {
        if (_part == 1) FillUp();
      });
}

void InformationAbundanceIcon::FillUp() {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceAbundanceStart);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceShine);
  ChangeLook(Full, true);
  if (!IsLocked()) ShowMessage(FULL, 1, 5);
}

void InformationAbundanceIcon::UpdateAbundanceTime(float part, std::string timerText, std::string message) {
  if (!_isAvailable) return;
  _timerText->SetText(std::move(timerText));
  part = std::clamp(part, 0.0f, 1.0f);
  Motion::Cancel(_rectMask->Host());
  Motion::Resize(_rectMask->Host(), {GAUGE_WIDTH, (1 - part) * GAUGE_HEIGHT}, 1).With(Ease::InCubic);
  if (part == 1) {
    ChangeLook(CountUp, true);
    message = "終了しました";
  }
  if (message.empty()) return;
  if (_isShown) ShowMessage(std::move(message), 0, 4);
  else _message = std::move(message);
}

void InformationAbundanceIcon::ShowMessage(std::string message, float delay, double seconds) {
  if (auto* const balloon = JustWaitBalloon()) balloon->SetText(std::move(message));
  ShowJustWaitBalloon(delay, seconds);
}

// ---- Showing and hiding

void InformationAbundanceIcon::ShowInformationIcon(float delay) {
  _isShown = true;
  if (!_isAvailable) return;
  if (!_message.empty()) ShowMessage(std::exchange(_message, {}), 1, 5);
  if (!_isBonus) return;
  Node& tail = _risuTail->Host();
  Motion::Cancel(tail);
  Motion::Turn(tail, 0, 0.3f).With(Ease::InOutExpo).Delay(delay).BindTo(*this).OnEnd([this] { WagTail(0.8f); });
}

void InformationAbundanceIcon::HideInformationIcon() {
  _isShown = false;
  if (!_isBonus) return;
  Motion::Cancel(_risuTail->Host());
  Motion::Turn(_risuTail->Host(), TAIL_IN, 0.4f);
}

void InformationAbundanceIcon::WagTail(float seconds) {
  Motion::Turn(_risuTail->Host(), TAIL_OUT, seconds).With(Ease::InOutSine).Loops(0);
}

void InformationAbundanceIcon::SetBonus(bool isBonus) {
  _isBonus = isBonus;
  Node &mark = _bonusIcon->Host(), &tail = _risuTail->Host();
  const bool wasThere = mark.Active(), isThere = isBonus && !IsLocked();
  Motion::Cancel(mark);
  Motion::Cancel(tail);
  tail.SetActive(isThere);
  if (!isThere) {
    if (wasThere) Motion::Scale(mark, {}, 0.26f).With(Ease::InQuad).OnEnd([&mark] { mark.SetActive(false); });
    return;
  }
  mark.SetActive(true);
  tail.SetRotation(_isShown ? 0 : TAIL_IN);
  if (_isShown) WagTail(1.2f);
  mark.SetScale(_isShown && !wasThere ? Vec2() : Vec2{1, 1});
  Motion::Scale(mark, {1, 1}, 0.34f).With(Ease::OutBack);
}

void InformationAbundanceIcon::Unlock() {
  const bool wasLocked = IsLocked();
  InformationIcon::Unlock();
  if (wasLocked && _isBonus) SetBonus(true);
}

void InformationAbundanceIcon::SetSelect(bool isSelect, bool isEffect) {
  InformationIcon::SetSelect(isSelect, isEffect);
  const auto* const balloon = JustWaitBalloon();
  if (isSelect && balloon && balloon->WillAutoHide()) HideJustWaitBalloon(true);
}

REGISTER_COMPONENT(InformationAbundanceIcon);

}  // namespace Halvo
