#include "engine/motion/Playback.h"

#include "engine/base/Log.h"

namespace Engine {

constexpr double EARLY = 1e-4;  // seconds, as for timers
constexpr double FOR_EVER = std::numeric_limits<double>::infinity();

// ---- Tracks

void Playback::Show(const SkeletonData* data) {
  for (Lane& lane : _lanes) Drop(lane);
  _lanes.clear();
  _data = data;
  _rest = data ? Pose(*data) : Pose();
}

Playback::Lane& Playback::Get(int number) {
  const auto place = std::ranges::lower_bound(_lanes, number, {}, &Lane::number);
  if (place != _lanes.end() && place->number == number) return *place;
  return *_lanes.insert(place, Lane{number, nullptr, {}});
}

std::unique_ptr<Playback::Entry> Playback::Make(int track, std::string_view name, bool loop, float mix) {
  auto entry = std::make_unique<Entry>(Entry{{}, _data ? _data->Find(name) : nullptr, loop, mix});
  entry->track.Name = name;
  entry->track.Number = track;
  entry->track._progress = std::make_shared<Track::Progress>();
  if (entry->animation || name.empty()) return entry;
  // Completes at once, so that nobody waits for it for ever.
  Log::WriteThrottled(LogLevel::Warning, "a skeleton has no animation \"" + std::string(name) + "\"");
  _news.push_back({EventType::Completed, entry->track, {}});
  _news.push_back({EventType::Ended, entry->track, {}});
  return entry;
}

Track Playback::Play(int track, std::string_view name, bool loop, float mix) {
  auto entry = Make(track, name, loop, mix);
  const Track made = entry->track;
  if (!entry->animation && !name.empty()) return made;
  Lane& lane = Get(track);
  for (auto& queued : std::exchange(lane.next, {})) Drop(*queued);
  Begin(lane, std::move(entry));
  return made;
}

Track Playback::Queue(int track, std::string_view name, bool loop, float mix, float delay) {
  auto entry = Make(track, name, loop, mix);
  const Track made = entry->track;
  if (!entry->animation && !name.empty()) return made;
  Lane& lane = Get(track);
  if (!lane.now) {
    if (delay <= 0) return Begin(lane, std::move(entry)), made;
    lane.now = Make(track, "", false, 0);
    // An empty entry for the delay, which raises no events.
    lane.now->track._progress->done = lane.now->track._progress->told = true;
  }
  const Entry& last = lane.next.empty() ? *lane.now : *lane.next.back();
  entry->after = delay > 0 ? delay : last.pass + last.Length();
  lane.next.push_back(std::move(entry));
  return made;
}

void Playback::Begin(Lane& lane, std::unique_ptr<Entry> entry) {
  if (lane.now) {
    entry->mix = MixTime(*lane.now, *entry);
    Drop(*lane.now);
    _news.push_back({EventType::Ended, lane.now->track, {}});
    if (entry->mix > 0) entry->from = std::move(lane.now);
  }
  _news.push_back({EventType::Started, entry->track, {}});
  lane.now = std::move(entry);
}

/// Ends waiting for an entry that won't be played any further.
void Playback::Drop(Entry& entry) { entry.track._progress->End(false); }

void Playback::Drop(Lane& lane) {
  for (auto& queued : std::exchange(lane.next, {})) Drop(*queued);
  if (!lane.now) return;
  Drop(*lane.now);
  _news.push_back({EventType::Ended, lane.now->track, {}});
  lane.now = nullptr;
}

void Playback::Clear(int track) { Drop(Get(track)); }

Track Playback::Current(int track) const {
  const auto lane = std::ranges::find(_lanes, track, &Lane::number);
  return lane != _lanes.end() && lane->now ? lane->now->track : Track();
}

std::vector<int> Playback::Tracks() const {
  std::vector<int> numbers;
  for (const Lane& lane : _lanes) {
    if (lane.now) numbers.push_back(lane.number);
  }
  return numbers;
}

void Playback::Mix(std::string_view from, std::string_view to, float seconds) {
  _mixes.insert(_mixes.begin(), {std::string(from), std::string(to), seconds});
}

float Playback::MixTime(const Entry& from, const Entry& to) const {
  if (to.wanted >= 0 || !_data) return std::max(to.wanted, 0.f);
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
  for (Lane& lane : _lanes) {
    if (!lane.now) continue;
    Advance(*lane.now, dt);
    if (lane.next.empty() || lane.now->time < lane.next.front()->after - EARLY) continue;
    auto next = std::move(lane.next.front());
    lane.next.erase(lane.next.begin());
    const double since = std::clamp(lane.now->time - next->after, 0.0, dt);
    Begin(lane, std::move(next));
    Advance(*lane.now, since);
  }
}

void Playback::Advance(Entry& entry, double dt) {
  entry.time += dt;
  for (Entry* older = entry.from.get(); older; older = older->from.get()) older->time += dt;
  if (entry.time >= entry.mix - EARLY) entry.from = nullptr;

  const auto& progress = entry.track._progress;
  if (!entry.loop && progress->done) return;
  const double now = entry.time + EARLY, length = entry.Length();
  constexpr int MAX_PASSES = 100;
  for (int pass = 0; pass < MAX_PASSES && now >= entry.pass + length; ++pass) {
    Signal(entry, FOR_EVER);
    progress->End(true);
    _news.push_back({EventType::Completed, entry.track, {}});
    if (!entry.loop) return _news.push_back({EventType::Ended, entry.track, {}});
    entry.told = entry.pass += length;
    if (length <= 0) return;  // at most one repetition per frame
  }
  Signal(entry, now);
}

/// Reports the signals since the last call that were due before `until`.
void Playback::Signal(Entry& entry, double until) {
  const double from = std::exchange(entry.told, until) - entry.pass, to = until - entry.pass;
  if (!entry.animation) return;
  for (auto& [time, signal] : entry.animation->Signals) {
    if (time >= from && time < to) _news.push_back({EventType::Signal, entry.track, signal});
  }
}

void Playback::Apply(Pose& pose) const {
  if (std::ranges::none_of(_lanes, [](auto& lane) { return lane.now != nullptr; })) return;
  pose = _rest;
  for (const Lane& lane : _lanes) {
    if (lane.now) Apply(pose, *lane.now, nullptr, 1);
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

void Playback::DispatchEvents(const Listener& hear) {
  for (auto& [what, track, signal] : std::exchange(_news, {})) {
    if (what == EventType::Ended && std::exchange(track._progress->told, true)) continue;
    if (what == EventType::Started) track.Started();
    if (what == EventType::Completed) track._progress->End(true), track.Completed();
    if (what == EventType::Ended) track.Ended();
    hear(what, track, signal);
  }
}

void Track::Progress::End(bool played) {
  done = done || played;
  over = true;
  while (Waiter* waiter = waiting.Pop()) Loop::ResumeInTasks(*waiter);
}

}  // namespace Engine
