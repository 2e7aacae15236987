#include "game/avatar/compose/ContentAvatarLoader.h"

#include "game/content/ContentLoader.h"

namespace Halvo {

static ContentLoader& Content() {
  if (ContentLoader* const loader = ContentLoader::Instance()) return *loader;
  throw std::logic_error("nobody loads the sheets of avatars");
}

Task<Bytes> ContentAvatarLoader::LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) {
  return Content().LoadAvatarPartsBin(std::move(category), std::move(id), isLowQuality);
}

Task<Bytes> ContentAvatarLoader::LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) {
  return Content().LoadFacepartsBin(std::move(category), std::move(code), isLowQuality);
}

Task<std::shared_ptr<const Picture>> ContentAvatarLoader::LoadAvatarItemContent(std::string category, std::string code,
                                                                                bool isLowQuality) {
  const TextureRef texture =
      co_await Content().LoadAvatarItemContent(std::move(category), std::move(code), isLowQuality);
  // A copy: others may put the texture away while the avatar is being made.
  co_return texture ? std::make_shared<const Picture>(texture->Read()) : nullptr;
}

}  // namespace Halvo
