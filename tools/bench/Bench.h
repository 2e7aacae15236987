#pragma once
// Measures of hot paths, each compared with a reference from the same run.
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

namespace Bench {

struct Result {
  double ours = 0, reference = 0;  // reference 0: there is none
  /// Returns the figure that has a limit: the ratio, or `ours` if there is no reference.
  double Figure() const { return reference ? ours / reference : ours; }
};

/// A measure, which becomes a row in the output of ./bench. Define it at namespace scope in a *Bench.cpp file:
///   const Bench::Row PATH("path", 0.5, [] { return Bench::Compare([&] { ours(); }, [&] { reference(); }); });
class Row {
 public:
  /// If the result's Figure() exceeds `limit`, ./bench fails.
  Row(std::string name, double limit, std::function<Result()> measure, const char* file = __builtin_FILE());
};

/// Returns the seconds for one call of each function. They are called in turns, so that other programs slow down both,
/// and the fastest turn counts.
Result Compare(const std::function<void()>& ours, const std::function<void()>& reference, int turns = 15);

/// Returns the number of heap allocations during the call.
size_t Allocations(const std::function<void()>& call);
/// Returns the bytes that are allocated on the heap, including those of drivers.
double Memory();

/// Plays a frame and draws it, even if nothing has changed. Needs a window, which may be hidden.
void DrawFrame();

/// Plays one frame of the measured work.
using PlayFrame = std::function<void()>;

/// Returns the longest frame during some work, which players notice as a stall. The reference is the median frame of
/// the same scene at rest. The work must play its frames by calling `frame`; its own time counts for the next frame. It
/// is repeated, so it has to leave the scene as it was:
///   const Bench::Row STALL("bag-stall", 1.5, [] {
///     Scene scene;
///     return Bench::MeasureLongestFrame([&](auto& frame) {
///       scene.OpenBag();
///       while (!scene.IsBagOpen()) frame();
///       scene.CloseBag();
///     });
///   });
Result MeasureLongestFrame(const std::function<void(const PlayFrame& frame)>& work, int turns = 15);

/// The same as MeasureLongestFrame(), for work that needs a new scene each time.
///
/// A long frame counts only if all turns have one at about the same time, within three frames or the difference of the
/// turns' lengths. So delays by other programs are ignored.
class StallTurns {
 public:
  void Add(const std::function<void(const PlayFrame& frame)>& work);
  Result Longest() const;

 private:
  std::vector<std::vector<double>> _turns;  // all frames, relative to the usual frame
  std::vector<double> _usual;
};

}  // namespace Bench
