#pragma once
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// Loads sheets from the build folder, so that tests and the gallery need no server.
class FolderAvatarLoader : public IAvatarLoader {
 public:
  /// `folder`: the folder that the host serves as "content", with a trailing slash. By default it is the one beside the
  /// assets.
  explicit FolderAvatarLoader(std::string folder = {}) : _folder(std::move(folder)) {}

  Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) override;
  Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) override;
  Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                             bool isLowQuality) override;
  Task<Bytes> LoadAnimal(Animal what, std::string code) override;
  Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string code) override;
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte) override;
  Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string code, bool isLowQuality) override;

 private:
  Task<Bytes> Read(std::string file) const;
  Task<std::shared_ptr<const Picture>> ReadPicture(std::string file) const;
  std::string _folder;
};

}  // namespace Halvo
