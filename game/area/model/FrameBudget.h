#pragma once
#include <chrono>

#include "engine/async/AsyncResult.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Limits how long work on the main thread may take per frame, so that the frame rate stays stable.
class FrameBudget {
 public:
  /// Returns whether 5 ms of this frame have been used.
  bool IsExhausted() {
    constexpr std::chrono::milliseconds PART(5);
    const double frame = World::Now(Clock::Game);
    const auto now = std::chrono::steady_clock::now();
    if (frame != std::exchange(_frame, frame)) _begin = now;
    return now - _begin > PART;
  }

  /// Waits until the texture is loaded and can be drawn without delay.
  static Task<> WaitForUpload(TextureRef texture) {
    while (texture && texture->IsUploading()) co_await NextFrame();
  }

  /// Runs all tasks, up to 32 at a time, starting them in order and within the frame budget.
  static Task<> Run(std::vector<Task<>> tasks) {
    constexpr int AT_ONCE = 32;
    size_t next = 0;
    FrameBudget pace;
    const auto work = [&]() -> Task<> {
      while (next < tasks.size()) {
        if (pace.IsExhausted()) {
          co_await NextFrame();
          continue;
        }
        Task<> task = std::move(tasks[next++]);
        co_await std::move(task);
      }
    };
    std::vector<Task<>> all;
    for (int i = 0; i < AT_ONCE; ++i) all.push_back(work());
    co_await All(std::move(all));
  }

 private:
  double _frame = -1;
  std::chrono::steady_clock::time_point _begin;
};

}  // namespace Halvo
