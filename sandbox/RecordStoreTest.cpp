// Files that a killed server leaves behind, and a full disk.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "sandbox/FullDisk.h"
#include "sandbox/RecordStore.h"
#include "sandbox/records/Player.h"

namespace {

class RecordStore : public testing::Test {
 protected:
  const std::string folder = std::filesystem::temp_directory_path() / ("records" + std::to_string(getpid()));
  const std::string file = folder + "/sandbox.db";

  RecordStore() { Engine::Files::MakeFolder(folder); }
  ~RecordStore() override { std::filesystem::remove_all(folder); }
};

TEST_F(RecordStore, WritesAgainOnceTheDiskHasRoom) {
  Sandbox::RecordStore store(file);
  {
    const Sandbox::FullDisk disk;
    EXPECT_THROW(store.Put("hanako", Sandbox::Account()), TobuKit::Sqlite3::Sqlite3Exception);
  }
  store.Put("hanako", Sandbox::Account());
  EXPECT_TRUE(store.Has<Sandbox::Account>("hanako"));
}

TEST_F(RecordStore, AnUnfinishedBackupIsIgnored) {
  const std::string copy = file + ".new";
  Sandbox::RecordStore(file).Put("hanako", Sandbox::Account());
  Engine::Files::Remove(file + ".good");  // deletes the last backup
  {
    auto half = TobuKit::Sqlite3::Sqlite3Database::Open(copy);
    for (const char* const sql : {"CREATE TABLE records (data)", "PRAGMA cache_size = 1", "BEGIN",
                                  "INSERT INTO records VALUES (zeroblob(1000000))"}) {
      half.Prepare(sql).StepAsRow();
    }
    std::filesystem::copy_file(copy + "-journal", folder + "/left");
  }
  Engine::Files::Move(folder + "/left", copy + "-journal");
  EXPECT_TRUE(Sandbox::RecordStore(file).Has<Sandbox::Account>("hanako"));
}

}  // namespace
