#pragma once
#include <map>
#include <mutex>

#include "engine/data/Archive.h"
#include "engine/motion/Motion.h"
#include "engine/net/Trust.h"
#include "engine/render/Render.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/CoreTest.h"
#include "game/core/services/Settings.h"
#include "game/core/services/URLConfiguration.h"
#include "tools/testserver/TestServer.h"

namespace Halvo {

/// Test fixture with a local content host and an empty device.
class ContentTest : public CoreTest {
 protected:
  ContentTest() {
    RegisterRenderTypes(ComponentRegistry::Instance());
    RegisterMotionTypes(ComponentRegistry::Instance());
    Trust::SetExtraCertificates(_server.Certificate());
    Settings::Set("contentHost", "localhost:" + std::to_string(_server.Port()));
  }

  /// `path`: below the root of the host, like "content/a.png".
  void Put(const std::string& path, Bytes file) { Answer(path, {.Body = std::move(file)}); }
  void Answer(const std::string& path, TestReply reply) {
    const std::lock_guard lock(_mutex);
    _files["/" + path] = std::move(reply);
  }
  int Asked(const std::string& path) {
    const std::lock_guard lock(_mutex);
    return _asked["/" + path];
  }

  static Bytes Png(int width, int height = 3) { return Picture(width, height, {9, 8, 7, 255}).ToPng(); }
  /// Returns a bundle with one picture.
  static Bytes Ab(const std::string& asset, int width = 4) {
    return Archive::Pack(
        {{"manifest.json", R"({"assets":[{"name":")" + asset + R"(","type":"texture","file":"a.png"}]})"},
         {"a.png", Png(width)}});
  }
  static Bytes List(const std::vector<std::pair<std::string, Bytes>>& files) {
    Bytes list = Number(files.size(), 4);
    for (auto& [name, file] : files) {
      list += Number(name.size(), 2) + name + Number(uint32_t(Fnv1::Hash32(file)), 4) + Number(file.size(), 8);
    }
    return list;
  }
  /// Puts bundles on the host, with their resource lists.
  void PutBundles(const std::string& folder, const std::vector<std::pair<std::string, Bytes>>& files) {
    for (auto& [name, file] : files) Put("asset/android/" + folder + "/" + name, file);
    const Bytes list = List(files);
    Put("asset/android/" + folder + "/" + folder + ".yr", list);
    Put("asset/android/android.yr", List({{folder + "/" + folder + ".yr", list}}));
  }

  template <class T> static Outcome<T> Wait(Task<T> task) {
    std::optional<Outcome<T>> outcome;
    Owner owner;
    const auto flow = [&]() -> Task<> { outcome = co_await Try(std::move(task)); };
    Start(owner, flow);
    RunUntil([&] { return outcome.has_value(); });
    return std::move(*outcome);
  }

  std::string Cached(const std::string& name) const {
    return Device::Current().PathOf(Device::Folder::Cache) + "/" + name;
  }
  std::string Stored(const std::string& name) const {
    return Device::Current().PathOf(Device::Folder::Persistent) + "/" + name;
  }

 private:
  static Bytes Number(uint64_t number, int size) {
    Bytes bytes;
    for (int i = 0; i < size; ++i) bytes += char(number >> 8 * i);
    return bytes;
  }
  TestReply Serve(const TestRequest& request) {
    const std::lock_guard lock(_mutex);
    const std::string path = request.Path.substr(0, request.Path.find('?'));
    ++_asked[path];
    const auto found = _files.find(path);
    return found == _files.end() ? TestReply{.Status = 404} : found->second;
  }

  std::mutex _mutex;
  std::map<std::string, TestReply> _files;
  std::map<std::string, int> _asked;
  TestServer _server{[this](const TestRequest& request) { return Serve(request); }};
};

}  // namespace Halvo
