#include "game/content/TextureLoader.h"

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
bool IsTooLarge(std::string_view file, const std::string& name) {
  constexpr uint64_t MAX = 2048 * 2048;
  return name.find("/upcontent/") != name.npos &&
         (PicturePackage::IsPackage(file) || Pixels::PngPixelCount(file) > MAX);
}

struct Decoded {
  std::function<TextureRef()> Make;  // must be called on the main thread
  Bytes Packed;                      // replaces the file in the cache, so that it is compressed only once; may be empty
};

/// Decodes a PNG, or a package from the cache. Thread-safe.
Decoded Decode(std::string_view file, const std::string& name) {
  if (IsTooLarge(file, name)) file = {};
  if (IsSheet(name)) {
    if (auto picture = Picture::FromPng(file)) return {Texture::Prepare(std::move(*picture)), {}};
  } else if (const auto package = PicturePackage::From(file)) {
    Bytes packed;
    if (!PicturePackage::IsPackage(file)) package->Write(packed);
    return {CompressedTextureSource::Prepare(package), std::move(packed)};
  }
  throw std::runtime_error("no picture that can be read: " + name);
}

}  // namespace

TextureLoader::TextureLoader(bool isUILoader)
    : LoaderBase({.Logger = LoggerType::CoreContentTextureLoader,
                  .SaveDirName = "tex/",
                  .DeleteAfterSeconds = FIVE_DAYS,
                  .IsUILoader = isUILoader}) {
  LocalTempTimeDelete();
}

Task<TextureLoader::Fetched> TextureLoader::GetWebReq(std::string url) {
  WebReply reply = co_await Download(url, OnFailedConnection);
  Log.Debug("Downloaded to: ", url);
  const auto name = ListProvider ? TempFileName(url) : std::nullopt;
  const auto listed = name ? ListProvider->GetResourceHash(*name) : std::nullopt;
  const auto fetched = std::make_shared<std::pair<Decoded, Bytes>>(Decoded(), std::move(reply.Body));
  const auto decode = [fetched, url, listed] {
    auto& [decoded, file] = *fetched;
    decoded = Decode(file, url);
    if (listed && !ResourceListProvider::IsCacheable(file, *listed, url)) file.clear();
    else if (!decoded.Packed.empty()) file = std::move(decoded.Packed);
  };
  co_await Background(decode);
  Fetched result{fetched->first.Make(), std::move(fetched->second)};
  co_return result;
}

Task<TextureRef> TextureLoader::AsyncPngLoad(std::string path) {
  const std::string name =
      path.substr(SaveDirPath().size() - 1);  // the folder may contain words that Decode() looks for
  const auto read = [path, name] {
    const auto file = Files::Read(path);
    auto decoded = Decode(file ? std::string_view(*file) : "", name);
    if (!decoded.Packed.empty()) CatchAndLog([&] { Files::Write(path, decoded.Packed); });
    return std::move(decoded.Make);
  };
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
