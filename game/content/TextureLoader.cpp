#include "game/content/TextureLoader.h"

#include <fmt/format.h>

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/data/Pixels.h"
#include "engine/render/TextureSource.h"
#include "engine/scene/World.h"

namespace Halvo {
namespace {

constexpr uint64_t FIVE_DAYS = 432000;

/// Returns whether the texture must keep its pixels in memory: avatars are composed from those of their sheets.
bool IsSheet(std::string_view name) {
  constexpr std::string_view SHEETS[]{"/item/cloth/", "/item/farmcloth/", "/item/farmanimal/avatar/", "/npc/"};
  return name.find("/npc/label/") == name.npos && name.find("/img/") == name.npos &&
         std::ranges::any_of(SHEETS, [&](auto part) { return name.find(part) != name.npos; });
}

/// Returns whether an upload of a player has so many pixels that decoding it could exhaust the memory.
bool IsTooLarge(std::string_view file, const std::string& url) {
  constexpr uint64_t MAX = 2048 * 2048;
  return url.find("/upcontent/") != url.npos && Pixels::PngPixelCount(file) > MAX;
}

struct Decoded {
  std::function<TextureRef()> Make;  // must be called on the main thread
  Bytes File;                        // file for the cache; may be empty
};

/// Decodes a download. Thread-safe.
Decoded Decode(Bytes file, const std::string& url, std::optional<int32_t> listed) {
  auto picture = IsTooLarge(file, url) ? std::nullopt : Picture::FromPng(file);
  if (!picture) throw std::runtime_error("no picture that can be read: " + url);
  if (listed && !ResourceListProvider::IsCacheable(file, *listed, url)) file.clear();
  if (IsSheet(url)) return {Texture::Prepare(std::move(*picture)), std::move(file)};
  const auto package = std::make_shared<const PicturePackage>(*picture);
  Bytes packed;
  if (!file.empty()) package->Write(packed);
  return {CompressedTextureSource::Prepare(package), std::move(packed)};
}

/// Reads a file of the cache. Thread-safe.
std::function<TextureRef()> ReadCached(const std::string& path) {
  const Bytes file = Files::Read(path).value_or("");
  std::string_view rest = file;
  if (!path.ends_with(PicturePackage::Extension())) {
    if (auto picture = Picture::FromPng(file)) return Texture::Prepare(std::move(*picture));
  } else if (auto package = PicturePackage::Read(rest)) {
    return CompressedTextureSource::Prepare(std::move(package));
  }
  throw std::runtime_error("no picture that can be read: " + path);
}

}  // namespace

TextureLoader::TextureLoader(bool isUILoader)
    : LoaderBase({.Logger = LoggerType::CoreContentTextureLoader,
                  .SaveDirName = "tex/",
                  .DeleteAfterSeconds = FIVE_DAYS,
                  .IsUILoader = isUILoader}) {
  LocalTempTimeDelete();
}

std::optional<int32_t> TextureLoader::ListedHash(std::string_view url) const {
  const auto name = ListProvider ? LoaderBase::TempFileName(url) : std::nullopt;
  return name ? ListProvider->GetResourceHash(*name) : std::nullopt;
}

/// Names contain the hash from the list and the format. So a picture that has changed, or that another version of the
/// game has cached, is simply not found.
std::optional<std::string> TextureLoader::TempFileName(std::string_view url) const {
  auto name = LoaderBase::TempFileName(url);
  const auto hash = ListedHash(url);
  if (name && hash) *name += fmt::format(".{:08x}", uint32_t(*hash));
  if (name && !IsSheet(url)) *name += PicturePackage::Extension();
  return name;
}

Task<TextureLoader::Fetched> TextureLoader::GetWebReq(std::string url) {
  const auto listed = ListedHash(url);  // the hash in the file's name, even if the list changes during the download
  WebReply reply = co_await Download(url, OnFailedConnection);
  Log.Debug("Downloaded to: ", url);
  const auto decode = [file = std::move(reply.Body), url, listed]() mutable {
    return std::make_shared<Decoded>(Decode(std::move(file), url, listed));
  };
  const auto decoded = co_await Background(decode);
  Fetched fetched{decoded->Make(), std::move(decoded->File)};
  co_return fetched;
}

Task<TextureRef> TextureLoader::AsyncPngLoad(std::string path) {
  const auto read = [path] { return ReadCached(path); };
  const auto make = co_await Background(read);
  co_return make();
}

void TextureLoader::Destract(const TextureRef& texture) {
  After(World::GlobalOwner(), 2, [texture] { texture->Destroy(); });
}

// Registered here, so that views have a loader also in scenes that run without the rest of the game.
[[maybe_unused]] static const bool areTexturesReady = [] {
  ITextureLoader::CreateForView = [] { return std::make_unique<TextureLoader>(true); };
  return true;
}();

}  // namespace Halvo
