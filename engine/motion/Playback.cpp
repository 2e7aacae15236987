#include "engine/motion/Playback.h"

#include "engine/base/Log.h"

namespace Engine {

constexpr double TOLERANCE = 1e-4;  // seconds, as for timers
constexpr double FOR_EVER = std::numeric_limits<double>::infinity();

// ---- Tracks

void Playback::Show(const SkeletonData* data) {
  for (TrackQueue& queue : _queues) Drop(queue);
  _queues.clear();
  _data = data;
  _rest = data ? Pose(*data) : Pose();
}

Playback::TrackQueue& Playback::Get(int number) {
  const auto place = std::ranges::lower_bound(_queues, number, {}, &TrackQueue::number);
  if (place != _queues.end() && place->number == number) return *place;
  return *_queues.insert(place, TrackQueue{number, nullptr, {}});
}

std::unique_ptr<Playback::Entry> Playback::Make(int track, std::string_view name, bool loop, float mix) {
  auto entry = std::make_unique<Entry>(Entry{{}, _data ? _data->Find(name) : nullptr, loop, mix});
  entry->track.Name = name;
  entry->track.Number = track;
  entry->track._progress = std::make_shared<Track::Progress>();
  if (entry->animation || name.empty()) return entry;
  // The returned track completes at once, since awaiting it would never end otherwise.
  Log::WriteThrottled(LogLevel::Warning, "a skeleton has no animation \"" + std::string(name) + "\"");
  _events.push_back({EventType::Completed, entry->track, {}});
  _events.push_back({EventType::Ended, entry->track, {}});
  return entry;
}

Track Playback::Play(int track, std::string_view name, bool loop, float mix) {
  auto entry = Make(track, name, loop, mix);
  const Track made = entry->track;
  if (!entry->animation && !name.empty()) return made;
  TrackQueue& queue = Get(track);
  for (auto& queued : std::exchange(queue.next, {})) Drop(*queued);
  Begin(queue, std::move(entry));
  return made;
}

Track Playback::Queue(int track, std::string_view name, bool loop, float mix, float delay) {
  auto entry = Make(track, name, loop, mix);
  const Track made = entry->track;
  if (!entry->animation && !name.empty()) return made;
  TrackQueue& queue = Get(track);
  if (!queue.now) {
    if (delay <= 0) return Begin(queue, std::move(entry)), made;
    queue.now = Make(track, "", false, 0);
    // An empty entry for the delay, which raises no events.
    queue.now->track._progress->done = queue.now->track._progress->isEndReported = true;
  }
  const Entry& last = queue.next.empty() ? *queue.now : *queue.next.back();
  entry->after = delay > 0 ? delay : last.pass + last.Length();
  queue.next.push_back(std::move(entry));
  return made;
}

void Playback::Begin(TrackQueue& queue, std::unique_ptr<Entry> entry) {
  if (queue.now) {
    entry->mix = MixTime(*queue.now, *entry);
    Drop(*queue.now);
    _events.push_back({EventType::Ended, queue.now->track, {}});
    if (entry->mix > 0) entry->from = std::move(queue.now);
  }
  _events.push_back({EventType::Started, entry->track, {}});
  queue.now = std::move(entry);
}

/// Ends waiting for an entry that won't be played any further.
void Playback::Drop(Entry& entry) { entry.track._progress->End(false); }

void Playback::Drop(TrackQueue& queue) {
  for (auto& queued : std::exchange(queue.next, {})) Drop(*queued);
  if (!queue.now) return;
  Drop(*queue.now);
  _events.push_back({EventType::Ended, queue.now->track, {}});
  queue.now = nullptr;
}

void Playback::Clear(int track) { Drop(Get(track)); }

Track Playback::Current(int track) const {
  const auto queue = std::ranges::find(_queues, track, &TrackQueue::number);
  return queue != _queues.end() && queue->now ? queue->now->track : Track();
}

std::vector<int> Playback::Tracks() const {
  std::vector<int> numbers;
  for (const TrackQueue& queue : _queues) {
    if (queue.now) numbers.push_back(queue.number);
  }
  return numbers;
}

void Playback::Mix(std::string_view from, std::string_view to, float seconds) {
  _mixes.insert(_mixes.begin(), {std::string(from), std::string(to), seconds});
}

float Playback::MixTime(const Entry& from, const Entry& to) const {
  if (to.requestedMix >= 0 || !_data) return std::max(to.requestedMix, 0.f);
  for (const auto* mixes : {&_mixes, &_data->Mixes}) {
    for (auto& mix : *mixes) {
      if (mix.From == from.track.Name && mix.To == to.track.Name) return mix.Seconds;
    }
  }
  return 0;
}

// ---- Time

void Playback::Advance(double dt) {
  if (dt <= 0) return;
  for (TrackQueue& queue : _queues) {
    if (!queue.now) continue;
    Advance(*queue.now, dt);
    if (queue.next.empty() || queue.now->time < queue.next.front()->after - TOLERANCE) continue;
    auto next = std::move(queue.next.front());
    queue.next.erase(queue.next.begin());
    const double since = std::clamp(queue.now->time - next->after, 0.0, dt);
    Begin(queue, std::move(next));
    Advance(*queue.now, since);
  }
}

void Playback::Advance(Entry& entry, double dt) {
  entry.time += dt;
  for (Entry* older = entry.from.get(); older; older = older->from.get()) older->time += dt;
  if (entry.time >= entry.mix - TOLERANCE) entry.from = nullptr;

  const auto& progress = entry.track._progress;
  if (!entry.loop && progress->done) return;
  const double now = entry.time + TOLERANCE, length = entry.Length();
  constexpr int MAX_PASSES = 100;
  for (int pass = 0; pass < MAX_PASSES && now >= entry.pass + length; ++pass) {
    Signal(entry, FOR_EVER);
    progress->End(true);
    _events.push_back({EventType::Completed, entry.track, {}});
    if (!entry.loop) return _events.push_back({EventType::Ended, entry.track, {}});
    entry.reported = entry.pass += length;
    if (length <= 0) return;  // at most one repetition per frame
  }
  Signal(entry, now);
}

/// Reports the signals since the last call that were due before `until`.
void Playback::Signal(Entry& entry, double until) {
  const double from = std::exchange(entry.reported, until) - entry.pass, to = until - entry.pass;
  if (!entry.animation) return;
  for (auto& [time, signal] : entry.animation->Signals) {
    if (time >= from && time < to) _events.push_back({EventType::Signal, entry.track, signal});
  }
}

void Playback::Apply(Pose& pose) const {
  if (std::ranges::none_of(_queues, [](auto& queue) { return queue.now != nullptr; })) return;
  pose = _rest;
  for (const TrackQueue& queue : _queues) {
    if (queue.now) Apply(pose, *queue.now, nullptr, 1);
  }
}

void Playback::Apply(Pose& pose, const Entry& entry, const Entry* next, float rest) const {
  const float part = entry.from ? float(std::min(entry.time / entry.mix, 1.0)) : 1;
  if (entry.from) Apply(pose, *entry.from, &entry, 1 - part);
  if (!entry.animation) return;
  const double length = entry.Length();
  const double time = entry.loop && length > 0 ? std::fmod(entry.time, length) : std::min(entry.time, length);
  pose.Apply(*_data, *entry.animation, float(time), part, next ? next->animation : nullptr, rest);
}

void Playback::DispatchEvents(const Listener& listener) {
  for (auto& [what, track, signal] : std::exchange(_events, {})) {
    if (what == EventType::Ended && std::exchange(track._progress->isEndReported, true)) continue;
    if (what == EventType::Started) track.Started();
    if (what == EventType::Completed) track._progress->End(true), track.Completed();
    if (what == EventType::Ended) track.Ended();
    listener(what, track, signal);
  }
}

void Track::Progress::End(bool played) {
  done = done || played;
  over = true;
  while (Waiter* waiter = waiting.Pop()) Loop::ResumeInTasks(*waiter);
}

}  // namespace Engine
