#include "engine/base/Files.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

namespace Engine {
namespace {

struct FilesTest : testing::Test {
  const std::string folder = testing::TempDir() + "files-" + std::to_string(getpid());
  const std::string file = folder + "/deep/a.txt";
  ~FilesTest() override { Files::Remove(folder); }
};

TEST_F(FilesTest, WritesReadsAppendsAndLists) {
  EXPECT_EQ(Files::Read(file), std::nullopt);
  Files::Write(file, std::string("one\0two", 7));
  Files::Append(file, "!");
  EXPECT_EQ(Files::Read(file), std::string("one\0two!", 8));
  EXPECT_EQ(Files::Size(file), 8u);
  EXPECT_LT(std::chrono::system_clock::now() - *Files::ModificationTime(file), std::chrono::minutes(1));
  EXPECT_GT(Files::FreeSpace(folder + "/not/there/yet").value(), 0u);
  Files::Write(folder + "/deep/b.log", "", true);
  Files::MakeFolder(folder + "/deep/c.txt");
  EXPECT_EQ(Files::List(folder + "/deep"), (std::vector<std::string>{"a.txt", "b.log"}));
  EXPECT_EQ(Files::List(folder + "/deep", "*.txt"), (std::vector<std::string>{"a.txt"}));
  Files::Move(file, folder + "/other/a");
  EXPECT_TRUE(!Files::Exists(file) && Files::Exists(folder + "/other/a"));
  EXPECT_TRUE(Files::List(folder + "/none").empty());
}

TEST_F(FilesTest, FailuresKeepTheOldFileAndLeaveNoOther) {
  Files::Write(folder + "/plain", "old");
  EXPECT_THROW(Files::Write(folder + "/plain/below", "x"), FileError);
  Files::Write(folder + "/full/x", "");  // creates the folder "full", which a file can't replace
  EXPECT_THROW(Files::Write(folder + "/full", "x"), FileError);
  EXPECT_EQ(Files::List(folder), (std::vector<std::string>{"plain"}));
  EXPECT_EQ(Files::List(folder, "*~"), std::vector<std::string>());
  try {
    Files::Append("/dev/full", "x");
    ADD_FAILURE() << "a full disk took it";
  } catch (const FileError& e) {
    EXPECT_TRUE(e.DiskFull) << e.what();
  }
}

TEST_F(FilesTest, KillingTheWriterLeavesACompleteFile) {
  constexpr size_t SIZE = 4 << 20;
  Files::Write(file, std::string(SIZE, 'a'));
  int whole = 0;
  for (int round = 0; round < 20; ++round) {
    const pid_t child = fork();
    if (child == 0) {
      for (char c = 'b';; c = c == 'z' ? 'a' : char(c + 1)) Files::Write(file, std::string(SIZE, c));
    }
    std::this_thread::sleep_for(std::chrono::microseconds(5000 + 777 * round));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const std::string bytes = Files::Read(file).value_or("");
    whole += bytes.size() == SIZE && bytes.find_first_not_of(bytes[0]) == bytes.npos;
  }
  EXPECT_EQ(whole, 20);
  Files::Write(file, "after");  // the temporary file of the killed process doesn't prevent this
  EXPECT_EQ(Files::Read(file), "after");
}

TEST_F(FilesTest, ConcurrentWritersDoNotMix) {
  const auto write = [&](char c) {
    for (int i = 0; i < 50; ++i) Files::Write(file, std::string(100000, c));
  };
  {
    std::vector<std::jthread> threads;
    for (const char c : {'a', 'b', 'c', 'd'}) threads.emplace_back(write, c);
  }
  const std::string bytes = *Files::Read(file);
  EXPECT_EQ(bytes, std::string(100000, bytes[0]));
  EXPECT_EQ(Files::List(folder + "/deep").size(), 1u);
}

TEST(SafePaths, StayInTheirFolder) {
  for (const char* good : {"a", "item/cloth/2x/a..b.png", "庭.json", ".hidden"}) {
    EXPECT_TRUE(Files::IsSafePath(good)) << good;
  }
  for (const char* bad : {"", "/etc/x", "..", "a/../b", "a//b", "a/", "./a", "a\\..\\b", "a\nb"}) {
    EXPECT_FALSE(Files::IsSafePath(bad)) << bad;
  }
  EXPECT_FALSE(Files::IsSafePath(std::string_view("a\0b", 3)));
}

TEST(Files, RemovesAFolderWhileAnotherThreadWritesToIt) {
  const std::string folder = testing::TempDir() + "busy" + std::to_string(getpid());
  std::atomic<bool> ends = false;
  std::thread writer([&] {
    for (int i = 0; !ends; ++i) {
      try {
        Files::Write(folder + "/" + std::to_string(i % 50), "x");
      } catch (const FileError&) {  // the folder was just removed
      }
    }
  });
  for (int i = 0; i < 60; ++i) {
    while (!Files::Exists(folder)) std::this_thread::yield();
    EXPECT_NO_THROW(Files::Remove(folder));
  }
  ends = true;
  writer.join();
  Files::Remove(folder);
  EXPECT_FALSE(Files::Exists(folder));
}

TEST(Files, LocksAreExclusive) {
  const std::string path = testing::TempDir() + "claim" + std::to_string(getpid());
  auto claim = Files::FileLock::TryLock(path);
  EXPECT_TRUE(claim && !Files::FileLock::TryLock(path));
  claim.reset();
  EXPECT_TRUE(Files::FileLock::TryLock(path));
  Files::Remove(path);
}

}  // namespace
}  // namespace Engine
