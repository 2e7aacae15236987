#include <gmock/gmock.h>
#include <sys/wait.h>

#include <csignal>

#include "engine/base/Files.h"
#include "game/foundation/cache/PersistentCache.h"
#include "game/foundation/sqlite/Sqlite3.h"

namespace TobuKit::Cache {
namespace {

using testing::ElementsAre;

TEST(Policies, ChooseVictims) {
  Lru<char> lru;
  Lfu<char> lfu;
  for (const char key : {'a', 'b', 'c'}) {
    lru.Add(key);
    lfu.Add(key);
  }
  lru.Touch('a');
  EXPECT_EQ(lru.Victim(), 'b');
  lfu.Touch('a');
  lfu.Touch('b');
  EXPECT_EQ(lfu.Victim(), 'c');
  lfu.Clear();
  EXPECT_FALSE(lfu.Victim());
}

TEST(Policies, ArcRemembersFrequentKeys) {
  Arc<int, 4> arc;
  arc.Add(1);
  arc.Add(2);
  EXPECT_EQ(arc.Victim(), 1);
  arc.Touch(1);
  EXPECT_EQ(arc.Victim(), 1) << "of groups of the same size the one that was used again gives way";
  arc.Remove(1);
  EXPECT_FALSE(arc.Contains(1));
  arc.Add(1);
  arc.Add(3);
  EXPECT_EQ(arc.Victim(), 2) << "1 is back among those used again";
}

/// Resource whose size is the length of a text.
struct Resource {
  std::string Text;
  int Bytes() const { return int(Text.size()); }
  std::string Save() const { return Text; }
  static Resource Load(const std::string& saved) {
    if (saved == "damaged") throw std::runtime_error(saved);
    return {saved};
  }
};

struct CacheTest : testing::Test {
  const std::string file = testing::TempDir() + "cache-test" + std::to_string(getpid()) + ".db";
  CacheTest() { Engine::Files::Remove(file); }
  ~CacheTest() override { Engine::Files::Remove(file); }
};

TEST_F(CacheTest, EvictsResources) {
  VolatileResourceCache<Resource> inMemory(100);
  PersistentResourceCache<Resource> inFile(file, 100);
  for (IResourceCache<Resource>* cache : std::initializer_list<IResourceCache<Resource>*>{&inMemory, &inFile}) {
    cache->Add("a", {std::string(40, 'a')});
    cache->Add("large", {std::string(101, 'x')});
    cache->Add("b", {std::string(40, '\0')});
    cache->Add("c", {std::string(40, 'c')});
    EXPECT_EQ(cache->Size(), 80);
    EXPECT_FALSE(cache->Contains("a"));
    EXPECT_EQ(cache->TryGetValue("b")->Text, std::string(40, '\0'));
    cache->Add("b", {"b"});
    EXPECT_EQ(cache->Size(), 41);
    EXPECT_THROW(cache->Touch("a"), std::out_of_range);
  }
  PersistentCacheStorage<Resource> storage(file);
  EXPECT_EQ(storage.Count(), 2u);
  EXPECT_TRUE(storage.ContainsKey("b") && !storage.ContainsKey("a"));
  storage.Add("d", {"damaged"});
  EXPECT_THROW(PersistentResourceCache<Resource>(file, 100), std::runtime_error);
  storage.Remove("d");
  PersistentResourceCache<Resource> reopened(file, 100);
  EXPECT_EQ(reopened.Count(), 2);
  EXPECT_EQ(reopened.Size(), 41);
  reopened.Add("rest", {std::string(59, 'r')});
  EXPECT_EQ(reopened.Size(), 100);
  reopened.Clear();
  EXPECT_EQ(PersistentResourceCache<Resource>(file, 100).Count(), 0);
}

TEST_F(CacheTest, KeepsTheOrderOfUseInItsFile) {
  {
    PersistentResourceCache<Resource> cache(file, 3);
    for (const char* name : {"a", "c", "b"}) cache.Add(name, {name});
    cache.TryGetValue("a");
  }
  PersistentResourceCache<Resource> reopened(file, 3);
  reopened.Add("d", {"d"});
  EXPECT_THAT(PersistentCacheStorage<Resource>(file).Keys(), ElementsAre("b", "a", "d"));
}

TEST_F(CacheTest, DoesNotOverwriteOtherFiles) {
  const std::string text = "This is no database, but it is long enough to be taken for one at first sight.";
  Engine::Files::Write(file, text);
  EXPECT_THROW(PersistentResourceCache<Resource>(file, 100), Sqlite3::Sqlite3Exception);
  EXPECT_EQ(Engine::Files::Read(file), text);
  Engine::Files::Write(file, "");
  EXPECT_EQ(PersistentResourceCache<Resource>(file, 100).Count(), 0) << "not even begun";
}

TEST_F(CacheTest, CompletesAnUnfinishedFile) {
  Sqlite3::Sqlite3Database::Open(file).Prepare("PRAGMA auto_vacuum = 1").Step();
  ASSERT_FALSE(Engine::Files::Read(file)->empty()) << "the next statement never came";
  PersistentResourceCache<Resource> cache(file, 100);
  cache.Add("b", {"b"});
  EXPECT_EQ(cache.Count(), 1);
}

TEST_F(CacheTest, SurvivesBeingKilled) {
  for (int round = 0; round < 60; ++round) {
    const pid_t child = fork();
    if (child == 0) {
      for (;;) {
        PersistentResourceCache<Resource> cache(file, 100'000);
        cache.Add("a", {std::string(20'000, 'a')});
        Engine::Files::Remove(file);
      }
    }
    usleep(useconds_t(500 + round * 130));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    PersistentResourceCache<Resource> cache(file, 100);
    cache.Add("b", {"b"});
    ASSERT_EQ(cache.TryGetValue("b")->Text, "b") << round;
  }
}

TEST_F(CacheTest, StatementsReturnRows) {
  using namespace Sqlite3;
  auto database = Sqlite3Database::Open(file);
  database.Prepare("CREATE TABLE t(a, b UNIQUE)").Step();
  auto insert = database.Prepare("INSERT INTO t VALUES(?, ?)");
  insert.Bind(1, "庭");
  insert.Bind(2, 1.5);
  insert.Step();
  insert.Reset();
  EXPECT_THROW(insert.Step(), Sqlite3Exception) << "the same again";
  EXPECT_THROW(insert.Dispose(), Sqlite3Exception);
  EXPECT_THROW(database.Prepare("SELECT a FROM t").Step(), Sqlite3Exception);

  auto select = database.Prepare("SELECT a, b, 4294967298 AS a, NULL FROM t");
  const auto row = select.StepAsRow();
  ASSERT_TRUE(row);
  EXPECT_THAT(row->Values(), ElementsAre("庭", 1.5, 2, std::monostate()));
  EXPECT_EQ((*row)["a"], Sqlite3Row::Value("庭"));
  EXPECT_FALSE(row->ContainsKey("A"));
  EXPECT_FALSE(select.StepAsRow());
  select.Dispose();
  database.Dispose();
  EXPECT_THROW(database.Prepare("SELECT 1"), Sqlite3Exception);
  EXPECT_THROW(Sqlite3Database::Open(testing::TempDir()), Sqlite3Exception);
}

}  // namespace
}  // namespace TobuKit::Cache
