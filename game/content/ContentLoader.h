#pragma once
// All content that does not ship with the game: pictures, texts, records, bundles. Features reach it with
//   co_await Main().ContentLoader()->LoadFurnitureImage(code)
// or, where there is no presenter, with ContentLoader::Instance(). A load that fails throws; players hear of lost
// connections from the root presenter.
#include "game/content/BundleLoaders.h"
#include "game/content/GrowthContentSpecifier.h"
#include "game/content/TextLoader.h"
#include "game/content/TextureLoader.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

class ContentLoader final : public Owner, public IBgmLoader {
 public:
  FailureHandler FailedConnection;  // a download has failed
  FailureHandler DiskFullError;

  ContentLoader();
  ~ContentLoader() override;
  /// The first one that was made and still lives, or null.
  static ContentLoader* Instance();

  // ---- pictures
  Task<std::vector<TextureRef>> LoadNPCTexture(std::string code, bool is2x);  // the body and its faces
  Task<TextureRef> LoadAvatarItemContent(std::string category, std::string code, bool is2x);
  Task<TextureRef> LoadAnimalAvatarParts(std::string code, bool is2x);
  Task<TextureRef> LoadNpcNameLabel(std::string code);
  Task<TextureRef> LoadCinemaContentData(std::string type, std::string code);
  Task<TextureRef> LoadShopAreaBackground(std::string code, std::string timezone);
  Task<TextureRef> LoadFurnitureImage(std::string code, bool useUpdateAddByte = false);
  Task<TextureRef> LoadSoilContent(std::string code);
  Task<TextureRef> LoadItemContent(std::string code);
  /// Any other, by its whole address.
  Task<TextureRef> LoadTexture(std::string url) { return _textureLoader.CreateLoadTask(std::move(url)); }
  TextureLoader& Textures() { return _textureLoader; }

  // ---- texts
  Task<std::string> LoadFarmAnimalColor(std::string id);
  Task<std::string> LoadFarmAnimalAction(std::string id);
  Task<std::string> LoadFarmAnimalActionConfiguration();
  Task<std::string> LoadFilmData(std::string id);
  Task<std::vector<std::string>> LoadAnimationFurnitureList();  // furniture that moves by a skeleton
  Task<std::vector<int32_t>> LoadTierList();                    // prices

