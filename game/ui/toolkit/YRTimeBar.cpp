#include "game/ui/toolkit/YRTimeBar.h"

#include "engine/scene/Kinds.h"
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
  constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
  StopTimer();
  const Ticks left = VeskClock::TimeSpanFromNow(_end);
  const bool over = left <= Ticks::zero();
  const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();

  const auto text = [&]() -> std::string {
    if (seconds >= DAY) return StringUtility::join("あと", seconds / DAY, "日");
    if (seconds >= HOUR) return StringUtility::join("あと", seconds / HOUR, "時間");
    if (seconds >= 10 * MINUTE) {
      return StringUtility::join("あと", Format::D2(int(seconds / MINUTE)), ":", Format::D2(int(seconds % MINUTE)));
    }
    return StringUtility::SizeTag(uint32_t(_endStrFontSize), over ? "終了しました" : "もうすぐ終了");
  };
  _statusText->SetText(text());

  const Ticks whole = _end - _start;
  const float part =
      whole > Ticks::zero() ? float(std::clamp(double(left.count()) / double(whole.count()), 0., 1.)) : 0;
  _statusBar->SetPosition((part - 1) * Width(), 0);
  over ? OnComplete() : StartTimer();
}

LAYOUT_KIND(YRTimeBar);

}  // namespace Halvo
