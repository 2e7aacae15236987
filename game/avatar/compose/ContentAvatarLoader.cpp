#include "game/avatar/compose/ContentAvatarLoader.h"

#include "game/content/ContentLoader.h"

namespace Halvo {

static ContentLoader& Content() {
  if (ContentLoader* const loader = ContentLoader::Instance()) return *loader;
  throw std::logic_error("nobody loads the sheets of avatars");
}

/// Copies the pixels, since the texture may be released while the avatar is being composed.
static std::shared_ptr<const Picture> Copy(const TextureRef& texture) {
  return texture ? std::make_shared<const Picture>(texture->Read()) : nullptr;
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
  co_return Copy(texture);
}

Task<Bytes> ContentAvatarLoader::LoadAnimal(Animal what, std::string code) {
  switch (what) {
    case Animal::Sheet: return Content().LoadAnimalAvatarPartsBin("/farmanimal", std::move(code));
    case Animal::Action: return Content().LoadFarmAnimalActionBin(std::move(code));
    case Animal::Colour: return Content().LoadFarmAnimalColorBin(std::move(code));
    case Animal::ColourText: return Content().LoadFarmAnimalColor(std::move(code));
    case Animal::Kinds: break;
  }
  return Content().LoadFarmAnimalActionConfiguration();
}

Task<std::shared_ptr<const Picture>> ContentAvatarLoader::LoadAnimalSheet(std::string code) {
  const TextureRef texture = co_await Content().LoadAnimalAvatarParts(std::move(code), true);
  co_return Copy(texture);
}

Task<SkeletonRef> ContentAvatarLoader::LoadSkel(std::string category, std::string id, bool useUpdateAddByte) {
  return Content().LoadSkel(std::move(category), std::move(id), useUpdateAddByte);
}

Task<std::vector<std::shared_ptr<const Picture>>> ContentAvatarLoader::LoadNpc(std::string code, bool isLowQuality) {
  std::vector<std::shared_ptr<const Picture>> sheets;
  const auto textures = co_await Content().LoadNPCTexture(std::move(code), isLowQuality);
  for (const TextureRef& texture : textures) sheets.push_back(Copy(texture));
  co_return sheets;
}

}  // namespace Halvo
