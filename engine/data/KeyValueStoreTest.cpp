#include "engine/data/KeyValueStore.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine {
namespace {

struct StoreTest : testing::Test {
  const std::string folder = testing::TempDir() + "store-" + std::to_string(getpid());
  const std::string file = folder + "/preferences.json";
  StoreTest() { Log::SetConsole(false); }
  ~StoreTest() override {
    KeyValueStore::Open("");
    Files::Remove(folder);
    Log::SetConsole(true);
  }
};

TEST_F(StoreTest, KeepsValuesBetweenRuns) {
  KeyValueStore::Open(file);
  KeyValueStore::SetInt("level", -3);
  KeyValueStore::SetFloat("volume", 0.1f);
  KeyValueStore::SetFloat("whole", 2);
  KeyValueStore::SetText("name", "庭師\n");
  KeyValueStore::SetInt("gone", 1);
  KeyValueStore::Remove("gone");
  for (int run = 0; run < 2; ++run) {
    EXPECT_EQ(KeyValueStore::Int("level"), -3);
    EXPECT_EQ(KeyValueStore::Float("volume", 9), 0.1f);
    EXPECT_EQ(KeyValueStore::Float("whole"), 2.f);
    EXPECT_EQ(KeyValueStore::Int("whole"), 2);
    EXPECT_EQ(KeyValueStore::Text("name"), "庭師\n");
    EXPECT_TRUE(!KeyValueStore::Has("gone") && KeyValueStore::Int("gone", 7) == 7);
    EXPECT_EQ(KeyValueStore::Int("name", 7), 7);
    EXPECT_EQ(KeyValueStore::Int("volume", 7), 7);
    EXPECT_EQ(KeyValueStore::Text("level", "x"), "x");
    KeyValueStore::Open(file);
  }
}

TEST_F(StoreTest, NeverOverwritesAnUnreadableFile) {
  Files::MakeFolder(file);  // exists, but can't be read as a file
  EXPECT_THROW(KeyValueStore::Open(file), FileError);
  KeyValueStore::SetInt("a", 1);
  KeyValueStore::Flush();
  EXPECT_TRUE(Files::Exists(file) && !Files::Size(file));
}

TEST_F(StoreTest, WritesOnlyChanges) {
  KeyValueStore::Open(file);
  KeyValueStore::SetInt("a", 1);
  EXPECT_FALSE(Files::Exists(file));
  KeyValueStore::Flush();
  Files::Remove(file);
  KeyValueStore::SetInt("a", 1);
  KeyValueStore::Flush();
  EXPECT_FALSE(Files::Exists(file));
}

TEST_F(StoreTest, WritesTheNewestValuesInTheBackground) {
  Files::MakeFolder(folder);
  // Locks the temporary file, so that nothing can be written.
  const int busy = open((file + ".part~").c_str(), O_CREAT | O_RDWR, 0600);
  ASSERT_EQ(flock(busy, LOCK_EX), 0);
  KeyValueStore::Open(file);
  for (int i = 1; i <= 100; ++i) {
    KeyValueStore::SetInt("a", i);
    KeyValueStore::Save();
  }
  EXPECT_FALSE(Files::Exists(file));
  close(busy);
  KeyValueStore::Flush();
  EXPECT_EQ(Files::Read(file), R"({"a":100})");
  KeyValueStore::SetInt("a", 0);
  KeyValueStore::Save();  // doesn't wait until the file is written
  for (int i = 0; i < 5000 && Files::Read(file) != R"({"a":0})"; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(Files::Read(file), R"({"a":0})");
}

TEST_F(StoreTest, RetriesFailedWrites) {
  Files::Write(folder, "no folder");
  KeyValueStore::Open(file);
  KeyValueStore::SetInt("a", 1);
  KeyValueStore::Flush();
  Files::Remove(folder);
  KeyValueStore::Flush();
  EXPECT_EQ(Files::Read(file), R"({"a":1})");
}

TEST_F(StoreTest, KeepsItsFileWhenKilledAndSavesOnExit) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // The death tests run in other processes, which must use the same file.
  setenv("KILLED_STORE", (file + "-killed").c_str(), false);
  const std::string shared = getenv("KILLED_STORE");
  const auto last = [&] {
    KeyValueStore::Open(shared);  // a damaged file would be renamed, and the values lost
    return KeyValueStore::Int("turn");
  };
  const auto play = [&](int turns) {
    KeyValueStore::Open(shared);
    KeyValueStore::SetText("long", std::string(1 << 20, 'x'));
    for (int i = 1; i <= turns; ++i) {
      KeyValueStore::SetInt("turn", i);
      KeyValueStore::Save();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };
  EXPECT_EXIT((play(100), raise(SIGKILL)), testing::KilledBySignal(SIGKILL), "");
  EXPECT_GT(last(), 0);
  EXPECT_FALSE(Files::Exists(shared + ".damaged"));
  EXPECT_EXIT((play(20), std::exit(0)), testing::ExitedWithCode(0), "");
  EXPECT_EQ(last(), 20);
}

TEST_F(StoreTest, ReplacesADamagedFile) {
  for (const char* text : {"{\"a\":1", "[]", ""}) {
    Files::Write(file, text);
    std::string logged;
    const auto handler = Log::Listen([&](const LogEntry& entry) { logged += entry.Text; });
    KeyValueStore::Open(file);
    EXPECT_EQ(KeyValueStore::Int("a", 5), 5);
    EXPECT_EQ(Files::Read(file + ".damaged"), text);
    EXPECT_NE(logged.find("damaged"), logged.npos);
    KeyValueStore::SetInt("a", 2);
    KeyValueStore::Open(file);
    EXPECT_EQ(KeyValueStore::Int("a"), 2);
  }
}

}  // namespace
}  // namespace Engine
