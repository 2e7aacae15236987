#pragma once
// Measures of hot paths, each beside a reference from the same run.
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

namespace Bench {

struct Result {
  double ours = 0, reference = 0;
};

/// One row of the table. Stands at namespace scope in a *Bench.cpp file:
///   const Bench::Row PATH("path", [] { return Bench::Compare([&] { ours(); }, [&] { reference(); }); });
class Row {
 public:
  Row(std::string name, std::function<Result()> measure, const char* file = __builtin_FILE());
};

/// Seconds for one call of each. They take turns, so that a busy machine slows both, and the best turn of each counts.
Result Compare(const std::function<void()>& ours, const std::function<void()>& reference, int turns = 15);

/// How often the call takes memory from the heap.
size_t Allocations(const std::function<void()>& call);
/// What is taken from the heap now, in bytes. Drivers take from it too.
double Memory();

/// Plays a frame and draws it, also if it would look the same. Needs a window, which may be hidden.
void DrawFrame();

/// Plays a frame of the work that is measured.
using PlayFrame = std::function<void()>;

/// What players feel of a piece of work: its longest frame, and as reference the usual frame, which is the median drawn
/// frame of the same scene at rest. The work plays its frames with the function that it gets; what it does between two
/// of them counts with the later one. It is done several times, so it has to leave the scene as it was:
///   const Bench::Row STALL("bag-stall", [] {
///     Scene scene;
///     return Bench::Stall([&](auto& frame) {
///       scene.OpenBag();
///       while (!scene.IsBagOpen()) frame();
///       scene.CloseBag();
///     });
///   });
Result MeasureLongestFrame(const std::function<void(const PlayFrame& frame)>& work, int turns = 15);

/// The same for work that needs another scene each time.
///
/// What belongs to the work comes again each time, after about as many frames. What the machine does meanwhile doesn't.
/// So a long frame counts if all turns have one there, give or take three frames, or as many as the turns differ by.
class StallTurns {
 public:
  void Add(const std::function<void(const PlayFrame& frame)>& work);
  Result Longest() const;

 private:
  std::vector<std::vector<double>> _turns;  // all frames, in usual ones
  std::vector<double> _usual;
};

}  // namespace Bench
