#include "game/foundation/qnkit/YRStopwatch.h"

#include <fmt/format.h>

namespace QNKit {

using std::chrono::steady_clock;

static void LogText(std::string_view text) { Engine::Log::Info(fmt::format("<color=#FFFFFF>{}</color>", text)); }

void YRStopwatch::SWStart() {
  LogText("YRStopwatch == START");
  _start = steady_clock::now();
}

void YRStopwatch::SWStop() {
  LogText("YRStopwatch == END");
  _start.reset();
}

void YRStopwatch::Lap(std::string_view lapName, bool isEnd) {
  if (!_start) return LogText("YRStopwatch not running!");
  const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - *_start);
  LogText(fmt::format("{} > {} ms", lapName, time.count()));
  _start = steady_clock::now();
  if (isEnd) SWStop();
}

}  // namespace QNKit
