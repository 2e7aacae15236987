#include "engine/data/Bundle.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Log.h"
#include "engine/data/Archive.h"
#include "engine/data/Picture.h"

namespace Engine {
namespace {

struct BundleTest : testing::Test {
  Owner owner;
  std::string logged;
  std::shared_ptr<void> handler = Log::Listen([this](const LogEntry& entry) { logged += entry.Text; });
  BundleTest() { Log::SetConsole(false); }
  ~BundleTest() override { Log::SetConsole(true); }

  void Run(std::function<Task<>()> story) {
    const TaskHandle running = Start(owner, std::move(story));
    while (running.Active()) {
      std::this_thread::yield();
      Loop::BeginFrame(0.01);
      Loop::RunPosted();
      Loop::Run(Phase::Tasks);
    }
  }
  bool Opens(const Bytes& archive) {
    bool opened = false;
    Run([&]() -> Task<> { opened = co_await Bundle::From(archive, "x.ab") != nullptr; });
    return opened;
  }
};

const std::string MANIFEST =
    R"({"assets":[{"name":"a","type":"text","file":"a.txt","parts":["b","none","bad","c"]},)"
    R"({"name":"b","type":"picture","file":"b.png"},{"name":"bad","type":"picture","file":"a.txt"},)"
    R"({"name":"c","type":"text","file":"deep/c.txt"},{"name":"d","type":"new","file":"a.txt"}]})";

TEST_F(BundleTest, ReturnsAssetsByNameAndType) {
  const Bytes archive = Archive::Pack(
      {{"manifest.json", MANIFEST}, {"a.txt", "first"}, {"b.png", Picture(3, 2).ToPng()}, {"deep/c.txt", "last"}});
  std::shared_ptr<std::string> text;
  std::vector<AssetRef> all;
  Run([&]() -> Task<> {
    const auto bundle = co_await Bundle::From(archive, "x.ab");
    text = co_await bundle->Get<std::string>("a");
    EXPECT_EQ(co_await bundle->Get<std::string>("a"), text);
    EXPECT_FALSE(co_await bundle->Get<Picture>("a"));
    EXPECT_FALSE(co_await bundle->Get<std::string>("none"));
    EXPECT_FALSE(co_await bundle->Get<std::string>("d"));
    all = co_await bundle->All("a");
  });
  EXPECT_EQ(*text, "first");  // assets can be used after their bundle is destroyed
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all[0].As<std::string>(), text);
  EXPECT_EQ(all[1].As<Picture>()->Width, 3);
  EXPECT_EQ(*all[2].As<std::string>(), "last");
  EXPECT_EQ(logged, "cannot load d: no loader for the type newcannot load bad: not a PNG picture, or too large");
}

TEST_F(BundleTest, LogsDamagedBundles) {
  const OrderedMap<Bytes> files{{"manifest.json", MANIFEST}, {"a.txt", std::string(1000, 'a')}};
  EXPECT_FALSE(Opens(Archive::Pack({{"a.txt", "x"}})));
  EXPECT_NE(logged.find("x.ab: manifest.json: it is missing"), logged.npos) << logged;
  EXPECT_FALSE(Opens(Archive::Pack({{"manifest.json", "{"}})));
  EXPECT_FALSE(Opens(Archive::Pack({{"manifest.json", R"({"assets":[{"name":1}]})"}})));
  EXPECT_FALSE(Opens(Archive::Pack(files)));  // b.png is missing
  EXPECT_FALSE(Opens("<html>"));
  std::shared_ptr<Bundle> none;
  Run([&]() -> Task<> { none = co_await Bundle::Open("not/there.ab"); });
  EXPECT_FALSE(none);
  EXPECT_NE(logged.find("not/there.ab: there is no such file"), logged.npos) << logged;
}

TEST(Archive, RoundTrips) {
  const OrderedMap<Bytes> files{{"b/庭.bin", std::string(100000, '\0')}, {"a", ""}, {"c", "text"}};
  const Bytes archive = Archive::Pack(files);
  EXPECT_LT(archive.size(), 1000u);
  EXPECT_EQ(Archive::Unpack(archive), files);
  EXPECT_EQ(Archive::Pack(files), archive);
  EXPECT_EQ(Archive::Unpack(Archive::Pack({})).size(), 0u);
}

TEST(Archive, RejectsUnsafeArchives) {
  EXPECT_THROW(Archive::Unpack(Archive::Pack({{"../a", "x"}})), ArchiveError);
  EXPECT_THROW(Archive::Unpack(Archive::Pack({{"/a", "x"}})), ArchiveError);
  const Bytes archive = Archive::Pack({{"a", std::string(1000, 'a')}, {"b", std::string(1000, 'b')}});
  EXPECT_EQ(Archive::Unpack(archive, 2000).size(), 2u);
  EXPECT_THROW(Archive::Unpack(archive, 1999), ArchiveError);
  for (size_t i = 0; i < archive.size(); ++i) {  // truncated or changed archives must not crash
    Bytes damaged = archive;
    damaged[i] ^= 0x55;
    for (const Bytes& bytes : {damaged, archive.substr(0, i)}) {
      try {
        for (auto& [name, content] : Archive::Unpack(bytes, 10000)) EXPECT_LE(content.size(), 10000u);
      } catch (const ArchiveError&) {}
    }
  }
}

}  // namespace
}  // namespace Engine
