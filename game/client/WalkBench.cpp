// What players feel of the whole walk: the longest frame between any two of their deeds, beside the usual frame. Frames
// behind a loading screen don't count.
#include <unistd.h>

#include <filesystem>
#include <ranges>

#include "engine/render/Window.h"
#include "game/client/WalkTest.h"
#include "game/features/overlay/CommonUIView.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr const char* PROGRAM = "TOBUVESK_BENCH_WALK";

/// From one deed to the next.
struct Stretch {
  std::string Deed;
  double Longest = 0;  // of its frames, in seconds
};
struct Turn {
  double Usual = 0;
  std::vector<Stretch> Way;
};

bool IsLoading() {
  const auto* const over = World::First<CommonUIView>();
  return over && over->IsActiveLoading();
}

/// This program is started again for each turn, to be this one.
[[noreturn]] void PlayWalk() {
  using Clock = std::chrono::steady_clock;
  FILE* const answer = fdopen(dup(STDOUT_FILENO), "w");
  dup2(STDERR_FILENO, STDOUT_FILENO);  // what the walk itself says
  std::vector<double> frames;
  std::vector<Stretch> way;
  Player::Play = [&] {
    Window::Open({.Title = "Tobuvesk", .Hidden = true});  // the first time
    const bool wasLoading = IsLoading();
    const auto start = Clock::now();
    Bench::DrawFrame();
    const double frame = std::chrono::duration<double>(Clock::now() - start).count();
    while (way.size() <= Player::Deeds.size()) way.push_back({way.empty() ? "start" : Player::Deeds[way.size() - 1]});
    if (wasLoading || IsLoading()) return;
    frames.push_back(frame);
    way.back().Longest = std::max(way.back().Longest, frame);
  };
  int count = 2;
  const char* words[]{"walk", "--gtest_brief=1", nullptr};
  testing::InitGoogleMock(&count, const_cast<char**>(words));
  if (RUN_ALL_TESTS() != 0) _exit(1);
  std::ranges::nth_element(frames, frames.begin() + std::ptrdiff_t(frames.size() / 2));
  std::fprintf(answer, "%g\n", frames[frames.size() / 2]);
  for (auto& stretch : way) std::fprintf(answer, "%g %s\n", stretch.Longest, stretch.Deed.c_str());
  std::fclose(answer);
  _exit(0);
}

/// Nothing if the walk has not come to its end.
std::optional<Turn> Play() {
  const std::string call = std::string(PROGRAM) + "=1 exec '" + std::filesystem::read_symlink("/proc/self/exe").string() + "' walk-stall";
  FILE* const said = popen(call.c_str(), "r");
  Turn turn;
  char line[1000];
  if (said && std::fgets(line, sizeof(line), said)) turn.Usual = std::atof(line);
  while (said && std::fgets(line, sizeof(line), said)) {
    char* deed = nullptr;
    const double longest = std::strtod(line, &deed);
    turn.Way.push_back({std::string(Strings::Trim(deed)), longest});
  }
  if (!said || pclose(said) != 0) return std::nullopt;
  return turn;
}

/// What belongs to the game comes again at the same place each time, and what the machine does meanwhile doesn't.
Turn Best() {
  constexpr size_t TURNS = 3, MOST = 5;
  std::vector<Turn> turns;
  for (size_t i = 0; i < MOST && turns.size() < TURNS; ++i) {
    if (auto turn = Play()) turns.push_back(std::move(*turn));
  }
  if (turns.size() < TURNS) throw std::runtime_error("the walk doesn't come to its end");
  Turn best = turns.front();
  for (const Turn& turn : turns) {
    best.Usual = std::min(best.Usual, turn.Usual);
    best.Way.resize(std::min(best.Way.size(), turn.Way.size()));
    for (size_t i = 0; i < best.Way.size(); ++i) {
      best.Way[i].Longest = std::min(best.Way[i].Longest, turn.Way[i].Longest);
    }
  }
  return best;
}

/// Tells at stderr, too, after which deeds the longest frames come.
const Bench::Row STALL("walk-stall", [] {
  constexpr size_t TOLD = 8;
  if (std::getenv(PROGRAM)) PlayWalk();
  auto [usual, way] = Best();
  std::ranges::sort(way, std::greater(), &Stretch::Longest);
  for (auto& [deed, longest] : way | std::views::take(TOLD)) {
    std::fprintf(stderr, "  %.1f usual frames after: %s\n", longest / usual, deed.c_str());
  }
  return Bench::Result{way.front().Longest, usual};
});

}  // namespace
}  // namespace Halvo
