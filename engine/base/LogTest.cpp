#include "engine/base/Log.h"

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Ownership.h"

namespace Engine {
namespace {

struct LogTest : testing::Test {
  std::vector<std::string> entries;
  std::shared_ptr<void> handler = Log::Listen(
      [this](const LogEntry& entry) { entries.push_back(std::string(entry.Text) + '|' + std::string(entry.Owner)); });
  LogTest() { Log::SetConsole(false); }
  ~LogTest() override {
    Log::SetConsole(true);
    Log::SetLevel(LogLevel::Info);
  }
};

TEST_F(LogTest, HandlersReceiveEntriesAboveTheLevel) {
  Log::Info("one");
  Log::SetLevel(LogLevel::Error);
  Log::Warning("two");
  Log::Error("three", "Area/Tree");
  EXPECT_EQ(entries, (std::vector<std::string>{"one|", "three|Area/Tree"}));
  handler.reset();
  Log::Error("four");
  EXPECT_EQ(entries.size(), 2u);
}

TEST_F(LogTest, AHandlerMayLogThrowAndListen) {
  std::shared_ptr<void> later;
  const auto bad = Log::Listen([&](const LogEntry&) {
    Log::Error("from a handler");
    if (!later) later = Log::Listen([](const LogEntry&) {});
    throw std::runtime_error("a bad handler");
  });
  Log::Info("one");
  Log::Info("two");
  EXPECT_EQ(entries, (std::vector<std::string>{"one|", "two|"}));
}

TEST_F(LogTest, ManyThreadsLog) {
  std::vector<std::jthread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([] {
      for (int n = 0; n < 100; ++n) Log::Info("text");
    });
  }
  threads.clear();
  EXPECT_EQ(entries.size(), 400u);
}

TEST_F(LogTest, ThrottlesRepeatedErrors) {
  const auto fail = [](const char* text) { CatchAndLog([&] { throw std::runtime_error(text); }); };
  for (int i = 0; i < 5; ++i) fail("a"), fail("b");
  CatchAndLog([] { throw CancelledError(); });
  Log::Unhandled(std::make_exception_ptr(std::runtime_error("a")), "Other");
  EXPECT_EQ(entries, (std::vector<std::string>{"a|", "b|", "a|Other"}));
}

TEST(LogDeathTest, ACrashWritesTheLastBreadcrumbs) {
  const std::string file = testing::TempDir() + "crash-" + std::to_string(getpid());
  const auto crash = [&] {
    for (int i = 0; i < 100; ++i) Log::Breadcrumb("step", {{"number", std::to_string(i)}, {"text", "a\nb"}});
    Log::CatchCrashes(file);
    std::abort();
  };
  EXPECT_EXIT(crash(), testing::KilledBySignal(SIGABRT), "number=99");
  const std::string written = Files::Read(file).value_or("");
  EXPECT_TRUE(written.starts_with("[crash] aborted\n  step number=36 text=a\\nb\n")) << written;
  EXPECT_TRUE(written.ends_with("  step number=99 text=a\\nb\n")) << written;
  Files::Remove(file);
}

TEST(LogDeathTest, ACrashEndsTheProgramIfALibraryCallsOurHandler) {
  static struct sigaction ours;
  const auto crash = [] {
    Log::CatchCrashes("");
    sigaction(SIGFPE, nullptr, &ours);
    std::signal(
        SIGFPE, +[](int number) { ours.sa_handler(number); });
    raise(SIGFPE);
  };
  EXPECT_EXIT(crash(), testing::KilledBySignal(SIGFPE), "bad arithmetic");
}

}  // namespace
}  // namespace Engine
