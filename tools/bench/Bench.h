#pragma once
// Measures of hot paths, each beside a reference from the same run.
#include <cstddef>
#include <functional>
#include <string>

namespace Bench {

struct Result {
  double ours = 0, reference = 0;
};

/// One row of the table. Stands at namespace scope in a *Bench.cpp file:
///   const Bench::Row PATH("path", [] { return Bench::Compare([&] { ours(); }, [&] { reference(); }); });
class Row {
 public:
  Row(std::string name, std::function<Result()> measure);
};

/// Seconds for one call of each. They take turns, so that a busy machine slows both, and the best turn of each counts.
Result Compare(const std::function<void()>& ours, const std::function<void()>& reference, int turns = 15);

/// How often the call takes memory from the heap.
size_t Allocations(const std::function<void()>& call);

}  // namespace Bench
