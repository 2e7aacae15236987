#include "game/content/ContentLoader.h"

#include "engine/data/Resources.h"
#include "engine/scene/World.h"
#include "game/content/ContentPaths.h"
#include "game/content/InitFurnitureAsset.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {
namespace {

WeakRef<ContentLoader> first;

/// All portals have the same picture.
std::string PortalOr(std::string code) {
  return code.starts_with("furniture_portal") ? "furniture_portal_garden" : code;
}

/// Names of bundles are lower-case.
std::string ToLower(std::string name) {
  for (char& letter : name) letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
  return name;
}

}  // namespace

ContentLoader* ContentLoader::Instance() { return first.Get(); }

ContentLoader::ContentLoader()
    : _assetListProvider(PersistentDataPathUtility::GetPersistentDataPath() + "/ab/",
                         URLConfiguration::ContentABRoot()),
      _contentListProvider(ContentPaths::TemporaryCache() + "/tex/", URLConfiguration::ContentRoot()),
      _plantLevel1Texture(Resources::Get<Texture>("Content/Area/plant_common_level1")),
      _plantLevel2Texture(Resources::Get<Texture>("Content/Area/plant_common_level2")) {
  if (!first) first = this;
  const FailureHandler failed = [this](std::exception_ptr error) { FailedConnection(error); };
  const FailureHandler full = [this](std::exception_ptr error) { DiskFullError(error); };
  for (AssetLoader* loader : std::initializer_list<AssetLoader*>{&_otherLoader, &_furnitureProvider, &_skelLoader}) {
    loader->_listProvider = _assetListProvider;
    loader->UpdateAddByte = [this](uint64_t added) { DownloadedSizeAct(added); };
    loader->OnFailedConnection = failed;
    loader->OnDiskFullError = full;
  }
  for (ResourceListProvider* provider : {&_assetListProvider, &_contentListProvider}) {
    provider->OnFailedConnection = failed;
    provider->OnDiskFullError = full;
  }
  TextureLoader::ListProvider = _contentListProvider;
  _textLoader.OnFailedConnection = _textureLoader.OnFailedConnection = failed;
}

ContentLoader::~ContentLoader() { CancelOwned(); }

// ---- logging and paths

template <class T> Task<T> ContentLoader::LogFailure(Task<T> load, std::string name, std::string code) {
  auto result = co_await Try(std::move(load));
  if (!result) {
    Log.Warning(name, " failed. code: ", code);
    std::rethrow_exception(result.Error);
  }
  co_return std::move(*result.Value);
}

template <class T> Task<T> ContentLoader::LogMissing(Task<T> load, std::string name) {
  try {
    co_return co_await load;
  } catch (const std::exception& e) {
    Log.Error(e.what(), " ", name, "is NotFound");
    throw;
  }
}

template <class... A> Task<TextureRef> ContentLoader::Png(std::string name, std::string code, const A&... path) {
  return LogFailure(
      _textureLoader.CreateLoadTask(StringUtility::join(URLConfiguration::ContentRoot(), path..., ".png")),
      std::move(name), std::move(code));
}
template <class... A> Task<std::string> ContentLoader::Text(std::string name, std::string code, const A&... path) {
  return LogFailure(_textLoader.CreateLoadTask(StringUtility::join(URLConfiguration::ContentRoot(), path..., ".json")),
                    std::move(name), std::move(code));
}
template <class... A> Task<Bytes> ContentLoader::Bin(std::string name, std::string code, const A&... path) {
  return LogFailure(_binaryLoader.CreateLoadTask(StringUtility::join(URLConfiguration::ContentRoot(), path..., ".bin")),
                    std::move(name), std::move(code));
}

// ---- pictures

Task<std::vector<TextureRef>> ContentLoader::LoadNPCTexture(std::string code, bool is2x) {
  const std::string names[]{code + "_body", code + "_aspect"};
  std::vector<std::string> urls;
  for (auto& name : names) {
    urls.push_back(StringUtility::join(URLConfiguration::ContentRoot(), "npc/", is2x ? "2x/" : "", name, ".png"));
  }
  auto textures = co_await LogMissing(_textureLoader.CreateLoadTasks(urls), code);
  for (size_t i = 0; i < textures.size(); ++i) textures[i]->Name = names[i];
  co_return textures;
}

