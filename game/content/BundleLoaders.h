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

/// Resolution of furniture pictures.
enum class GradeIndetifier { High, Normal, Low };

/// Loads furniture by its id, which begins with "furniture_". Each piece has its own bundle, and so has each piece of
/// scenery around the garden.
class FurnitureAssetProvider final : public AssetLoader {
 public:
  ~FurnitureAssetProvider() override { CancelOwned(); }

  static std::string FurnitureUrl(std::string_view id);
  static std::string BundleFurnitureUrl(std::string_view id);
  bool StartedFurnitureDownLoad(std::string_view id) const { return StartedDownload(FurnitureUrl(id)); }
  bool StartedOuterFurnitureDownLoad(std::string_view id) const { return StartedDownload(BundleFurnitureUrl(id)); }

  /// Return null if the bundle has no such asset.
  Task<AtlasRef> LoadFurnitureAtlas(std::string id, GradeIndetifier grade, bool useUpdateAddByte);
  Task<SpriteRef> LoadBundleFurnitureAsync(std::string id, bool useUpdateAddByte);
  Task<SkeletonRef> LoadFurnitureSkel(std::string id, Direction direction, bool useUpdateAddByte);
};

/// Loads skeletal animations other than those of furniture.
class SkelLoader final : public AssetLoader {
 public:
  ~SkelLoader() override { CancelOwned(); }

  /// Prefers an animation that ships with the game. Returns null if the bundle has none.
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte);
  /// Prefers the bundle to what ships with the game. Returns null if there is neither, and doesn't throw if the
  /// download fails.
  Task<SkeletonRef> LoadAndCheckSkel(std::string category, std::string id);
};

/// Loads everything else that comes in bundles: banners, avatar pictures, skins, music, actions.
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

  // ---- bundles that the first start downloads
  bool InitDownLoadIsEnd(const ResourceListProvider& provider) const;
  std::vector<std::string> GetInitDownLoadList(const ResourceListProvider& provider) const;
  Task<> InitDownLoad();

 private:
  template <class T> Task<std::shared_ptr<T>> LoadOne(std::string category, std::string id, std::string asset);
};

}  // namespace Halvo
