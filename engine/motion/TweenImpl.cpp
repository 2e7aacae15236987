#include "engine/motion/TweenImpl.h"

#include <ranges>

#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr double EARLY = 1e-4;  // seconds, as for timers: 0.2f is slightly more than 6 frames

std::vector<std::shared_ptr<TweenImpl>> all;  // includes the tweens of sequences
bool someEnded = false;

}  // namespace

/// Ends a tween together with a second owner.
class TweenImpl::Tie final : public Cancellable {
 public:
  explicit Tie(TweenImpl& course) : _course(&course) {}
  void Release() {
    _course = nullptr;
    End();
  }

 private:
  void OnEnd() override {
    if (_course) _course->End();
  }
  TweenImpl* _course;
};

TweenImpl::TweenImpl(unsigned channels, double seconds)
    : _seconds(seconds > EARLY ? seconds : 0), _channels(channels) {}

Tween TweenImpl::Begin(Owner& target, std::shared_ptr<TweenImpl> course) {
  [[maybe_unused]] static const bool joined = [] {
    World::AddFrameFunction(Stage::Tweens, PlayAll);
    World::AddFrameFunction(Stage::Closed, Sweep);
    return true;
  }();
  course->_begin = Loop::TimerStart(Clock::Game);
  all.push_back(course);
  target.Own(course);
  return Tween(std::move(course));
}

void TweenImpl::ForEach(const Owner& target, unsigned channels, void (TweenImpl::*call)()) {
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    TweenImpl& course = *all[i];
    if (!course.OwnedBy(&target) || course.Past()) continue;
    if (channels == Channel::All || (course._channels & channels)) (course.*call)();
  }
}

void TweenImpl::PlayAll() {
  const double now = Loop::Now(Clock::Game);
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    TweenImpl& course = *all[i];
    if (!course._sequence && course.Active()) course.Forward(now - course._begin);
  }
  if (someEnded) Sweep();
}

void TweenImpl::Sweep() {
  someEnded = false;
  const auto ended = std::ranges::stable_partition(all, &TweenImpl::Active);
  const std::vector<std::shared_ptr<TweenImpl>> leaving(std::move_iterator(ended.begin()),
                                                        std::move_iterator(ended.end()));
  all.erase(ended.begin(), ended.end());
  for (auto& course : leaving) course->Forget();
}

/// Returns whether it has ended for good. In a sequence that repeats, it may start again.
bool TweenImpl::Past() const {
  const TweenImpl* outer = _sequence;
  while (outer && outer->_legs == 1) outer = outer->_sequence;
  return _over && !outer;
}

TweenImpl& TweenImpl::Outermost() { return _sequence ? _sequence->Outermost() : *this; }

template <class F> void TweenImpl::Try(F&& call) {
  try {
    call();
  } catch (...) {
    LogError(std::current_exception(), GetOwner());
  }
}

void TweenImpl::OnEnd() {
  someEnded = true;
  _onStart = _onStep = _onEnd = nullptr;
  for (auto& tie : std::exchange(_ties, {})) tie->Release();
  while (Waiter* waiter = _joining.Pop()) Loop::ResumeInTasks(*waiter);
}

void TweenImpl::Forward(double time) {
  time -= _delay;
  if (_over || time < -EARLY) return;
  if (!std::exchange(_running, true)) {
    Try(_onStart);
    if (!Active()) return;
  }
  if (!std::exchange(_started, true)) Try([&] { Start(); });
  const bool over = Active() && ShowAt(std::max(time, 0.0));
  if (_onStep) Try(_onStep);
  if (over && Active()) Finish(time - Legs());
}

void TweenImpl::Back(double time) {
  time -= _delay;
  if (!_running || (time > 0 && time >= Legs())) return;
  ShowAt(std::max(time, 0.0));
  _over = false;
  _running = time > 0;
}