Task<TextureRef> ContentLoader::LoadAvatarItemContent(std::string category, std::string code, bool is2x) {
  return Png("LoadAvatarItemContent", code, "item/", category, is2x ? "/2x/" : "/", code);
}
Task<TextureRef> ContentLoader::LoadAnimalAvatarParts(std::string code, bool is2x) {
  return Png("LoadAnimalAvatarParts", code, "item/farmanimal/avatar/", is2x ? "2x/" : "", code);
}
Task<TextureRef> ContentLoader::LoadNpcNameLabel(std::string code) {
  return Png("LoadNpcNameLabel", code, "npc/label/", code);
}
Task<TextureRef> ContentLoader::LoadCinemaContentData(std::string type, std::string code) {
  return Png("LoadCinemaContentData", code, "cinema/", type, "/", code);
}
Task<TextureRef> ContentLoader::LoadShopAreaBackground(std::string code, std::string timezone) {
  return Png("LoadShopAreaBackground", code, "shopArea/", code, "_", timezone);
}

Task<TextureRef> ContentLoader::LoadFurnitureImage(std::string code, bool) {
  return LogFailure(_textureLoader.CreateLoadTask(ContentConfiguration::PngUrl(PortalOr(code))), "LoadFurnitureImage",
                    code);
}
Task<TextureRef> ContentLoader::LoadSoilContent(std::string code) {
  return LogFailure(_textureLoader.CreateLoadTask(ContentConfiguration::PngUrl(code)), "LoadSoilContent", code);
}

Task<TextureRef> ContentLoader::LoadItemContent(std::string code) {
  constexpr std::pair<std::string_view, std::string_view> SHARED[]{{"instant_boost_", "instant_boost_all"},
                                                                   {"instant_luck_", "instant_luck_all"},
                                                                   {"instant_heal_10", "instant_heal_10"},
                                                                   {"instant_heal_20", "instant_heal_20"},
                                                                   {"instant_heal_30", "instant_heal_30"}};
  const auto shared = std::ranges::find_if(SHARED, [&](auto& one) { return code.starts_with(one.first); });
  if (shared != std::end(SHARED)) code = shared->second;
  return Png("LoadItemContent", code, "item/instant/option/", code);
}

// ---- texts

Task<std::string> ContentLoader::LoadFarmAnimalColor(std::string id) {
  return Text("LoadFarmAnimalColor", id, "item/farmanimal/color/", id);
}
Task<std::string> ContentLoader::LoadFarmAnimalAction(std::string id) {
  return Text("LoadFarmAnimalAction", id, "item/farmanimal/action/", id);
}
Task<std::string> ContentLoader::LoadFarmAnimalActionConfiguration() {
  return Text("LoadFarmAnimalActionConfiguration", "", "item/farmanimal/action/farmanimal_config");
}
Task<std::string> ContentLoader::LoadFilmData(std::string id) {
  return Text("LoadCinemaScript", id, "cinema/script/", id);
}

/// Returns the list under this key. Throws if there is none.
static std::pair<JsonRef, std::span<const Json>> ReadList(const std::string& text, std::string_view key) {
  const JsonRef json = Json::Parse(text);
  if (!json || (*json)[key].GetKind() != Json::Kind::List)
    throw std::runtime_error("it has no list " + std::string(key));
  return {json, (*json)[key].List()};
}

Task<std::vector<std::string>> ContentLoader::LoadAnimationFurnitureList() {
  if (_skelAnimationFurnitureList.size() >= 2) co_return _skelAnimationFurnitureList;
  const std::string text = co_await Text("LoadAnimationFurnitureList", "", "item/furniture/AnimationList");
  const auto [json, list] = ReadList(text, "skel");
  std::vector<std::string> ids;
  for (const Json& id : list) ids.emplace_back(id.Text());
  _skelAnimationFurnitureList = ids;
  co_return ids;
}

Task<std::vector<int32_t>> ContentLoader::LoadTierList() {
  if (_tierMap.size() >= 2) co_return _tierMap;
  const std::string text = co_await Text("LoadTierMap", "", "price");
  const auto [json, list] = ReadList(text, "apple");
  std::vector<int32_t> tiers;
  for (const Json& price : list) tiers.push_back(int32_t(price.Integer(int64_t(price.Number()))));
  _tierMap = tiers;
  co_return tiers;
}

// ---- FlatBuffers

