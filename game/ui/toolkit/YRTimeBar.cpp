#include "game/ui/toolkit/YRTimeBar.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

void YRTimeBar::OnWake() {
  _statusBar->SetSize(Width(), Height());
  _statusBar->SetPosition(0, 0);
  BaseUIComponent::OnWake();
}

void YRTimeBar::SetRestTime(const TermData& term) {
  _start = VeskClock::At(term.Start);
  _end = VeskClock::At(term.End);
  UpdateRestTime();
}

void YRTimeBar::StartTimer() {
  _timer = Every(*this, 1, [this] { UpdateRestTime(); });
}

void YRTimeBar::UpdateRestTime() {
  constexpr int64_t SOON = 10 * 60;
  StopTimer();
  const Ticks left = VeskClock::TimeSpanFromNow(_end);
  const bool over = left <= Ticks::zero();
  const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();

  _statusText->SetText(seconds >= SOON
                           ? DateUtility::RestTime(seconds)
                           : StringUtility::SizeTag(uint32_t(_endStrFontSize), over ? "終了しました" : "もうすぐ終了"));

  const Ticks whole = _end - _start;
  const float part =
      whole > Ticks::zero() ? float(std::clamp(double(left.count()) / double(whole.count()), 0., 1.)) : 0;
  _statusBar->SetPosition((part - 1) * Width(), 0);
  over ? OnComplete() : StartTimer();
}

REGISTER_COMPONENT(YRTimeBar);

}  // namespace Halvo
