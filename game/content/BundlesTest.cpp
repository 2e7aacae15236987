// Tests bundles, resource lists and the first download.
#include "game/content/ContentTest.h"
#include "game/content/InitFurnitureAsset.h"

using namespace Halvo;

namespace {

class Bundles : public ContentTest {
 protected:
  static constexpr const char* LAMP = "asset/android/furniture/lamp.ab";
  const std::string url = AssetLoader::Url("furniture", "lamp");
};

TEST_F(Bundles, AreSharedAndCached) {
  Put(LAMP, Ab("lamp"));
  ContentLoader content;
  OtherLoader one, other;
  auto first = one.CreateLoadTask(url, false), second = other.CreateLoadTask(url, false);
  EXPECT_TRUE(content.StartedFurnitureDownLoad("furniture_lamp"));
  const BundleRef bundle = *Wait(std::move(first));
  EXPECT_EQ(*Wait(std::move(second)), bundle);
  const TextureRef picture = *Wait(bundle->Get<Texture>("lamp"));
  one.MemPurge();
  EXPECT_FALSE(content.StartedFurnitureDownLoad("furniture_lamp"));
  EXPECT_NE(*Wait(one.CreateLoadTask(url, false)), bundle);
  EXPECT_EQ(Asked(LAMP), 1);
  EXPECT_EQ(picture->Width(), 4);
}

TEST_F(Bundles, AreLoadedAgainIfDamaged) {
  OtherLoader loader;
  const Bytes outside = Archive::Pack({{"manifest.json", R"({"assets":[{"name":"a","type":"texture","file":"b"}]})"}});
  for (const Bytes& damaged : {Bytes("no archive"), Ab("lamp").substr(0, 50), outside}) {
    Put(LAMP, damaged);
    EXPECT_EQ(*Wait(loader.CreateLoadTask(url, false)), nullptr);
    EXPECT_FALSE(Files::Exists(Stored("ab/furniture/lamp.ab")));
  }
  Answer(LAMP, {.Status = 503});
  EXPECT_FALSE(Wait(loader.CreateLoadTask(url, false)));
  Put(LAMP, Ab("lamp"));
  EXPECT_NE(*Wait(loader.CreateLoadTask(url, false)), nullptr);
}

TEST_F(Bundles, AreDownloadedAgainAfterAChange) {
  PutBundles("furniture", {{"lamp.ab", Ab("lamp", 4)}, {"table.ab", Ab("table")}});
  Put("content/content.yr", List({}));
  const auto width = [&](ContentLoader& content) {
    OtherLoader loader;
    const BundleRef bundle = *Wait(loader.CreateLoadTask(url, false));
    content.MemPurgeByDirectory("");
    return (*Wait(bundle->Get<Texture>("lamp")))->Width();
  };
  {
    ContentLoader content;
    ASSERT_TRUE(Wait(content.ResourceCheck()));
    EXPECT_EQ(width(content), 4);
    EXPECT_GT(content.GetFurnitureDownLoadSize({"lamp.ab", "table.ab"}), 0);
    EXPECT_EQ(content.GetFurnitureDownLoadSize({"lamp.ab"}), 0);
  }
  PutBundles("furniture", {{"lamp.ab", Ab("lamp", 7)}, {"table.ab", Ab("table")}});
  // The changed bundle is downloaded even if the old list is missing.
  for (const std::string lost : {"", "ab/furniture/furniture.yr"}) {
    if (!lost.empty()) {
      Files::Write(Stored("ab/furniture/lamp.ab"), Ab("lamp", 4));
      Files::Remove(Stored(lost));
    }
    ContentLoader content;
    ASSERT_TRUE(Wait(content.ResourceCheck()));
    EXPECT_EQ(width(content), 7);
  }
}

TEST_F(Bundles, WithAWrongHashAreNotCached) {
  PutBundles("furniture", {{"lamp.ab", Ab("lamp", 7)}});
  const Bytes pictures = List({{"a.png", Png(7)}});
  Put("content/map/map.yr", pictures);
  Put("content/content.yr", List({{"map/map.yr", pictures}}));
  ContentLoader content;
  ASSERT_TRUE(Wait(content.ResourceCheck()));
  for (const int width : {4, 7}) {  // during an update the host still sends the old file
    Put("content/map/a.png", Png(width));
    TextureLoader loader(true);
    const std::string picture = URLConfiguration::ContentRoot() + "map/a.png";
    EXPECT_EQ((*Wait(loader.CreateLoadTask(picture)))->Width(), width);
    EXPECT_EQ(Files::Exists(*loader.CachePath(picture)), width == 7);
    Put(LAMP, Ab("lamp", width));
    EXPECT_TRUE(Wait(content.LoadFurnitureAtlas("furniture_lamp", GradeIndetifier::High)));
    EXPECT_TRUE(content.StartedFurnitureDownLoad("furniture_lamp"));  // the old file is used all the same
    EXPECT_EQ(Files::Exists(Stored("ab/furniture/lamp.ab")), width == 7);
    content.MemPurgeByDirectory("");
  }
}

TEST_F(Bundles, AndPicturesAreLoadedOnceForEachVersion) {
  const auto publish = [&](int width) {
    const std::vector<std::pair<std::string, Bytes>> files{{"a.png", Png(width)}};
    Put("content/map/map.yr", List(files));
    Put("content/content.yr", List({{"map/map.yr", List(files)}}));
    Put("content/map/a.png", Png(width));
  };
  Put("asset/android/android.yr", List({}));
  /// Starts the game and returns the width of the picture.
  const auto load = [&] {
    ContentLoader content;
    EXPECT_TRUE(Wait(content.ResourceCheck()));
    const auto texture = Wait(content.LoadTexture(URLConfiguration::ContentRoot() + "map/a.png"));
    return texture ? (*texture.Value)->Width() : 0;
  };
  publish(7);
  Files::Write(Cached("tex/map/a.png"), "written by an older version");
  EXPECT_EQ(load(), 7);
  EXPECT_EQ(load(), 7);
  EXPECT_EQ(Asked("content/map/a.png"), 1);
  Files::Remove(Cached("tex/map/map.yr"));
  EXPECT_EQ(load(), 7) << "without its old list, the picture is still known";
  EXPECT_EQ(Asked("content/map/a.png"), 1);
  publish(9);
  EXPECT_EQ(load(), 9);
  EXPECT_EQ(Asked("content/map/a.png"), 2);
}

TEST_F(Bundles, AreKeptIfTheirListIsDamaged) {
  PutBundles("furniture", {{"lamp.ab", Ab("lamp")}});
  Put("content/content.yr", List({}));
  ContentLoader content;
  ASSERT_TRUE(Wait(content.ResourceCheck()));
  Wait(content.LoadFurnitureAtlas("furniture_lamp", GradeIndetifier::High));
  const Bytes list = List({{"lamp.ab", "another"}});
  Put("asset/android/android.yr", List({{"furniture/furniture.yr", list}, {"../furniture.yr", list}}));
  for (const Bytes& damaged : {Bytes("\xff\xff\xff\xff", 4), list.substr(0, list.size() - 1), Bytes("<html></html>")}) {
    Put("asset/android/furniture/furniture.yr", damaged);
    EXPECT_FALSE(Wait(content.ResourceCheck()));
    EXPECT_TRUE(Files::Exists(Stored("ab/furniture/lamp.ab")));
  }
  Put("asset/android/furniture/furniture.yr", list);
  EXPECT_TRUE(Wait(content.ResourceCheck()));
  EXPECT_FALSE(Files::Exists(Stored("ab/furniture/lamp.ab")));
}

TEST_F(Bundles, OfTheFirstStartResumeTheDownload) {
  std::vector<std::pair<std::string, Bytes>> files;
  for (auto& name : InitFurnitureAsset()) files.push_back({name, Ab(name)});
  PutBundles("furniture", files);
  const std::string last = "asset/android/furniture/" + files.back().first;
  Answer(last, {.Silent = true});
  {
    ContentLoader content;
    EXPECT_FALSE(content.InitDownLoadIsEnd());
    EXPECT_EQ(content.GetInitDownLoadSize(), 0);  // the size is unknown without lists
    ASSERT_TRUE(Wait(content.AssetListResourceCheck()));
    Owner player;
    Start(player, content.InitDownLoad());
    RunUntil([&] { return content.GetInitDownLoadSize() == int64_t(files.back().second.size()); });
  }  // closes the game
  Put(last, files.back().second);
  ContentLoader content;
  ASSERT_TRUE(Wait(content.AssetListResourceCheck()));
  const int64_t left = content.GetInitDownLoadSize();
  EXPECT_EQ(left, int64_t(files.back().second.size()));
  int ends = 0;
  content.SetupDownloadState(left, [&] { ++ends; });
  ASSERT_TRUE(Wait(content.InitDownLoad()));
  EXPECT_TRUE(content.InitDownLoadIsEnd());
  EXPECT_EQ(content.DownLoadingFileSize.Get(), uint64_t(left));
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(Asked("asset/android/furniture/" + files.front().first), 1);
}

TEST_F(Bundles, ReportFailures) {
  ContentLoader content;
  int failures = 0;
  content.FailedConnection = [&] { ++failures; };
  EXPECT_FALSE(Wait(content.LoadNpcNameLabel("a")));
  EXPECT_FALSE(Wait(content.LoadFilmData("a")));
  EXPECT_FALSE(Wait(content.LoadBGM("A")));
  EXPECT_EQ(failures, 3);
  EXPECT_FALSE(Wait(content.LoadFilmBin("a")));  // callers of this function report failures themselves
  EXPECT_EQ(failures, 3);
}

}  // namespace
