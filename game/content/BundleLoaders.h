#pragma once
#include "engine/media/sound/Clip.h"
#include "engine/motion/SkeletonData.h"
#include "engine/render/Sprite.h"
#include "game/content/AssetLoader.h"
#include "game/content/SkinUIMasta.h"
#include "game/core/records/TimelineActionData.h"
#include "game/foundation/isometric/Cell.h"

namespace Halvo {

using TobuKit::Isometric::Direction;

/// How fine the pictures of furniture are.
enum class GradeIndetifier { High, Normal, Low };

/// Furniture by id, which begins with "furniture_". Each has a bundle of its own; so has what surrounds the garden.
class FurnitureAssetProvider final : public AssetLoader {
 public:
  ~FurnitureAssetProvider() override { CancelOwned(); }

  static std::string FurnitureUrl(std::string_view id);
  static std::string BundleFurnitureUrl(std::string_view id);
  bool StartedFurnitureDownLoad(std::string_view id) const { return StartedDownload(FurnitureUrl(id)); }
  bool StartedOuterFurnitureDownLoad(std::string_view id) const { return StartedDownload(BundleFurnitureUrl(id)); }

  /// All three give null if the bundle lacks it.
  Task<AtlasRef> LoadFurnitureAtlas(std::string id, GradeIndetifier grade, bool useUpdateAddByte);
  Task<SpriteRef> LoadBundleFurnitureAsync(std::string id, bool useUpdateAddByte);
  Task<SkeletonRef> LoadFurnitureSkel(std::string id, Direction direction, bool useUpdateAddByte);
};

/// Skeletal animations that are neither furniture nor part of the game.
class SkelLoader final : public AssetLoader {
 public:
  ~SkelLoader() override { CancelOwned(); }

  /// What ships with the game comes first. Null if the bundle lacks it.
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte);
  /// The bundle comes first. Never fails: null if there is none at all.
  Task<SkeletonRef> LoadAndCheckSkel(std::string category, std::string id);
};

/// All other bundles: banners, avatar pictures, skins, music, actions.
class OtherLoader final : public AssetLoader {
 public:
  ~OtherLoader() override { CancelOwned(); }

  Task<SpriteRef> LoadFaqTex(std::string objName);
  Task<SpriteRef> LoadGachaTex(std::string objName);
  Task<SpriteRef> LoadAreaListTex(std::string objName);
  Task<TextureRef> LoadAvatarTex(std::string id, std::string code);
  Task<std::shared_ptr<SkinUIMasta>> LoadSkinUIMasta(std::string id);
  Task<ClipRef> LoadBGM(std::string id);
  Task<std::shared_ptr<TimelineActionScriptable>> LoadTimelineAction();

  // ---- the bundles of the first start
  bool InitDownLoadIsEnd(const ResourceListProvider& provider) const;
  std::vector<std::string> GetInitDownLoadList(const ResourceListProvider& provider) const;
  Task<> InitDownLoad();

 private:
  template <class T> Task<std::shared_ptr<T>> LoadOne(std::string category, std::string id, std::string asset);
};

}  // namespace Halvo
