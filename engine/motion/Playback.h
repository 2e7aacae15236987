#pragma once
// What a skeleton plays: on each track one animation after the other.
#include "engine/async/Event.h"
#include "engine/async/Task.h"
#include "engine/motion/Pose.h"

namespace Engine {

/// One animation on a track of a skeleton. Awaiting it waits until it has played through once, and throws a
/// CancelledError if it is replaced before.
class Track {
 public:
  std::string Name;
  int Number = 0;
  Event<> Started, Completed, Ended;  // completed after each pass

  /// Whether it has played through once.
  bool Done() const { return !_progress || _progress->done; }
  class Wait;
  Wait operator co_await() const;

 private:
  friend class Playback;
  struct Progress {
    bool done = false, over = false;  // nobody needs to wait any more
    bool told = false;                // of its end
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
  /// A negative mix time stands for the one of this pair. An empty name fades the track out.
  Track Play(int track, std::string_view name, bool loop, float mix);
  Track Queue(int track, std::string_view name, bool loop, float mix, float delay);
  void Clear(int track);
  Track Current(int track) const;
  std::vector<int> Tracks() const;
  void Mix(std::string_view from, std::string_view to, float seconds);

  void Advance(double dt);
  /// If nothing plays, the pose stays as it is.
  void Apply(Pose& pose) const;
  const Pose& Rest() const { return _rest; }
  /// Tells what has happened since the last time.
  void DispatchEvents(const Listener& hear);

 private:
  using Animation = SkeletonData::Animation;
  struct Entry {
    Track track;
    const Animation* animation;  // null: fades out what was there
    bool loop;
    float wanted;  // mix time
    double mix = 0, time = 0;
    double pass = 0, told = 0;    // when the present pass began, and up to when its signals were told
    double after = 0;             // it begins when the one before has played so long
    std::unique_ptr<Entry> from;  // until it is mixed in
    double Length() const { return animation ? animation->Length : mix; }
  };
  struct Lane {
    int number;
    std::unique_ptr<Entry> now;
    std::vector<std::unique_ptr<Entry>> next;
  };
  struct Item {
    EventType what;
    Track track;
    std::string signal;
  };

  Lane& Get(int number);
  std::unique_ptr<Entry> Make(int track, std::string_view name, bool loop, float mix);
  void Begin(Lane& lane, std::unique_ptr<Entry> entry);
  void Drop(Entry& entry);
  void Drop(Lane& lane);
  float MixTime(const Entry& from, const Entry& to) const;
  void Advance(Entry& entry, double dt);
  void Signal(Entry& entry, double until);
  void Apply(Pose& pose, const Entry& entry, const Entry* next, float rest) const;

  const SkeletonData* _data = nullptr;
  Pose _rest;
  std::vector<Lane> _lanes;  // by number
  std::vector<SkeletonData::MixTime> _mixes;
  std::vector<Item> _news;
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
