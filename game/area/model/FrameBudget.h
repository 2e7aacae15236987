#pragma once
#include <chrono>

#include "engine/async/AsyncResult.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// For long work on the main thread, so that no frame is held for long.
class FrameBudget {
 public:
  /// The work has had its part of this frame.
  bool IsExhausted() {
    constexpr std::chrono::milliseconds PART(5);
    const double frame = World::Now(Clock::Game);
    const auto now = std::chrono::steady_clock::now();
    if (frame != std::exchange(_frame, frame)) _begin = now;
    return now - _begin > PART;
  }

  /// Waits until it can be shown at no cost.
  static Task<> WaitForUpload(TextureRef texture) {
    while (texture && texture->IsUploading()) co_await NextFrame();
  }

  /// Begins the tasks in their order, some at once and a few in each frame. Ends when all have ended.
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
