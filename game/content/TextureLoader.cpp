#include "game/content/TextureLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/scene/World.h"

namespace Halvo {
namespace {

constexpr uint64_t FIVE_DAYS = 432000;

// Pictures that are only shown. Their pixels need not stay in memory once they are on the card.
constexpr std::string_view NOT_READABLE[]{
    "/img/",     "/status/",  "/quest/task/",        "/information/",  "/npc/label/", "/gacha/",
    "/profile/", "/fishing/area/title/", "/fishing/fish/", "/trophy/", "/gemshop/",
    "/upcontent/thumb/design/", "/missing.png"};

/// In a handle, since what comes from another thread is copied to all who wait for it.
std::shared_ptr<Picture> Decode(const std::optional<Bytes>& file, const std::string& name) {
  auto picture = file ? Picture::FromPng(*file) : std::nullopt;
  if (!picture) throw std::runtime_error("no picture that can be read: " + name);
  return std::make_shared<Picture>(std::move(*picture));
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
  WebReply reply = co_await Download(WebRequest("GET", url), url, OnFailedConnection);
  Log.Debug("Downloaded to: ", url);
  const auto file = std::make_shared<std::optional<Bytes>>(std::move(reply.Body));
  const auto name = ListProvider ? TempFileName(url) : std::nullopt;
  const auto listed = name ? ListProvider->GetResourceHash(*name) : std::nullopt;
  const auto decode = [file, url, listed] {
    auto picture = Decode(*file, url);
    if (listed && !ResourceListProvider::MayBeKept(**file, *listed, url)) (*file)->clear();
    return picture;
  };
  const auto picture = co_await Background(decode);
  Fetched fetched{Texture::From(std::move(*picture)), std::move(**file)};
  co_return fetched;
}

Task<TextureRef> TextureLoader::AsyncPngLoad(std::string path) {
  const auto read = [path] { return Decode(Files::Read(path), path); };
  const auto picture = co_await Background(read);
  const std::string_view name = std::string_view(path).substr(SaveDirPath().size() - 1);  // begins with its slash
  const bool readable =
      std::ranges::none_of(NOT_READABLE, [&](auto part) { return name.find(part) != name.npos; });
  co_return Texture::From(std::move(*picture), readable);
}

void TextureLoader::Destract(const TextureRef& texture) {
  After(World::Root(), 2, [texture] { texture->Destroy(); });
}

// Each view has one, also where a scene runs without the rest of the game.
[[maybe_unused]] static const bool ready = [] {
  ITextureLoader::MakeForView = [] { return std::make_unique<TextureLoader>(true); };
  return true;
}();

}  // namespace Halvo
