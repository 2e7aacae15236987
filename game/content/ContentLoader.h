#pragma once
// Loads all content that doesn't ship with the game: pictures, texts, records, bundles. Features use it with
//   co_await Main().ContentLoader()->LoadFurnitureImage(code)
// or, without a presenter, with ContentLoader::Instance(). A load that fails throws. The root presenter tells players
// when the connection is lost.
#include "game/content/BundleLoaders.h"
#include "game/content/GrowthContentSpecifier.h"
#include "game/content/TextLoader.h"
#include "game/content/TextureLoader.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

class ContentLoader final : public Owner, public IBgmLoader {
 public:
  FailureHandler FailedConnection;  // called when a download has failed
  FailureHandler DiskFullError;

  ContentLoader();
  ~ContentLoader() override;
  /// Returns the first ContentLoader that was created and still exists, or null.
  static ContentLoader* Instance();

  // ---- pictures
  Task<std::vector<TextureRef>> LoadNPCTexture(std::string code, bool is2x);  // textures of the body and the faces
  Task<TextureRef> LoadAvatarItemContent(std::string category, std::string code, bool is2x);
  Task<TextureRef> LoadAnimalAvatarParts(std::string code, bool is2x);
  Task<TextureRef> LoadNpcNameLabel(std::string code);
  Task<TextureRef> LoadCinemaContentData(std::string type, std::string code);
  Task<TextureRef> LoadShopAreaBackground(std::string code, std::string timezone);
  Task<TextureRef> LoadFurnitureImage(std::string code, bool useUpdateAddByte = false);
  Task<TextureRef> LoadSoilContent(std::string code);
  Task<TextureRef> LoadItemContent(std::string code);
  /// Loads any other picture by its complete address.
  Task<TextureRef> LoadTexture(std::string url) { return _textureLoader.CreateLoadTask(std::move(url)); }
  TextureLoader& Textures() { return _textureLoader; }

  // ---- texts
  Task<std::string> LoadFarmAnimalColor(std::string id);
  Task<std::string> LoadFarmAnimalAction(std::string id);
  Task<std::string> LoadFarmAnimalActionConfiguration();
  Task<std::string> LoadFilmData(std::string id);
  Task<std::vector<std::string>> LoadAnimationFurnitureList();  // ids of furniture with a skeletal animation
  Task<std::vector<int32_t>> LoadTierList();                    // possible prices

  // ---- FlatBuffers, to be parsed by FBSFactory
  Task<Bytes> LoadFarmAnimalActionBin(std::string id);
  Task<Bytes> LoadFilmBin(std::string id);
  Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool is2x);
  Task<Bytes> LoadItemBin(std::string category, std::string id, bool is2x);
  Task<Bytes> LoadAnimalAvatarPartsBin(std::string category, std::string id);
  Task<Bytes> LoadFarmAnimalColorBin(std::string code);
  Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool is2x);
  // Loads a part of the default avatar, which ships with the game.
  static Task<Bytes> LoadDefaultAvatarPartsBin(std::string category, std::string id, bool is2x);

  // ---- item descriptions
  /// Loads the JSON description of furniture, scenery or a plant. Returns null if it is no JSON object. With
  /// `builtInFirst` a description that ships with the game is preferred to that of the content host.
  Task<JsonRef> LoadItemJson(std::string code, bool builtInFirst = false);
  /// Loads a plant's description and its picture at a level from 1 to 4.
  Task<std::pair<JsonRef, TextureRef>> LoadGrowthContent(std::string code, int level, bool isPlant);
  Task<std::pair<JsonRef, TextureRef>> LoadPlantContent(const GrowthContentSpecifier& plant) {
    return LoadGrowthContent(plant.Code, plant.Level, true);
  }

  // ---- assets from bundles; null if the bundle has no such asset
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

  // ---- updates, and sizes of downloads
  Task<> ResourceCheck();
  Task<> AssetListResourceCheck() { return _assetListProvider.UpdateResource(false); }
  Task<> ContentListResourceCheck() { return _contentListProvider.UpdateResource(false); }
  bool InitDownLoadIsEnd() const { return _otherLoader.InitDownLoadIsEnd(_assetListProvider); }
  int64_t GetInitDownLoadSize() const;
  /// Downloads what the first start needs and the device doesn't have yet.
  Task<> InitDownLoad() { return _otherLoader.InitDownLoad(); }
  // Return the number of bytes that are still to be downloaded. Furniture and characters are named by file, with ".ab";
  // fishing assets without extension.
  int64_t GetFurnitureDownLoadSize(const std::vector<std::string>& files) const;
  int64_t GetOuterFurnitureDownLoadSize(const std::string& file) const;
  int64_t GetSkelNpcDownLoadSize(const std::string& file) const;
  int64_t GetFishingDownLoadSize(const std::vector<std::string>& names) const;
  bool StartedFurnitureDownLoad(const std::string& id) const { return _furnitureProvider.StartedFurnitureDownLoad(id); }
  bool StartedOuterFurnitureDownLoad(const std::string& id) const {
    return _furnitureProvider.StartedOuterFurnitureDownLoad(id);
  }

  // ---- download progress that players see
  ObservableValue<int64_t> DownLoadMaxFileSize;  // number of bytes to download; 0: no progress is counted
  ObservableValue<uint64_t> DownLoadingFileSize;
  ObservableValue<float> NowDownloadProgress;
  /// Counts downloaded bytes from 0 again. `complete` is called once when they have reached `size`.
  void SetupDownloadState(int64_t size, Callback<void()> complete = {});
  void ResetDownloadFileSize() { SetupDownloadState(0); }

  // ---- memory
  /// Releases all content that isn't in use. With `isLeaving`, pictures in use are destroyed too, after two seconds.
  Task<> MemCachePurge(bool isLeaving = true);
  /// Releases texts, binary files and bundles, but no pictures. With `force`, unused engine assets, too.
  Task<> SetSecondaryMemCachePurge(bool force);
  bool IsExecutingMemCachePurge() const { return _executingMemCachePurge; }
  void DeleteAllTexture() { _textureLoader.DeleteAllLocalTempTime(); }
  void MemPurgeByDirectory(std::string_view targetDirectory) { _otherLoader._MemPurgeByDirectory(targetDirectory); }
  void ClearAssetCacheList() { _otherLoader._ClearCacheList(); }

 private:
  template <class T> Task<T> LogFailure(Task<T> load, std::string name, std::string code);
  template <class T> Task<T> LogMissing(Task<T> load, std::string name);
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
  std::map<std::string, JsonRef> _metaCacheDic;  // item descriptions by their address
  TextureRef _plantLevel1Texture, _plantLevel2Texture;
  std::vector<std::string> _skelAnimationFurnitureList;
  std::vector<int32_t> _tierMap;
  Callback<void()> _downloadStateComplete;
  bool _executingMemCachePurge = false;
};

}  // namespace Halvo
