#pragma once
// The animations that a skeleton plays: one after another on each track.
#include "engine/async/Event.h"
#include "engine/async/Task.h"
#include "engine/motion/Pose.h"

namespace Engine {

/// An animation on one of a skeleton's tracks. Awaiting it waits until it has played once, and throws a CancelledError
/// if another animation replaces it before.
class Track {
 public:
  std::string Name;
  int Number = 0;
  Event<> Started, Completed, Ended;  // `Completed` is raised after each repetition

  /// Returns whether the animation has played at least once.
  bool Done() const { return !_progress || _progress->done; }
  class Wait;
  Wait operator co_await() const;

 private:
  friend class Playback;
  struct Progress {
    bool done = false, over = false;  // `over`: the animation has played once or never will
    bool isEndReported = false;       // `Ended` was raised
    Queue waiting;
    void End(bool played);
  };
  std::shared_ptr<Progress> _progress;
};

class Playback {
 public:
  enum class EventType { Started, Completed, Ended, Signal };
  using Listener = Callback<void(EventType, const Track&, const std::string& signal)>;

  Playback() = default;
  Playback(const Playback&) = delete;
  ~Playback() { Show(nullptr); }

  void Show(const SkeletonData* data);
  /// `mix`: crossfade in seconds; negative: the time set for this pair of animations. An empty name fades the track
  /// out.
  Track Play(int track, std::string_view name, bool loop, float mix);
  Track Queue(int track, std::string_view name, bool loop, float mix, float delay);
  void Clear(int track);
  Track Current(int track) const;
  std::vector<int> Tracks() const;
  void Mix(std::string_view from, std::string_view to, float seconds);

  void Advance(double dt);
  /// Sets the pose for the current time. Leaves it unchanged if nothing plays.
  void Apply(Pose& pose) const;
  const Pose& Rest() const { return _rest; }
  /// Reports all events since the last call.
  void DispatchEvents(const Listener& listener);

 private:
  using Animation = SkeletonData::Animation;
  struct Entry {
    Track track;
    const Animation* animation;  // null: fades the previous animation out
    bool loop;
    float requestedMix;  // crossfade as given to Play(); negative: the time set for the pair
    double mix = 0, time = 0;
    double pass = 0, reported = 0;  // start of the current repetition, and time up to which signals were reported
    double after = 0;               // starts when the previous entry has played this long
    std::unique_ptr<Entry> from;    // previous entry, until the crossfade has ended
    double Length() const { return animation ? animation->Length : mix; }
  };
  struct TrackQueue {
    int number;
    std::unique_ptr<Entry> now;
    std::vector<std::unique_ptr<Entry>> next;
  };
  struct PendingEvent {
    EventType what;
    Track track;
    std::string signal;
  };

  TrackQueue& Get(int number);
  std::unique_ptr<Entry> Make(int track, std::string_view name, bool loop, float mix);
  void Begin(TrackQueue& queue, std::unique_ptr<Entry> entry);
  void Drop(Entry& entry);
  void Drop(TrackQueue& queue);
  float MixTime(const Entry& from, const Entry& to) const;
  void Advance(Entry& entry, double dt);
  void Signal(Entry& entry, double until);
  void Apply(Pose& pose, const Entry& entry, const Entry* next, float rest) const;

  const SkeletonData* _data = nullptr;
  Pose _rest;
  std::vector<TrackQueue> _queues;  // sorted by number
  std::vector<SkeletonData::MixTime> _mixes;
  std::vector<PendingEvent> _events;
};

class Track::Wait final : public Detail::SuspendedWaiter {
 public:
  explicit Wait(const Track& track) : _progress(track._progress) {}
  bool await_ready() { return !_progress || _progress->over; }
  void await_resume() {
    if (_progress && !_progress->done) throw CancelledError();
  }

 private:
  void Suspend() override { _progress->waiting.Add(*this); }
  std::shared_ptr<Progress> _progress;
};
inline Track::Wait Track::operator co_await() const { return Wait(*this); }

}  // namespace Engine
