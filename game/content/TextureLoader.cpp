#include "game/content/TextureLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/data/Pixels.h"
#include "engine/scene/World.h"

namespace Halvo {
namespace {

constexpr uint64_t FIVE_DAYS = 432000;

/// Returns whether the texture must keep its pixels in memory: avatars are composed from those of their sheets.
bool IsSheet(std::string_view name) {
  constexpr std::string_view SHEETS[]{"/item/cloth/", "/item/farmcloth/", "/item/farmanimal/avatar/", "/npc/"};
  return name.find("/npc/label/") == name.npos &&
         std::ranges::any_of(SHEETS, [&](auto part) { return name.find(part) != name.npos; });
}

/// Returns whether an upload of a player has so many pixels that decoding it could exhaust the memory.
bool IsTooLarge(std::string_view file, const std::string& name) {
  constexpr uint64_t MAX = 2048 * 2048;
  return name.find("/upcontent/") != name.npos && Pixels::PngPixelCount(file) > MAX;
}

/// Decodes the picture. Thread-safe, but the function that it returns must be called on the main thread.
std::function<TextureRef()> Decode(const std::optional<Bytes>& file, const std::string& name) {
  auto picture = file && !IsTooLarge(*file, name) ? Picture::FromPng(*file) : std::nullopt;
  if (!picture) throw std::runtime_error("no picture that can be read: " + name);
  return Texture::Prepare(std::move(*picture), IsSheet(name));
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
  const auto file = std::make_shared<std::optional<Bytes>>(std::move(reply.Body));
  const auto name = ListProvider ? TempFileName(url) : std::nullopt;
  const auto listed = name ? ListProvider->GetResourceHash(*name) : std::nullopt;
  const auto decode = [file, url, listed] {
    auto make = Decode(*file, url);
    if (listed && !ResourceListProvider::IsCacheable(**file, *listed, url)) (*file)->clear();
    return make;
  };
  const auto make = co_await Background(decode);
  Fetched fetched{make(), std::move(**file)};
  co_return fetched;
}

Task<TextureRef> TextureLoader::AsyncPngLoad(std::string path) {
  const auto read = [path] { return Decode(Files::Read(path), path); };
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
