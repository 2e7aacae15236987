// Tests loading by address: first from the host, then from memory or from the device.
#include "game/content/ContentTest.h"
#include "game/content/FBSFactory.h"
#include "game/protocol/commands/CutScenes.h"

using namespace Halvo;

namespace {

class Content : public ContentTest {
 protected:
  const std::string root = URLConfiguration::ContentRoot();
};

TEST_F(Content, IsDownloadedOnceAndCached) {
  Put("content/item/cloth/a.png", Png(5));
  const std::string url = root + "item/cloth/a.png";
  {
    TextureLoader loader(false);
    auto first = loader.CreateLoadTask(url), second = loader.CreateLoadTask(url);
    const TextureRef texture = *Wait(std::move(first));
    EXPECT_EQ(texture->Width(), 5);
    EXPECT_EQ(*Wait(std::move(second)), texture);
    EXPECT_TRUE(loader.ClearCacheFile(url));
    EXPECT_FALSE(loader.ClearCacheFile(url));
  }
  EXPECT_EQ(Files::Read(Cached("tex/item/cloth/a.png")), Png(5));
  TextureLoader later(false);
  EXPECT_EQ((*Wait(later.CreateLoadTask(url + "?v=2")))->Width(), 5);
  EXPECT_EQ(Asked("content/item/cloth/a.png"), 1);
  EXPECT_EQ((*Wait(later.CreateLoadTask(url + "?12")))->Width(), 5);  // a bare number requests a new file
  EXPECT_EQ(Asked("content/item/cloth/a.png"), 2);
}

TEST_F(Content, IsLoadedAgainIfDamaged) {
  const std::string page = "<!DOCTYPE html><title>Log in</title>";
  const std::string url = root + "a.png";
  const std::vector<std::pair<std::string, TestReply>> faults{
      {"is not there", {.Status = 404}},
      {"is a page", {.Body = page}},
      {"is no picture", {.Body = "x"}},
      {"is cut", {.Body = Png(5).substr(0, 30)}},
      {"is cut short on its way", {.Body = Png(5).substr(0, 30), .ContentLength = 900}},
  };
  for (auto& [fault, reply] : faults) {
    SCOPED_TRACE(fault);
    Files::Remove(Cached("tex"));
    TextureLoader loader(false);
    Answer("content/a.png", reply);
    EXPECT_FALSE(Wait(loader.CreateLoadTask(url)));
    const std::string file = *loader.CachePath(url);
    EXPECT_FALSE(Files::Exists(file));
    Put("content/a.png", Png(5));
    EXPECT_TRUE(Wait(loader.CreateLoadTask(url)));
    Files::Write(file, Files::Read(file)->substr(0, 40));
    loader.MemPurge(false);
    EXPECT_FALSE(Wait(loader.CreateLoadTask(url)));  // the damaged file is deleted
    EXPECT_TRUE(Wait(loader.CreateLoadTask(url)));
  }
}

TEST_F(Content, IsRequestedAgainDuringAShortOutage) {
  const auto now = [] { return World::Now(Clock::Real); };
  int lost = 0;
  Owner owner;
  DownloadFailed.Subscribe(owner, [&] { ++lost; });
  TextureLoader loader(false);
  Answer("content/a.png", {.Status = 503});
  After(owner, 3, [this] { Put("content/a.png", Png(5)); });
  EXPECT_TRUE(Wait(loader.CreateLoadTask(root + "a.png")));
  EXPECT_EQ(lost, 0);

  Answer("content/b.png", {.Status = 503});
  double waits[3];
  for (double& wait : waits) {
    const double begin = now();
    EXPECT_FALSE(Wait(loader.CreateLoadTask(root + "b.png")));
    wait = now() - begin;
  }
  EXPECT_EQ(lost, 3);
  EXPECT_LT(std::max(waits[1], waits[2]), waits[0] / 2) << "only the first download is repeated";
}

TEST_F(Content, IsRequestedAgainAfterALongSilence) {
  TextureLoader loader(false);
  Put("content/first.png", Png(5));
  EXPECT_TRUE(Wait(loader.CreateLoadTask(root + "first.png")));  // a success ends the outage of the test before
  Answer("content/a.png", {.Status = 503});
  std::optional<bool> hasLoaded;
  Start(World::GlobalOwner(),
        [&]() -> Task<> { hasLoaded = bool(co_await Try(loader.CreateLoadTask(root + "a.png"))); });
  World::Step(30);
  RunUntil([&] { return Asked("content/a.png") > 0; });
  Put("content/a.png", Png(5));
  RunUntil([&] { return hasLoaded.has_value(); });
  EXPECT_TRUE(*hasLoaded);
}

TEST_F(Content, IsGivenUpThoughOtherDownloadsSucceed) {
  TextureLoader loader(false);
  Answer("content/lost.png", {.Status = 503});
  const TaskHandle waiting =
      Start(World::GlobalOwner(), [&]() -> Task<> { co_await Try(loader.CreateLoadTask(root + "lost.png")); });
  for (int i = 0; i < 15; ++i) {
    const std::string name = std::to_string(i) + ".png";
    Put("content/" + name, Png(5));
    EXPECT_TRUE(Wait(loader.CreateLoadTask(root + name)));
    RunFrames(int(1 / FRAME));
  }
  EXPECT_FALSE(waiting.Active());
}

TEST_F(Content, CountsAsLostIfTheHostRefusesItsLists) {
  TextureLoader loader(false);
  const auto costs = [&] {
    const int before = FailedDownloadCount();
    Wait(loader.CreateLoadTask(root + "none.png"));
    return FailedDownloadCount() - before;
  };
  EXPECT_EQ(costs(), 0) << "a file that the host doesn't have isn't lost";
  ContentLoader content;
  EXPECT_FALSE(Wait(content.ContentListResourceCheck()));
  EXPECT_EQ(costs(), 1);
  Put("content/content.yr", List({}));
  EXPECT_TRUE(Wait(content.ContentListResourceCheck()));
  EXPECT_EQ(costs(), 0);
}

TEST_F(Content, DamagedCacheFilesAreReplaced) {
  Put("content/a.bin", "bytes");
  const std::string file = Cached("bin/a.bin");
  BinaryLoader loader;
  Wait(loader.CreateLoadTask(root + "a.bin"));
  const Bytes whole = *Files::Read(file);
  Bytes changed = whole;
  changed[2] ^= 1;
  for (const Bytes& damaged : {Bytes(), changed, whole.substr(0, 5), whole.substr(0, whole.size() - 1)}) {
    Files::Write(file, damaged);
    loader.MemPurge(false);
    EXPECT_FALSE(Wait(loader.CreateLoadTask(root + "a.bin")));
    EXPECT_EQ(*Wait(loader.CreateLoadTask(root + "a.bin")), "bytes");
    loader.MemPurge(false);
    EXPECT_EQ(*Wait(loader.CreateLoadTask(root + "a.bin")), "bytes");
  }
  EXPECT_EQ(Asked("content/a.bin"), 5);
}

TEST_F(Content, KeepsFilmsUnchanged) {
  const FBSFactory& store = FBSFactory::Instance();
  ScenarioGambitData film;
  film.Title = "春のにわ";
  store.SaveScenarioGambitData("film", film);
  const std::string file = Stored("fbs/film.bin");
  const Bytes written = *Files::Read(file);
  flatbuffers::FlatBufferBuilder table;
  table.Finish(film.ExportFBS(table));
  EXPECT_EQ(written, Bytes(reinterpret_cast<const char*>(table.GetBufferPointer()), table.GetSize()));
  EXPECT_EQ(store.LoadScenarioGambitData("film")->Title, film.Title);
  Files::Write(file, written.substr(0, 20));
  EXPECT_FALSE(store.LoadScenarioGambitData("film"));
  EXPECT_EQ(Files::Read(file), written.substr(0, 20));
}

TEST_F(Content, IsReturnedIfItCannotBeCached) {
  Put("content/a/b.bin", "bytes");
  Files::Write(Cached("bin/a"), "a file where the folder should be");
  BinaryLoader loader;
  EXPECT_EQ(*Wait(loader.CreateLoadTask(root + "a/b.bin")), "bytes");
  EXPECT_EQ(loader.LoadingState.Get(), 1);
}

TEST_F(Content, IsNeverCachedOutsideOfItsFolder) {
  TextureLoader loader(false);
  for (auto& [url, kept] : std::vector<std::pair<std::string, bool>>{{root + "a.png", true},
                                                                     {root + "a.png?", true},
                                                                     {root + "a.png?v=2", true},
                                                                     {root + "a.png? -5 ", false},
                                                                     {root + "../a.png", false},
                                                                     {root + "/etc/a.png", false},
                                                                     {"https://elsewhere/a.png", false},
                                                                     {root + "upcontent/a.png", false}}) {
    EXPECT_EQ(loader.IsLocalSave(url), kept) << url;
  }
}

TEST_F(Content, RefusesHugeUploadsOfPlayers) {
  for (const auto& [size, isTaken] : {std::pair(600, true), {2100, false}}) {
    const std::string name = "upcontent/" + std::to_string(size) + ".png";
    Put("content/" + name, Picture(size, size, {9, 8, 7, 255}).ToPng());
    TextureLoader loader(false);
    EXPECT_EQ(bool(Wait(loader.CreateLoadTask(root + name))), isTaken) << size;
  }
}

TEST_F(Content, IsDeletedWhenUnusedForLong) {
  Put("content/old.png", Png(5));
  Put("content/new.png", Png(5));
  DateTime now = Time::FromMilliseconds(1'000'000'000'000);
  Time::SetClock([&] { return now; });
  TextureLoader loader(false);
  Wait(loader.CreateLoadTask(root + "old.png"));
  now += std::chrono::days(4);
  Wait(loader.CreateLoadTask(root + "new.png"));
  now += std::chrono::days(2);
  TextureLoader next(true);
  EXPECT_FALSE(Files::Exists(*next.CachePath(root + "old.png")));
  EXPECT_TRUE(Files::Exists(*next.CachePath(root + "new.png")));
  now += std::chrono::milliseconds(1);
  next.DeleteAllLocalTempTime();
  EXPECT_FALSE(Files::Exists(*next.CachePath(root + "new.png")));
}

TEST_F(Content, IndexIsReadUpToTheDamage) {
  const std::string file = Folder + "/time.dic", folder = Folder + "/tex/";
  const TimeRefs::Rules rules{.File = file, .Kept = Folder};
  {
    TimeRefs refs(rules);
    refs.AddFolder("/elsewhere/");
    refs.Stamp(folder, "a/b.png");
    refs.Stamp(folder, "c.png");
    refs.LocalTimeDicSave();
  }
  const Bytes whole = *Files::Read(file);
  EXPECT_EQ(TimeRefs(rules).Names(folder).size(), 2u);
  // Entries of folders outside of the cache are dropped.
  EXPECT_EQ(Files::Read(file)->find("/elsewhere/"), Bytes::npos);
  for (size_t size = 0; size < whole.size(); ++size) {
    Files::Write(file, whole.substr(0, size));
    EXPECT_LT(TimeRefs(rules).Names(folder).size(), 2u) << size;
  }
}

TEST_F(Content, IsNotKeptInMemoryIfReleasedMeanwhile) {
  Put("content/a.png", Png(5));
  TextureLoader loader(true);
  auto load = loader.CreateLoadTask(root + "a.png");
  loader.ClearCacheFile(root + "a.png");  // releases the picture before it has loaded
  const std::weak_ptr<Texture> texture = *Wait(std::move(load));
  EXPECT_TRUE(texture.expired());
}

TEST_F(Content, OfAViewIsReleasedWhenMemoryIsLow) {
  Put("content/a.png", Png(5));
  const auto view = ITextureLoader::CreateForView();
  TextureLoader game(false);
  const std::string url = root + "a.png";
  const TextureRef shown = *Wait(view->CreateLoadTask(url)), kept = *Wait(game.CreateLoadTask(url));
  World::LowMemory()();
  EXPECT_NE(*Wait(view->CreateLoadTask(url)), shown);
  EXPECT_EQ(*Wait(game.CreateLoadTask(url)), kept);
  EXPECT_EQ(shown->Width(), 5);
  game.MemPurge(true);  // destroys the picture after two seconds, though it is in use
  EXPECT_EQ(kept->Width(), 5);
  RunFrames(70);
  EXPECT_EQ(kept->Width(), 0);
}

}  // namespace