  // ---- FlatBuffers, for FBSFactory
  Task<Bytes> LoadFarmAnimalActionBin(std::string id);
  Task<Bytes> LoadFilmBin(std::string id);
  Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool is2x);
  Task<Bytes> LoadItemBin(std::string category, std::string id, bool is2x);
  Task<Bytes> LoadAnimalAvatarPartsBin(std::string category, std::string id);
  Task<Bytes> LoadFarmAnimalColorBin(std::string code);
  Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool is2x);
  static Task<Bytes> LoadDefaultAvatarPartsBin(std::string category, std::string id, bool is2x);  // ships with the game

  // ---- what items say about themselves
  /// Furniture, scenery and plants, as their records read it. Null if it is no JSON object. With builtInFirst a
  /// description that ships with the game counts before the host's.
  Task<JsonRef> LoadItemJson(std::string code, bool builtInFirst = false);
  /// A plant's description and its picture at a level from 1 to 4.
  Task<std::pair<JsonRef, TextureRef>> LoadGrowthContent(std::string code, int level, bool isPlant);
  Task<std::pair<JsonRef, TextureRef>> LoadPlantContent(const GrowthContentSpecifier& plant) {
    return LoadGrowthContent(plant.Code, plant.Level, true);
  }

  // ---- out of bundles; null if the bundle lacks it
  Task<SpriteRef> LoadFaqSprite(std::string objName);
  Task<SpriteRef> LoadGachaSprite(std::string objName);
  Task<SpriteRef> LoadAreaListSprite(std::string objName);
  Task<TextureRef> LoadAvatar(std::string id, std::string code);
  Task<std::shared_ptr<SkinUIMasta>> LoadSkinUIMasta(std::string id);
  Task<ClipRef> LoadBGM(std::string id) override;
  Task<std::shared_ptr<TimelineActionScriptable>> LoadTimeLineAction() { return _otherLoader.LoadTimelineAction(); }
  Task<SpriteRef> LoadBundleFurniture(std::string code, bool useUpdateAddByte = false);
  Task<AtlasRef> LoadFurnitureAtlas(std::string id, GradeIndetifier grade, bool useUpdateAddByte = false);
  Task<SkeletonRef> LoadFurnitureSkel(std::string id, Direction direction, bool useUpdateAddByte = false);
  Task<SkeletonRef> LoadSkel(std::string category, std::string id, bool useUpdateAddByte = false);
  Task<SkeletonRef> LoadSkinSkel(std::string category, std::string id);

  // ---- what has changed on the host, and how much is to come
  Task<> ResourceCheck();
  Task<> AssetListResourceCheck() { return _assetListProvider.UpdateResource(false); }
  Task<> ContentListResourceCheck() { return _contentListProvider.UpdateResource(false); }
  bool InitDownLoadIsEnd() const { return _otherLoader.InitDownLoadIsEnd(_assetListProvider); }
  int64_t GetInitDownLoadSize() const;
  /// What the first start needs. What is there already is not downloaded again.
  Task<> InitDownLoad() { return _otherLoader.InitDownLoad(); }
  // Bytes of those that are not on the device. Names of files end in ".ab", those of fishing do not.
  int64_t GetFurnitureDownLoadSize(const std::vector<std::string>& files) const;
  int64_t GetOuterFurnitureDownLoadSize(const std::string& file) const;
  int64_t GetSkelNpcDownLoadSize(const std::string& file) const;
  int64_t GetFishingDownLoadSize(const std::vector<std::string>& names) const;
  bool StartedFurnitureDownLoad(const std::string& id) const { return _furnitureProvider.StartedFurnitureDownLoad(id); }
  bool StartedOuterFurnitureDownLoad(const std::string& id) const {
    return _furnitureProvider.StartedOuterFurnitureDownLoad(id);
  }

  // ---- the progress that players see
  ObservableValue<int64_t> DownLoadMaxFileSize;  // 0: nobody counts
  ObservableValue<uint64_t> DownLoadingFileSize;
  ObservableValue<float> NowDownloadProgress;
  /// Counts from now on, and calls once when all have come.
  void SetupDownloadState(int64_t size, Callback<void()> complete = {});
  void ResetDownloadFileSize() { SetupDownloadState(0); }

  // ---- memory
  /// Lets go of all that nobody shows. Whoever leaves a place lets go of its pictures too: in two seconds they are
  /// gone.
  Task<> MemCachePurge(bool isLeaving = true);
  /// Keeps the pictures.
  Task<> SetSecondaryMemCachePurge(bool force);
  bool IsExecutingMemCachePurge() const { return _executingMemCachePurge; }
  void DeleteAllTexture() { _textureLoader.DeleteAllLocalTempTime(); }
  void MemPurgeByDirectory(std::string_view targetDirectory) { _otherLoader._MemPurgeByDirectory(targetDirectory); }
  void ClearAssetCacheList() { _otherLoader._ClearCacheList(); }

 private:
  template <class T> Task<T> Warned(Task<T> load, std::string name, std::string code);
  template <class T> Task<T> Told(Task<T> load, std::string name);
  template <class... A> Task<TextureRef> Png(std::string name, std::string code, const A&... path);
  template <class... A> Task<std::string> Text(std::string name, std::string code, const A&... path);
  template <class... A> Task<Bytes> Bin(std::string name, std::string code, const A&... path);
  int64_t MissingSize(std::string_view folder, const std::string& file) const;
  void DownloadedSizeAct(uint64_t added);

  ILogger& Log = Logger::GetLogger(LoggerType::CoreContentAssetLoader);
  ResourceListProvider _assetListProvider, _contentListProvider;
  TextLoader _textLoader;
  TextureLoader _textureLoader{false};
  BinaryLoader _binaryLoader;
  OtherLoader _otherLoader;
  FurnitureAssetProvider _furnitureProvider;
  SkelLoader _skelLoader;
  std::map<std::string, JsonRef> _metaCacheDic;  // by the address of the description
  TextureRef _plantLevel1Texture, _plantLevel2Texture;
  std::vector<std::string> _skelAnimationFurnitureList;
  std::vector<int32_t> _tierMap;
  Callback<void()> _downloadStateComplete;
  bool _executingMemCachePurge = false;
};

}  // namespace Halvo
