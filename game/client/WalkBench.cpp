// Measures the longest frame between any two inputs of the walkthrough tests, relative to the median frame. Frames
// behind a loading screen don't count.
#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/render/Window.h"
#include "game/client/WalkTest.h"
#include "game/features/overlay/CommonUIView.h"
#include "tools/bench/Bench.h"

namespace Halvo {
namespace {

constexpr const char* PROGRAM = "TOBUVESK_BENCH_WALK";

using Clock = std::chrono::steady_clock;

/// Longest frame in seconds by the last input, for example "At0_40_AnAvatar 2: touch つぎへ".
using Longest = std::map<std::string, double>;

struct Turn {
  double Usual = 0;
  Longest After;
};

/// Returns whether a loading screen is visible or no scene has been loaded yet.
bool IsLoading() {
  const auto* const over = World::FindComponent<CommonUIView>();
  return !over || over->IsActiveLoading();
}

/// Returns test name, number and description of the last input. Numbers start anew in each test, so that a test that
/// fails leaves the others comparable.
std::string LastInput() {
  static std::string row;
  static size_t before = 0;
  const auto& steps = Player::InputLog;
  if (const char* const now = testing::UnitTest::GetInstance()->current_test_info()->name(); row != now) {
    row = now;
    before = steps.size();
  }
  return row + " " + std::to_string(steps.size() - before) + ": " + (steps.size() > before ? steps.back() : "begin");
}

/// Draws everything as usual, so that textures are uploaded before the loading screen disappears. Only the pixels are
/// clipped, since a software renderer would take processor time from the threads that load.
void DrawBehindLoading() {
  glEnable(GL_SCISSOR_TEST);
  glScissor(0, 0, 1, 1);
  Bench::DrawFrame();
  glDisable(GL_SCISSOR_TEST);
}

/// Plays the walkthrough once in a process of its own, for at most this many seconds, and prints the results.
[[noreturn]] void PlayWalk(int seconds) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // ends this process together with the benchmark
  FILE* const answer = fdopen(dup(STDOUT_FILENO), "w");
  dup2(STDERR_FILENO, STDOUT_FILENO);  // moves the output of the tests out of the way
  std::vector<double> frames;
  Longest longest;
  Player::Timeout = std::chrono::seconds(60);
  const auto end = Clock::now() + std::chrono::seconds(seconds);
  Player::StepWorld = [&] {
    Window::Open({.Title = "Tobuvesk", .Hidden = true});  // has an effect only at the first call
    const auto start = Clock::now();
    // Makes each remaining test fail quickly, and still lets the last one clean up.
    if (start > end) throw std::runtime_error("timed out");
    const bool wasLoading = IsLoading();
    if (wasLoading) return DrawBehindLoading();
    Bench::DrawFrame();
    const double frame = std::chrono::duration<double>(Clock::now() - start).count();
    if (IsLoading()) return;
    frames.push_back(frame);
    double& max = longest[LastInput()];
    max = std::max(max, frame);
  };
  // Excluded are a test that takes a different course each time and has a benchmark of its own, one that mostly waits,
  // and one that opens again what other tests have opened.
  int count = 3;
  const char* words[]{"walk", "--gtest_brief=1", "--gtest_filter=-*ThePond:*LostResponses:*EveryScreenOpens", nullptr};
  testing::InitGoogleMock(&count, const_cast<char**>(words));
  (void)RUN_ALL_TESTS();  // failures are reported when the tests run as tests
  if (Clock::now() > end) _exit(1);
  std::ranges::nth_element(frames, frames.begin() + std::ptrdiff_t(frames.size() / 2));
  std::fprintf(answer, "%g\n", frames[frames.size() / 2]);
  for (auto& [step, max] : longest) std::fprintf(answer, "%g %s\n", max, step.c_str());
  std::fclose(answer);
  _exit(0);
}

/// Returns none if the walkthrough takes longer than `max`.
std::optional<Turn> Play(std::chrono::seconds max) {
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  const std::string call = fmt::format("{}={} exec '{}' walk-stall", PROGRAM, max.count(), self);
  FILE* const output = popen(call.c_str(), "r");
  Turn turn;
  char line[1000];
  if (output && std::fgets(line, sizeof line, output)) turn.Usual = std::atof(line);
  while (output && std::fgets(line, sizeof line, output)) {
    char* step = nullptr;
    const double longest = std::strtod(line, &step);
    turn.After[std::string(Strings::Trim(step))] = longest;
  }
  if (!output || pclose(output) != 0 || turn.After.empty()) return std::nullopt;
  return turn;
}

/// Plays the walkthrough several times and takes the minimum of each frame, which removes disturbances by other
/// processes. Plays up to four times within six minutes.
Turn Best() {
  constexpr std::chrono::seconds MAX(360);
  constexpr int TURNS = 4;
  const auto start = Clock::now();
  const auto passed = [&] { return std::chrono::ceil<std::chrono::seconds>(Clock::now() - start); };
  std::optional<Turn> best = Play(MAX);
  if (!best) throw std::runtime_error("the walkthrough takes longer than six minutes");
  int turns = 1;
  for (; turns < TURNS && passed() * (turns + 1) / turns < MAX; ++turns) {
    const std::optional<Turn> next = Play(MAX - passed());
    if (!next) break;
    best->Usual = std::min(best->Usual, next->Usual);
    std::erase_if(best->After, [&](auto& one) { return !next->After.contains(one.first); });
    for (auto& [step, longest] : best->After) longest = std::min(longest, next->After.at(step));
  }
  if (best->After.empty()) throw std::runtime_error("the steps of the walkthrough differ each time");
  std::fprintf(stderr, "  %d runs\n", turns);
  return *best;
}

/// Longest frame of the walkthrough. Also prints the inputs that were followed by the longest frames.
const Bench::Row STALL("walk-stall", 4, [] {
  constexpr size_t PRINTED = 8;
  if (const char* const seconds = std::getenv(PROGRAM)) PlayWalk(std::atoi(seconds));
  const auto [usual, after] = Best();
  std::vector<std::pair<double, std::string>> worst;
  for (auto& [step, longest] : after) worst.emplace_back(longest, step);
  std::ranges::sort(worst, std::greater());
  for (size_t i = 0; i < std::min(PRINTED, worst.size()); ++i) {
    std::fprintf(stderr, "  %.1f median frames after %s\n", worst[i].first / usual, worst[i].second.c_str());
  }
  return Bench::Result{worst.front().first, usual};
});

}  // namespace
}  // namespace Halvo
