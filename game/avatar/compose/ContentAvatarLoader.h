#pragma once
#include "game/avatar/compose/IAvatarLoader.h"

namespace Halvo {

/// Loads sheets from the content host.
class ContentAvatarLoader final : public IAvatarLoader {
 public:
  Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) override;
  Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) override;
  Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                             bool isLowQuality) override;
  Task<Bytes> LoadAnimal(Animal what, std::string code) override;
  Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string code) override;
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte) override;
  Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string code, bool isLowQuality) override;
};

}  // namespace Halvo
