#include "tools/bench/Bench.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL_events.h>
#include <malloc.h>

#include <chrono>
#include <stdexcept>

#include "engine/render/Window.h"
#include "engine/scene/World.h"
#include "tools/bench/Rows.h"
#include "tools/heap/Heap.h"

namespace Bench {

std::vector<NamedRow>& Rows() {
  static std::vector<NamedRow> rows;
  return rows;
}

Row::Row(std::string name, double limit, std::function<Result()> measure, const char* file) {
  Rows().push_back({std::move(name), limit, std::move(measure), file});
}

namespace {

double Seconds(const std::function<void()>& call, int times) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < times; ++i) call();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / times;
}

/// Returns a number of calls for which the clock is precise enough.
int TimesFor(const std::function<void()>& call) {
  constexpr double TURN = 0.01;
  call();  // the first call may have to prepare something
  const double once = Seconds(call, 1);
  return once >= TURN ? 1 : int(TURN / std::max(once, 1e-8)) + 1;
}

}  // namespace

Result Compare(const std::function<void()>& ours, const std::function<void()>& reference, int turns) {
  const int oursTimes = TimesFor(ours), referenceTimes = TimesFor(reference);
  Result best{1e9, 1e9};
  for (int i = 0; i < turns; ++i) {
    best.ours = std::min(best.ours, Seconds(ours, oursTimes));
    best.reference = std::min(best.reference, Seconds(reference, referenceTimes));
  }
  return best;
}

size_t Allocations(const std::function<void()>& call) {
  const size_t before = CountHeapAllocations();
  call();
  return CountHeapAllocations() - before;
}

double Memory() {
  const auto heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd);
}

void DrawFrame() {
  SDL_Event uncovered{.type = SDL_WINDOWEVENT};
  uncovered.window.event = SDL_WINDOWEVENT_EXPOSED;  // makes the game draw the window again
  SDL_PushEvent(&uncovered);
  Engine::World::Step(1 / 30.0);
  glFinish();
}

Result MeasureLongestFrame(const std::function<void(const PlayFrame& frame)>& work, int turns) {
  StallTurns all;
  while (turns-- > 0) all.Add(work);
  return all.Longest();
}

void StallTurns::Add(const std::function<void(const PlayFrame& frame)>& work) {
  using Clock = std::chrono::steady_clock;
  if (!Engine::Window::IsOpen()) throw std::logic_error("without a window no frame is drawn");
  Clock::time_point last = Clock::now();
  const auto timed = [&last] {
    DrawFrame();
    const auto now = Clock::now();
    return std::chrono::duration<double>(now - std::exchange(last, now)).count();
  };
  std::array<double, 31> resting;
  for (double& frame : resting) frame = timed();
  std::ranges::nth_element(resting, resting.begin() + resting.size() / 2);
  const double usual = _usual.emplace_back(resting[resting.size() / 2]);
  auto& frames = _turns.emplace_back();
  last = Clock::now();
  work([&] { frames.push_back(timed() / usual); });
  frames.push_back(timed() / usual);  // includes what the work did after its last frame
}

Result StallTurns::Longest() const {
  const auto [shortest, longest] = std::ranges::minmax(_turns, {}, &std::vector<double>::size);
  const size_t near = std::max<size_t>(3, longest.size() - shortest.size());
  double worst = 0;
  for (size_t i = 0; i < shortest.size(); ++i) {
    double lowest = 1e9;
    for (const auto& turn : _turns) {
      const auto from = turn.begin() + std::ptrdiff_t(i - std::min(i, near));
      lowest =
          std::min(lowest, *std::max_element(from, turn.begin() + std::ptrdiff_t(std::min(turn.size(), i + near + 1))));
    }
    worst = std::max(worst, lowest);
  }
  const double usual = std::ranges::min(_usual);
  return {worst * usual, usual};
}

}  // namespace Bench
