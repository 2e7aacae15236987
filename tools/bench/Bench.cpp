#include "tools/bench/Bench.h"

#include <chrono>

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

}  // namespace Bench
