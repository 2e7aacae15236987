#include "game/avatar/compose/FolderAvatarLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/data/Bundle.h"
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

Task<std::shared_ptr<const Picture>> FolderAvatarLoader::ReadPicture(std::string file) const {
  const Bytes png = co_await Read(std::move(file));
  const auto load = Background([png] {
    auto picture = Picture::FromPng(png);
    if (!picture) throw std::runtime_error("the picture is damaged");
    return std::make_shared<const Picture>(std::move(*picture));
  });
  co_return co_await load;
}

Task<std::shared_ptr<const Picture>> FolderAvatarLoader::LoadAvatarItemContent(std::string category, std::string code,
                                                                               bool isLowQuality) {
  return ReadPicture(StringUtility::join("item/", category, "/", Fineness(isLowQuality), code, ".png"));
}

Task<Bytes> FolderAvatarLoader::LoadAnimal(Animal what, std::string code) {
  const char* const folder = what == Animal::Sheet                             ? "fbs/"
                             : what == Animal::Action || what == Animal::Kinds ? "action/"
                                                                               : "color/";
  const bool isText = what == Animal::ColourText || what == Animal::Kinds;
  return Read(StringUtility::join("item/farmanimal/", folder, code, isText ? ".json" : ".bin"));
}

Task<std::shared_ptr<const Picture>> FolderAvatarLoader::LoadAnimalSheet(std::string code) {
  return ReadPicture("item/farmanimal/avatar/2x/" + code + ".png");
}

Task<SkeletonRef> FolderAvatarLoader::LoadSkel(std::string category, std::string id, bool) {
  const Bytes file = co_await Read("../asset/android/" + category + "/" + id + ".ab");
  const auto bundle = co_await Bundle::From(file, id);
  if (!bundle) throw std::runtime_error("the bundle of " + id + " is damaged");
  const auto data = co_await bundle->Get<SkeletonData>(id + "_SkeletonData");
  const auto images = co_await bundle->Get<Atlas>(id);
  if (data) data->Images = images;
  co_return data;
}

Task<std::vector<std::shared_ptr<const Picture>>> FolderAvatarLoader::LoadNpc(std::string code, bool isLowQuality) {
  const std::string file = "npc/" + Fineness(isLowQuality) + code;
  std::vector<std::shared_ptr<const Picture>> sheets;
  for (const char* const part : {"_body.png", "_aspect.png"}) {
    const auto sheet = co_await ReadPicture(file + part);
    sheets.push_back(sheet);
  }
  co_return sheets;
}

}  // namespace Halvo
