#include "game/avatar/compose/FolderAvatarLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

static std::string Fineness(bool isLowQuality) { return isLowQuality ? "2x/" : ""; }

Task<Bytes> FolderAvatarLoader::Read(std::string file) const {
  const std::string path = (_folder.empty() ? Resources::Root() + "/../host/content/" : _folder) + file;
  const auto load = Background([path] {
    auto bytes = Files::Read(path);
    if (!bytes) throw std::runtime_error("there is no " + path);
    return std::move(*bytes);
  });
  co_return co_await load;
}

Task<Bytes> FolderAvatarLoader::LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) {
  return Read(StringUtility::join("avatar/", Fineness(isLowQuality), category, "/", id, ".bin"));
}

Task<Bytes> FolderAvatarLoader::LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) {
  return Read(StringUtility::join("item/faceparts/", category, "/", Fineness(isLowQuality), code, ".bin"));
}

Task<std::shared_ptr<const Picture>> FolderAvatarLoader::LoadAvatarItemContent(std::string category, std::string code,
                                                                               bool isLowQuality) {
  const Bytes file = co_await Read(StringUtility::join("item/", category, "/", Fineness(isLowQuality), code, ".png"));
  const auto load = Background([file] {
    auto picture = Picture::FromPng(file);
    if (!picture) throw std::runtime_error("the picture is damaged");
    return std::make_shared<const Picture>(std::move(*picture));
  });
  co_return co_await load;
}

}  // namespace Halvo