Task<Bytes> ContentLoader::LoadFarmAnimalActionBin(std::string id) {
  return Bin("LoadFarmAnimalActionBin", id, "item/farmanimal/action/", id);
}
Task<Bytes> ContentLoader::LoadFilmBin(std::string id) { return Bin("LoadFilmBin", id, "cinema/script/", id); }
Task<Bytes> ContentLoader::LoadAvatarPartsBin(std::string category, std::string id, bool is2x) {
  return Bin("LoadAvatarPartsBin", category + "/" + id, "avatar/", is2x ? "2x/" : "", category, "/", id);
}
Task<Bytes> ContentLoader::LoadItemBin(std::string category, std::string id, bool is2x) {
  return Bin("LoadItemPartsBin", category + "/" + id, "item/", category, is2x ? "/2x/" : "/", "bin/", id);
}
Task<Bytes> ContentLoader::LoadAnimalAvatarPartsBin(std::string category, std::string id) {
  return Bin("LoadAnimalAvatarPartsBin", category + "/" + id, "item/farmanimal/fbs/", id);
}
Task<Bytes> ContentLoader::LoadFarmAnimalColorBin(std::string code) {
  return Bin("LoadFarmAnimalColorBin", code, "item/farmanimal/color/", code);
}
Task<Bytes> ContentLoader::LoadFacepartsBin(std::string category, std::string code, bool is2x) {
  return Bin("LoadFacepartsBin", code, "item/faceparts/", category, "/", is2x ? "2x/" : "", code);
}

Task<Bytes> ContentLoader::LoadDefaultAvatarPartsBin(std::string, std::string id, bool is2x) {
  const std::string file = StringUtility::join("InitAvatar/iOS/", is2x ? "2x/" : "", id, ".bin");
  auto bytes = Resources::Read(file);
  if (!bytes) throw std::runtime_error("there is no " + file);
  co_return std::move(*bytes);
}

// ---- items

Task<JsonRef> ContentLoader::LoadItemJson(std::string code, bool builtInFirst) {
  if (builtInFirst) {
    if (auto text = Resources::Read("Furniture/Meta/" + code + ".json")) co_return Json::Parse(std::move(*text));
  } else {
    code = PortalOr(code);
  }
  const std::string url = ContentConfiguration::JsonUrl(code);
  if (const auto known = _metaCacheDic.find(url); known != _metaCacheDic.end()) co_return known->second;
  const std::string text = co_await LogFailure(_textLoader.CreateLoadTask(url), "LoadItemJson", code);
  JsonRef json = Json::Parse(text);
  if (json && json->GetKind() != Json::Kind::Map) json = nullptr;
  if (json) _metaCacheDic[url] = json;
  co_return json;
}

Task<std::pair<JsonRef, TextureRef>> ContentLoader::LoadGrowthContent(std::string code, int level, bool isPlant) {
  std::pair<JsonRef, TextureRef> both;
  const auto describe = [&]() -> Task<> { both.first = co_await LoadItemJson(code); };
  const auto picture = [&]() -> Task<> {
    if (isPlant && level == 1) both.second = _plantLevel1Texture;
    else if (isPlant && level == 2) both.second = _plantLevel2Texture;
    else
      both.second = co_await LogFailure(_textureLoader.CreateLoadTask(ContentConfiguration::PngUrl(code, level - 1)),
                                        "LoadingGrowthContent", code);
  };
  std::vector<Task<>> parts;
  parts.push_back(describe());
  parts.push_back(picture());
  co_await All(std::move(parts));
  co_return both;
}

// ---- assets from bundles

Task<SpriteRef> ContentLoader::LoadFaqSprite(std::string objName) {
  return LogMissing(_otherLoader.LoadFaqTex(objName), objName);
}
Task<SpriteRef> ContentLoader::LoadGachaSprite(std::string objName) {
  return LogMissing(_otherLoader.LoadGachaTex(objName), objName);
}
Task<SpriteRef> ContentLoader::LoadAreaListSprite(std::string objName) {
  return LogMissing(_otherLoader.LoadAreaListTex(objName), objName);
}
Task<TextureRef> ContentLoader::LoadAvatar(std::string id, std::string code) {
  std::erase(id, '/');
  return LogMissing(_otherLoader.LoadAvatarTex(ToLower(id), code), id + " " + code);
}
Task<std::shared_ptr<SkinUIMasta>> ContentLoader::LoadSkinUIMasta(std::string id) {
  return _otherLoader.LoadSkinUIMasta(ToLower(id));
}
Task<ClipRef> ContentLoader::LoadBGM(std::string id) { return _otherLoader.LoadBGM(ToLower(id)); }
Task<SpriteRef> ContentLoader::LoadBundleFurniture(std::string code, bool useUpdateAddByte) {
  return LogMissing(_furnitureProvider.LoadBundleFurnitureAsync(code, useUpdateAddByte), code);
}

