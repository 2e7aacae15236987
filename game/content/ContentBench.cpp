// Measures loading cached pictures, comparing 20,000 files with a resource list, and the memory in use after ten areas.
#include <GLES3/gl3.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/data/Archive.h"
#include "engine/device/LocalDevice.h"
#include "engine/net/Trust.h"
#include "engine/render/PicturePackage.h"
#include "engine/render/Render.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/content/ContentPaths.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "tools/bench/Bench.h"
#include "tools/testserver/TestServer.h"

namespace Halvo {
namespace {

class ABenchDevice {
 public:
  const std::string Folder = std::filesystem::temp_directory_path() / ("content" + std::to_string(getpid()));

  ABenchDevice() {
    Files::MakeFolder(Folder);
    Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder}));
    Settings::Set("contentHost", "localhost");
    Engine::Log::SetLevel(LogLevel::Error);
  }
  ~ABenchDevice() {
    World::Close();
    Device::Use(nullptr);
    Files::Remove(Folder);
  }
};

/// Returns a picture with enough detail to take some time to decode.
Bytes Thumbnail(int number, int size) {
  Picture picture(size, size, {0, 0, 0, 0});
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      const int distance = (x - size / 2) * (x - size / 2) + (y - size / 2) * (y - size / 2);
      if (distance > size * size / 4) continue;
      picture.At(x, y) = {uint8_t(x * 3 + number), uint8_t((x ^ y) + number / 2), uint8_t(y * 2), 255};
    }
  }
  return picture.ToPng();
}

/// Writes a picture into the cache, as if it had been downloaded before.
void Cache(const std::string& url, const Bytes& png) {
  Bytes packed;
  PicturePackage(*Picture::FromPng(png)).Write(packed);
  Files::Write(*TextureLoader(false).CachePath(url), packed);
}

const Bench::Row WARM("content-warm", 1.3, [] {
  constexpr size_t COUNT = 500;
  const ABenchDevice device;
  Engine::Window::Open({.Width = 1136, .Height = 640, .Hidden = true});
  std::vector<Bytes> files;
  std::vector<std::string> urls;
  TextureLoader loader(false);
  const std::string folder = HOST "/content/item/furniture/img/2x/";
  const auto pictures = Files::List(folder, "*.png");
  for (size_t i = 0; i < COUNT; ++i) {
    const std::string name = "item/furniture/img/" + std::to_string(i) + ".png";
    files.push_back(Files::Read(folder + pictures.at(i % pictures.size())).value());
    urls.push_back(URLConfiguration::ContentRoot() + name);
    Cache(urls.back(), files.back());
  }
  const auto ours = [&] {
    Owner player;
    std::vector<TextureRef> shown;
    const auto show = [&]() -> Task<> { shown = co_await loader.CreateLoadTasks(urls); };
    Start(player, show);
    while (shown.empty()) Bench::DrawFrame();
    for (auto& texture : shown) texture->EnsureUploaded();
    glFinish();
    for (auto& url : urls) loader.ClearCacheFile(url);
  };
  // Reference: decodes the same pictures in the background and passes them to the main thread.
  const auto decode = [&] {
    size_t done = 0;
    for (const Bytes& file : files) {
      const auto work = [&file] { return std::make_shared<Picture>(std::move(*Picture::FromPng(file))); };
      const auto receive = [&done, load = Background(work)]() -> Task<> {
        co_await load;
        ++done;
      };
      Start(World::GlobalOwner(), receive);
    }
    while (done < COUNT) World::Step(0);
  };
  const auto result = Bench::Compare(ours, decode, 7);
  Engine::Window::Close();
  return result;
});

// ---- comparing 20,000 files

template <class T> void Put(Bytes& bytes, T number) {
  for (size_t i = 0; i < sizeof number; ++i) bytes += char(uint64_t(number) >> 8 * i);
}

