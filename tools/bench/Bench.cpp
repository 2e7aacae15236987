#include "tools/bench/Bench.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL_events.h>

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

Row::Row(std::string name, std::function<Result()> measure) { Rows().push_back({std::move(name), std::move(measure)}); }

namespace {

double Seconds(const std::function<void()>& call, int times) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < times; ++i) call();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / times;
}

/// So many calls that the clock's own steps do not matter.
int TimesFor(const std::function<void()>& call) {
  constexpr double TURN = 0.01;
  call();  // the first one may have much to prepare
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
  const size_t before = HeapCalls();
  call();
  return HeapCalls() - before;
}

void DrawFrame() {
  SDL_Event uncovered{.type = SDL_WINDOWEVENT};
  uncovered.window.event = SDL_WINDOWEVENT_EXPOSED;  // what it showed is lost
  SDL_PushEvent(&uncovered);
  Engine::World::Step(1 / 30.0);
  glFinish();
}

Result Stall(const std::function<void(const std::function<void()>& frame)>& work, int turns) {
  using Clock = std::chrono::steady_clock;
  if (!Engine::Window::IsOpen()) throw std::logic_error("without a window no frame is drawn");
  Clock::time_point last;
  const auto timed = [&last] {
    DrawFrame();
    const auto now = Clock::now();
    return std::chrono::duration<double>(now - std::exchange(last, now)).count();
  };
  Result best{1e9, 1};
  for (int turn = 0; turn < turns; ++turn) {
    std::array<double, 31> usual;
    last = Clock::now();
    for (double& frame : usual) frame = timed();
    std::ranges::nth_element(usual, usual.begin() + usual.size() / 2);
    double longest = 0;
    last = Clock::now();
    work([&] { longest = std::max(longest, timed()); });
    longest = std::max(longest, timed());  // with what the work did after its last frame
    const double median = usual[usual.size() / 2];
    if (longest / median < best.ours / best.reference) best = {longest, median};
  }
  return best;
}

}  // namespace Bench
