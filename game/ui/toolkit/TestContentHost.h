#pragma once
// For benchmarks of screens that load pictures while they run.
#include <filesystem>
#include <set>

#include "engine/base/Files.h"
#include "engine/net/Trust.h"
#include "game/core/services/ITextureLoader.h"
#include "game/core/services/Settings.h"
#include "tools/testserver/TestServer.h"

namespace Halvo {

/// Local content host. Serves the files that the build has made, and a default picture for all others.
class TestContentHost {
 public:
  TestContentHost() {
    Trust::SetExtraCertificates(_server.Certificate());
    for (const char* const host : {"contentHost", "upcontentHost"}) {
      Settings::Set(host, "localhost:" + std::to_string(_server.Port()));
    }
  }

 private:
  const std::string _assets = std::getenv("TOBUVESK_ASSETS") ? std::getenv("TOBUVESK_ASSETS") : "";
  const std::string _served = std::filesystem::path(_assets).parent_path() / "host";
  const Bytes _png = Picture(128, 128, {200, 120, 90, 255}).ToPng();
  TestServer _server{[this](const TestRequest& request) {
    auto file = Files::Read(_served + request.Path.substr(0, request.Path.find('?')));
    if (file) return TestReply{.Body = std::move(*file)};
    return request.Path.find(".png") != std::string::npos ? TestReply{.Body = _png} : TestReply{.Status = 404};
  }};
};

/// Passes requests to another loader and remembers the textures that it returned.
class CountingTextureLoader final : public Owner, public ITextureLoader {
 public:
  explicit CountingTextureLoader(std::unique_ptr<ITextureLoader> real) : _real(std::move(real)) {}
  ~CountingTextureLoader() override { CancelOwned(); }
  Task<TextureRef> CreateLoadTask(std::string url) override {
    TextureRef texture = co_await _real->CreateLoadTask(std::move(url));
    _given.insert(texture);
    co_return texture;
  }
  bool ClearCacheFile(std::string_view url) override { return _real->ClearCacheFile(url); }

  /// Returns the number of pixels of these textures that are still in memory.
  double PixelsInMemory() {
    double pixels = 0;
    std::erase_if(_given, [](auto& texture) { return texture.expired(); });
    for (auto& texture : _given) pixels += double(texture.lock()->Width()) * texture.lock()->Height();
    return pixels;
  }

 private:
  std::unique_ptr<ITextureLoader> _real;
  std::set<std::weak_ptr<Texture>, std::owner_less<>> _given;
};

}  // namespace Halvo