const Bench::Row CHECK("content-check", 3, [] {
  constexpr uint32_t COUNT = 20'000;
  constexpr size_t SIZE = 3000;
  const ABenchDevice device;
  const std::string folder = device.Folder + "/furniture/";
  Bytes entries;
  std::vector<std::string> paths;
  for (uint32_t i = 0; i < COUNT; ++i) {
    const std::string name = std::to_string(i) + ".ab";
    const Bytes file(SIZE, char(i));
    paths.push_back(folder + name);
    Files::Write(paths.back(), file);
    Put(entries, uint16_t(name.size()));
    entries += name;
    Put(entries, uint32_t(Fnv1::Hash32(file)));
    Put(entries, uint64_t(SIZE));
  }
  // The host's list alternately has one more file.
  std::atomic<bool> hasMore = false;
  TestServer host([&](auto&) {
    Bytes list;
    Put(list, COUNT + hasMore);
    list += entries;
    if (hasMore) list += Bytes("\1\0x\0\0\0\0\0\0\0\0\0\0\0\0", 15);
    return TestReply{.Body = list};
  });
  Trust::SetExtraCertificates(host.Certificate());
  ResourceListLoader lists(folder, host.Address("/furniture/"));
  const auto wait = [](Task<> task) {
    bool done = false;
    Owner player;
    const auto flow = [&]() -> Task<> {
      co_await std::move(task);
      done = true;
    };
    Start(player, flow);
    while (!done) World::Step(0);
  };
  wait(lists.Init());
  const auto ours = [&] {
    hasMore = !hasMore;
    wait(lists.UpdateResouceList(true));
  };
  const auto read = [&] {
    int32_t sum = 0;
    for (auto& path : paths) sum ^= Fnv1::Hash32(*Files::Read(path));
    if (sum == 1) throw std::logic_error("the compiler must not leave this out");
  };
  return Bench::Compare(ours, read, 5);
});

// ---- memory after ten areas

Bytes Furniture(const std::string& name, int number) {
  return Archive::Pack({{"manifest.json", R"({"assets":[{"name":")" + name + R"(","type":"sprite","file":"a.png"}]})"},
                        {"a.png", Thumbnail(number, 256)}});
}

const Bench::Row MEMORY("content-memory", 1.1, [] {
  constexpr int PLACES = 10, THINGS = 40;
  const ABenchDevice device;
  RegisterRenderTypes(ComponentRegistry::Instance());
  const auto content = std::make_unique<ContentLoader>();
  std::vector<TextureRef> pictures;
  std::vector<SpriteRef> sprites;
  /// Leaves the last area and loads all pictures of this one.
  const auto visit = [&](int place) {
    Owner player;
    bool done = false;
    const auto flow = [&]() -> Task<> {
      pictures.clear();
      sprites.clear();
      co_await content->MemCachePurge();
      for (int i = place * THINGS; i < (place + 1) * THINGS; ++i) {
        const std::string picture =
            URLConfiguration::ContentRoot() + "item/furniture/object/2x/" + std::to_string(i) + ".png";
        const std::string name = "thing" + std::to_string(i);
        Cache(picture, Thumbnail(i, 256));
        Files::Write(Device::Current().PathOf(Device::Folder::Persistent) + "/ab/bundlefurniture/" + name + ".ab",
                     Furniture(name, i));
        pictures.push_back(co_await content->LoadTexture(picture));
        sprites.push_back(co_await content->LoadBundleFurniture("furniture_" + name));
        if (!sprites.back()) throw std::logic_error("the bundle has no sprite");
      }
      done = true;
    };
    Start(player, flow);
    while (!done) World::Step(1 / 30.0);
    for (int i = 0; i < 90; ++i) World::Step(1 / 30.0);  // what was shown last is released after a while
    return Bench::Memory();
  };
  Bench::Result result;
  for (int place = 0; place < PLACES; ++place) {
    const double used = visit(place);
    if (place == 1) result.reference = used;
    result.ours = used;
  }
  return result;
});

}  // namespace
}  // namespace Halvo
