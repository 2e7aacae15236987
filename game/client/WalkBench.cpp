// What players feel of the whole walk: the longest frame between any two of their deeds, beside the usual frame. Frames
// behind a loading screen don't count.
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

/// By what was done last: "At0_40_AnAvatar 2: touch つぎへ". In seconds.
using Longest = std::map<std::string, double>;

struct Turn {
  double Usual = 0;
  Longest After;
};

/// Before there is anything to see, too.
bool IsLoading() {
  const auto* const over = World::First<CommonUIView>();
  return !over || over->IsActiveLoading();
}

/// Counts anew in each row of the walk, so that one that has not come to its end leaves the others comparable.
std::string LastDeed() {
  static std::string row;
  static size_t before = 0;
  const auto& deeds = Player::Deeds;
  if (const char* const now = testing::UnitTest::GetInstance()->current_test_info()->name(); row != now) {
    row = now;
    before = deeds.size();
  }
  return row + " " + std::to_string(deeds.size() - before) + ": " + (deeds.size() > before ? deeds.back() : "begin");
}

/// This program is started again for each turn, to be this one.
[[noreturn]] void PlayWalk() {
  using Clock = std::chrono::steady_clock;
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // who stops the measures stops this turn, too
  FILE* const answer = fdopen(dup(STDOUT_FILENO), "w");
  dup2(STDERR_FILENO, STDOUT_FILENO);  // what the walk itself says
  std::vector<double> frames;
  Longest longest;
  Player::Patience = std::chrono::seconds(60);
  Player::Play = [&] {
    Window::Open({.Title = "Tobuvesk", .Hidden = true});  // the first time
    const bool wasLoading = IsLoading();
    const auto start = Clock::now();
    Bench::DrawFrame();
    const double frame = std::chrono::duration<double>(Clock::now() - start).count();
    if (wasLoading || IsLoading()) return;
    frames.push_back(frame);
    double& most = longest[LastDeed()];
    most = std::max(most, frame);
  };
  int count = 2;
  const char* words[]{"walk", "--gtest_brief=1", nullptr};
  testing::InitGoogleMock(&count, const_cast<char**>(words));
  (void)RUN_ALL_TESTS();  // whether all is as it should be is for the tests to tell
  std::ranges::nth_element(frames, frames.begin() + std::ptrdiff_t(frames.size() / 2));
  std::fprintf(answer, "%g\n", frames[frames.size() / 2]);
  for (auto& [deed, most] : longest) std::fprintf(answer, "%g %s\n", most, deed.c_str());
  std::fclose(answer);
  _exit(0);
}

Turn Play() {
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  FILE* const said = popen((std::string(PROGRAM) + "=1 exec '" + self + "' walk-stall").c_str(), "r");
  Turn turn;
  char line[1000];
  if (said && std::fgets(line, sizeof line, said)) turn.Usual = std::atof(line);
  while (said && std::fgets(line, sizeof line, said)) {
    char* deed = nullptr;
    const double longest = std::strtod(line, &deed);
    turn.After[std::string(Strings::Trim(deed))] = longest;
  }
  if (!said || pclose(said) != 0 || turn.After.empty()) throw std::runtime_error("the walk has failed");
  return turn;
}

/// What belongs to the game comes again at the same place each time, and what the machine does meanwhile doesn't.
Turn Best() {
  constexpr int TURNS = 4;
  Turn best = Play();
  for (int i = 1; i < TURNS; ++i) {
    const Turn next = Play();
    best.Usual = std::min(best.Usual, next.Usual);
    std::erase_if(best.After, [&](auto& one) { return !next.After.contains(one.first); });
    for (auto& [deed, longest] : best.After) longest = std::min(longest, next.After.at(deed));
  }
  if (best.After.empty()) throw std::runtime_error("the walk goes another way each time");
  return best;
}

/// Tells at stderr, too, after which deeds the longest frames come.
const Bench::Row STALL("walk-stall", [] {
  constexpr size_t TOLD = 8;
  if (std::getenv(PROGRAM)) PlayWalk();
  const auto [usual, after] = Best();
  std::vector<std::pair<double, std::string>> worst;
  for (auto& [deed, longest] : after) worst.emplace_back(longest, deed);
  std::ranges::sort(worst, std::greater());
  for (size_t i = 0; i < std::min(TOLD, worst.size()); ++i) {
    std::fprintf(stderr, "  %.1f usual frames after %s\n", worst[i].first / usual, worst[i].second.c_str());
  }
  return Bench::Result{worst.front().first, usual};
});

}  // namespace
}  // namespace Halvo