/// Sets the value for a time, and returns whether the tween has reached its end.
bool TweenImpl::ShowAt(double time) {
  const bool over = time >= Legs() - EARLY;
  const int64_t leg = over ? std::max(_legs, 1) - 1 : _seconds > 0 ? int64_t(time / _seconds) : 0;
  double within = over ? _seconds : leg > 0 ? time - double(leg) * _seconds : time;
  if (_back && leg % 2) within = over ? 0 : _seconds - within;
  Try([&] { Show(int(leg), within); });
  return over;
}

void TweenImpl::Finish(double overdue) {
  const Loop::LateCallbackScope since(std::isfinite(overdue) ? overdue : 0);
  const WeakRef<const Owner> owner = _onEnd ? GetOwner() : nullptr;
  const auto onEnd = _onEnd;
  _over = _reached = true;
  if (!_sequence) End();  // before the callback, so that Playing() returns false there
  while (Waiter* waiter = _joining.Pop()) Loop::ResumeInTasks(*waiter);
  try {
    onEnd();
  } catch (...) {
    LogError(std::current_exception(), owner.Get());
  }
}

// ---- Sequences

Sequence::Sequence(const std::vector<std::vector<Tween>>& steps) : TweenImpl(0, 0) {
  for (auto& step : steps) {
    const double begin = _seconds;
    for (auto& tween : step) {
      const auto& course = tween.GetImpl();
      if (!course) continue;
      course->_sequence = this;
      _parts.push_back({course, begin});
      _seconds = std::max(_seconds, begin + course->_delay + course->Legs());
    }
  }
}

void Sequence::Show(int leg, double time) {
  if (leg > _leg) {  // first completes the previous loop
    Run(_back && _leg % 2 ? 0 : _seconds);
    if (!_back) Run(0);
  }
  _leg = leg;
  Run(time);
}

/// Tweens that change the same value are updated in order, or in reverse order on the way back.
void Sequence::Run(double time) {
  const auto play = [time](const Part& part, void (TweenImpl::*way)(double)) {
    if (part.course->Active()) (part.course.get()->*way)(time == FOR_EVER ? time : time - part.begin);
  };
  if (time >= std::exchange(_time, time)) {
    for (auto& part : _parts) play(part, &TweenImpl::Forward);
  } else {
    for (auto& part : std::views::reverse(_parts)) play(part, &TweenImpl::Back);
  }
}

void Sequence::OnEnd() {
  for (auto& part : _parts) {
    part.course->_sequence = nullptr;
    part.course->End();
  }
  TweenImpl::OnEnd();
}

// ---- Handles

Tween& Tween::Delay(float seconds) {
  _course->_delay = std::max(seconds, 0.f);
  return *this;
}

Tween& Tween::With(Easing easing) {
  _course->_easing = std::move(easing);
  return *this;
}

Tween& Tween::Loops(int legs, bool back) {
  _course->_legs = std::max(legs, 0);
  _course->_back = back;
  return *this;
}

Tween& Tween::OnStart(Callback<void()> call) {
  _course->_onStart = std::move(call);
  return *this;
}

Tween& Tween::OnStep(Callback<void()> call) {
  _course->_onStep = std::move(call);
  return *this;
}

Tween& Tween::OnEnd(Callback<void()> call) {
  _course->_onEnd = std::move(call);
  return *this;
}

Tween& Tween::BindTo(Owner& owner) {
  if (!_course->Active()) return *this;
  const auto tie = std::make_shared<TweenImpl::Tie>(*_course);
  _course->_ties.push_back(tie);
  owner.Own(tie);
  return *this;
}

void Tween::Cancel() {
  if (const auto course = _course) course->Kill();
}

void Tween::Complete() {
  const auto course = _course;
  if (Playing()) course->Complete();
}

bool Tween::Playing() const { return _course && _course->Active() && !_course->_over; }

Tween::Wait Tween::operator co_await() const { return Wait(_course); }

bool Tween::Wait::await_ready() { return !_course || !_course->Active() || _course->_reached; }

void Tween::Wait::Suspend() { _course->_joining.Add(*this); }

void Tween::Wait::await_resume() {
  if (_course && !_course->_reached) throw CancelledError();
}

}  // namespace Engine
