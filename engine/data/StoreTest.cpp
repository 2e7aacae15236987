#include "engine/data/Store.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine {
namespace {

struct StoreTest : testing::Test {
  const std::string folder = testing::TempDir() + "store-" + std::to_string(getpid());
  const std::string file = folder + "/preferences.json";
  StoreTest() { Log::SetConsole(false); }
  ~StoreTest() override {
    Store::Open("");
    Files::Remove(folder);
    Log::SetConsole(true);
  }
};

TEST_F(StoreTest, ReadsBackAtOnceAndInTheNextRun) {
  Store::Open(file);
  Store::SetInt("level", -3);
  Store::SetFloat("volume", 0.1f);
  Store::SetFloat("whole", 2);
  Store::SetText("name", "庭師\n");
  Store::SetInt("gone", 1);
  Store::Remove("gone");
  for (int run = 0; run < 2; ++run) {
    EXPECT_EQ(Store::Int("level"), -3);
    EXPECT_EQ(Store::Float("volume", 9), 0.1f);
    EXPECT_EQ(Store::Float("whole"), 2.f);
    EXPECT_EQ(Store::Int("whole"), 2);
    EXPECT_EQ(Store::Text("name"), "庭師\n");
    EXPECT_TRUE(!Store::Has("gone") && Store::Int("gone", 7) == 7);
    EXPECT_EQ(Store::Int("name", 7), 7);
    EXPECT_EQ(Store::Int("volume", 7), 7);
    EXPECT_EQ(Store::Text("level", "x"), "x");
    Store::Save();
    Store::Open(file);
  }
}

TEST_F(StoreTest, WritesOnlyChanges) {
  Store::Open(file);
  Store::SetInt("a", 1);
  EXPECT_FALSE(Files::Exists(file));
  Store::Save();
  Files::Remove(file);
  Store::SetInt("a", 1);
  Store::Save();
  EXPECT_FALSE(Files::Exists(file));
}

TEST_F(StoreTest, ADamagedFileCostsOnlyItself) {
  for (const char* text : {"{\"a\":1", "[]", ""}) {
    Files::Write(file, text);
    std::string heard;
    const auto listening = Log::Listen([&](const LogEntry& entry) { heard += entry.Text; });
    Store::Open(file);
    EXPECT_EQ(Store::Int("a", 5), 5);
    EXPECT_EQ(Files::Read(file + ".damaged"), text);
    EXPECT_NE(heard.find("damaged"), heard.npos);
    Store::SetInt("a", 2);
    Store::Open(file);
    EXPECT_EQ(Store::Int("a"), 2);
  }
}

}  // namespace
}  // namespace Engine
