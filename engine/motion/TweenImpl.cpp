#include "engine/motion/TweenImpl.h"

#include <ranges>

#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr double TOLERANCE = 1e-4;  // seconds, as for timers: 0.2f is slightly more than 6 frames

std::vector<std::shared_ptr<TweenImpl>> all;  // includes the tweens of sequences
bool someEnded = false;

}  // namespace

/// Ends a tween together with a second owner.
class TweenImpl::OwnerLink final : public Cancellable {
 public:
  explicit OwnerLink(TweenImpl& impl) : _impl(&impl) {}
  void Release() {
    _impl = nullptr;
    End();
  }

 private:
  void OnEnd() override {
    if (_impl) _impl->End();
  }
  TweenImpl* _impl;
};

TweenImpl::TweenImpl(unsigned channels, double seconds)
    : _seconds(seconds > TOLERANCE ? seconds : 0), _channels(channels) {}

Tween TweenImpl::Begin(Owner& target, std::shared_ptr<TweenImpl> impl) {
  [[maybe_unused]] static const bool joined = [] {
    World::AddFrameFunction(Stage::Tweens, PlayAll);
    World::AddFrameFunction(Stage::Closed, RemoveEnded);
    return true;
  }();
  impl->_begin = Loop::TimerStart(Clock::Game);
  all.push_back(impl);
  target.Own(impl);
  return Tween(std::move(impl));
}

void TweenImpl::ForEach(const Owner& target, unsigned channels, void (TweenImpl::*call)()) {
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    TweenImpl& impl = *all[i];
    if (!impl.OwnedBy(&target) || impl.HasEnded()) continue;
    if (channels == Channel::All || (impl._channels & channels)) (impl.*call)();
  }
}

void TweenImpl::PlayAll() {
  const double now = Loop::Now(Clock::Game);
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    TweenImpl& impl = *all[i];
    if (!impl._sequence && impl.Active()) impl.Forward(now - impl._begin);
  }
  if (someEnded) RemoveEnded();
}

void TweenImpl::RemoveEnded() {
  someEnded = false;
  const auto ended = std::ranges::stable_partition(all, &TweenImpl::Active);
  const std::vector<std::shared_ptr<TweenImpl>> removed(std::move_iterator(ended.begin()),
                                                        std::move_iterator(ended.end()));
  all.erase(ended.begin(), ended.end());
  for (auto& impl : removed) impl->ReleaseCaptures();
}

/// Returns whether the tween has ended for good. In a sequence that repeats, it may start again.
bool TweenImpl::HasEnded() const {
  const TweenImpl* outer = _sequence;
  while (outer && outer->_loops == 1) outer = outer->_sequence;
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
  for (auto& link : std::exchange(_ownerLinks, {})) link->Release();
  while (Waiter* waiter = _waiting.Pop()) Loop::ResumeInTasks(*waiter);
}

void TweenImpl::Forward(double time) {
  time -= _delay;
  if (_over || time < -TOLERANCE) return;
  if (!std::exchange(_running, true)) {
    Try(_onStart);
    if (!Active()) return;
  }
  if (!std::exchange(_started, true)) Try([&] { Start(); });
  const bool over = Active() && UpdateAt(std::max(time, 0.0));
  if (_onStep) Try(_onStep);
  if (over && Active()) Finish(time - TotalTime());
}

void TweenImpl::Back(double time) {
  time -= _delay;
  if (!_running || (time > 0 && time >= TotalTime())) return;
  UpdateAt(std::max(time, 0.0));
  _over = false;
  _running = time > 0;
}

/// Sets the value for a time, and returns whether the tween has reached its end.
bool TweenImpl::UpdateAt(double time) {
  const bool over = time >= TotalTime() - TOLERANCE;
  const int64_t loop = over ? std::max(_loops, 1) - 1 : _seconds > 0 ? int64_t(time / _seconds) : 0;
  double within = over ? _seconds : loop > 0 ? time - double(loop) * _seconds : time;
  if (_back && loop % 2) within = over ? 0 : _seconds - within;
  Try([&] { Update(int(loop), within); });
  return over;
}

void TweenImpl::Finish(double overdue) {
  const Loop::LateCallbackScope since(std::isfinite(overdue) ? overdue : 0);
  const WeakRef<const Owner> owner = _onEnd ? GetOwner() : nullptr;
  const auto onEnd = _onEnd;
  _over = _reached = true;
  if (!_sequence) End();  // before the callback, so that Playing() returns false there
  while (Waiter* waiter = _waiting.Pop()) Loop::ResumeInTasks(*waiter);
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
      const auto& impl = tween.GetImpl();
      if (!impl) continue;
      impl->_sequence = this;
      _parts.push_back({impl, begin});
      _seconds = std::max(_seconds, begin + impl->_delay + impl->TotalTime());
    }
  }
}

void Sequence::Update(int loop, double time) {
  if (loop > _loop) {  // first completes the previous loop
    Run(_back && _loop % 2 ? 0 : _seconds);
    if (!_back) Run(0);
  }
  _loop = loop;
  Run(time);
}

/// Tweens that change the same value are updated in order, or in reverse order on the way back.
void Sequence::Run(double time) {
  const auto play = [time](const Part& part, void (TweenImpl::*step)(double)) {
    if (part.impl->Active()) (part.impl.get()->*step)(time == FOR_EVER ? time : time - part.begin);
  };
  if (time >= std::exchange(_time, time)) {
    for (auto& part : _parts) play(part, &TweenImpl::Forward);
  } else {
    for (auto& part : std::views::reverse(_parts)) play(part, &TweenImpl::Back);
  }
}

void Sequence::OnEnd() {
  for (auto& part : _parts) {
    part.impl->_sequence = nullptr;
    part.impl->End();
  }
  TweenImpl::OnEnd();
}

// ---- Handles

Tween& Tween::Delay(float seconds) {
  _impl->_delay = std::max(seconds, 0.f);
  return *this;
}

Tween& Tween::With(Easing easing) {
  _impl->_easing = std::move(easing);
  return *this;
}

Tween& Tween::Loops(int loops, bool back) {
  _impl->_loops = std::max(loops, 0);
  _impl->_back = back;
  return *this;
}

Tween& Tween::OnStart(Callback<void()> call) {
  _impl->_onStart = std::move(call);
  return *this;
}

Tween& Tween::OnStep(Callback<void()> call) {
  _impl->_onStep = std::move(call);
  return *this;
}

Tween& Tween::OnEnd(Callback<void()> call) {
  _impl->_onEnd = std::move(call);
  return *this;
}

Tween& Tween::BindTo(Owner& owner) {
  if (!_impl->Active()) return *this;
  const auto link = std::make_shared<TweenImpl::OwnerLink>(*_impl);
  _impl->_ownerLinks.push_back(link);
  owner.Own(link);
  return *this;
}

void Tween::Cancel() {
  if (const auto impl = _impl) impl->Cancel();
}

void Tween::Complete() {
  const auto impl = _impl;
  if (Playing()) impl->Complete();
}

bool Tween::Playing() const { return _impl && _impl->Active() && !_impl->_over; }

Tween::Wait Tween::operator co_await() const { return Wait(_impl); }

bool Tween::Wait::await_ready() { return !_impl || !_impl->Active() || _impl->_reached; }

void Tween::Wait::Suspend() { _impl->_waiting.Add(*this); }

void Tween::Wait::await_resume() {
  if (_impl && !_impl->_reached) throw CancelledError();
}

}  // namespace Engine