Task<AtlasRef> ContentLoader::LoadFurnitureAtlas(std::string id, GradeIndetifier grade, bool useUpdateAddByte) {
  id = PortalOr(id);
  if (AtlasRef builtIn = ResourceLoader::LoadFurnitureAtlas(id)) co_return builtIn;
  co_return co_await LogFailure(_furnitureProvider.LoadFurnitureAtlas(id, grade, useUpdateAddByte),
                                "LoadFurnitureAtlas", id);
}
Task<SkeletonRef> ContentLoader::LoadFurnitureSkel(std::string id, Direction direction, bool useUpdateAddByte) {
  return _furnitureProvider.LoadFurnitureSkel(id, direction, useUpdateAddByte);
}
Task<SkeletonRef> ContentLoader::LoadSkel(std::string category, std::string id, bool useUpdateAddByte) {
  if (category == "fishing") id = ToLower(id);  // lower-case, as in GetFishingDownLoadSize()
  return LogMissing(_skelLoader.LoadSkel(category, id, useUpdateAddByte), id);
}
Task<SkeletonRef> ContentLoader::LoadSkinSkel(std::string category, std::string id) {
  if (id.find("thumb_default") != id.npos) return LoadSkel(category, id);
  return _skelLoader.LoadAndCheckSkel(category, id);
}

// ---- updates, and sizes of downloads

Task<> ContentLoader::ResourceCheck() {
  std::vector<Task<>> checks;
  checks.push_back(AssetListResourceCheck());
  checks.push_back(ContentListResourceCheck());
  return All(std::move(checks));
}

int64_t ContentLoader::MissingSize(std::string_view folder, const std::string& file) const {
  if (_assetListProvider.HadCheck(folder, file)) return 0;
  const std::string path = StringUtility::join(folder, "/", file);
  const int64_t size = _assetListProvider.GetResourceSize(path);
  if (size > 0) Halvo::Log::Debug("ダウンロード必要なもの：", path);
  return std::max<int64_t>(size, 0);
}

int64_t ContentLoader::GetInitDownLoadSize() const { return GetFurnitureDownLoadSize(InitFurnitureAsset()); }

int64_t ContentLoader::GetFurnitureDownLoadSize(const std::vector<std::string>& files) const {
  int64_t size = 0;
  for (auto& file : files) size += MissingSize("furniture", file);
  return size;
}
int64_t ContentLoader::GetOuterFurnitureDownLoadSize(const std::string& file) const {
  return MissingSize("bundlefurniture", file);
}
int64_t ContentLoader::GetSkelNpcDownLoadSize(const std::string& file) const { return MissingSize("npc", file); }
int64_t ContentLoader::GetFishingDownLoadSize(const std::vector<std::string>& names) const {
  int64_t size = 0;
  for (auto& name : names) size += MissingSize("fishing", ToLower(name) + ".ab");
  return size;
}

void ContentLoader::SetupDownloadState(int64_t size, Callback<void()> complete) {
  DownLoadMaxFileSize.Set(size);
  DownLoadingFileSize.Set(0);
  _downloadStateComplete = std::move(complete);
}

void ContentLoader::DownloadedSizeAct(uint64_t added) {
  DownLoadingFileSize.Set(DownLoadingFileSize.Get() + added);
  const int64_t most = DownLoadMaxFileSize.Get();
  if (most != 0 && int64_t(DownLoadingFileSize.Get()) >= most) std::exchange(_downloadStateComplete, {})();
}

// ---- memory

Task<> ContentLoader::MemCachePurge(bool isLeaving) {
  struct Guard {
    bool& on;
    explicit Guard(bool& flag) : on(flag) { on = true; }
    ~Guard() { on = false; }
  };
  const Guard guard(_executingMemCachePurge);
  _metaCacheDic.clear();
  _otherLoader.MemPurge();
  _textureLoader.MemPurge(isLeaving);
  co_await NextFrame();  // destroyed nodes release their content at the end of this frame
  Assets::Trim();
}

Task<> ContentLoader::SetSecondaryMemCachePurge(bool force) {
  _textLoader.MemPurge(false);
  _binaryLoader.MemPurge(false);
  _otherLoader.MemPurge();
  if (!force) co_return;
  co_await NextFrame();
  Assets::Trim();
}

}  // namespace Halvo
