#include "game/content/BundleLoaders.h"

#include "engine/data/Resources.h"
#include "game/content/InitFurnitureAsset.h"
#include "game/core/services/JsonUtility.h"

namespace Halvo {
namespace {

/// Removes "furniture_".
std::string_view ShortName(std::string_view id) {
  return id.substr(std::min<size_t>(id.size(), std::string_view("furniture_").size()));
}

// Large pieces, and those that are seen from near, always have the highest resolution.
constexpr std::string_view exceptionId[]{"landmark", "other_yume_cube", "villa-country-door", "house_"};

std::string_view GradePrefix(std::string_view id, GradeIndetifier grade) {
  if (std::ranges::any_of(exceptionId, [&](auto part) { return id.find(part) != id.npos; })) return "h_";
  return grade == GradeIndetifier::Normal ? "n_" : grade == GradeIndetifier::Low ? "l_" : "h_";
}

std::string BuiltInSkel(std::string_view id, std::string_view name) {
  return StringUtility::join("Mock/Skel/", id, "/", name, "_SkeletonData");
}

/// Loads a skeleton and its atlas, which is in the same bundle.
Task<std::shared_ptr<SkeletonData>> GetSkel(BundleRef bundle, std::string name) {
  const auto data = co_await bundle->Get<SkeletonData>(name + "_SkeletonData");
  if (data && !data->Images) data->Images = co_await bundle->Get<Atlas>(data->AtlasName);
  co_return data;
}

BundleRef Opened(BundleRef bundle, const std::string& url) {
  if (!bundle) throw std::runtime_error("no bundle that can be opened: " + url);
  return bundle;
}

}  // namespace

// ---- furniture

std::string FurnitureAssetProvider::FurnitureUrl(std::string_view id) { return Url("furniture", ShortName(id)); }
std::string FurnitureAssetProvider::BundleFurnitureUrl(std::string_view id) {
  return Url("bundlefurniture", ShortName(id));
}

Task<AtlasRef> FurnitureAssetProvider::LoadFurnitureAtlas(std::string id, GradeIndetifier grade,
                                                          bool useUpdateAddByte) {
  return LoadAsset<Atlas>(FurnitureUrl(id), StringUtility::join(GradePrefix(id, grade), ShortName(id)),
                          useUpdateAddByte);
}

Task<SpriteRef> FurnitureAssetProvider::LoadBundleFurnitureAsync(std::string id, bool useUpdateAddByte) {
  const auto sprite = co_await LoadFirst<Sprite>(BundleFurnitureUrl(id), std::string(ShortName(id)), useUpdateAddByte);
  co_return sprite;
}

Task<SkeletonRef> FurnitureAssetProvider::LoadFurnitureSkel(std::string id, Direction direction,
                                                            bool useUpdateAddByte) {
  const std::string names[]{id, StringUtility::join(id, "_", Name(direction))};
  for (auto& name : names) {
    const auto builtIn = co_await Resources::Fetch<SkeletonData>(BuiltInSkel(id, name));
    if (builtIn) co_return builtIn;
  }
  const std::string url = FurnitureUrl(id);
  const BundleRef bundle = Opened(co_await CreateLoadTask(url, useUpdateAddByte), url);
  for (auto& name : names) {
    const auto skel = co_await GetSkel(bundle, name);
    if (skel) co_return skel;
  }
  Log.Warning(id, " is SkelNotFound!");
  co_return nullptr;
}

// ---- other skeletons

Task<SkeletonRef> SkelLoader::LoadSkel(std::string category, std::string id, bool useUpdateAddByte) {
  const auto builtIn = co_await Resources::Fetch<SkeletonData>(BuiltInSkel(id, id));
  if (builtIn) co_return builtIn;
  const std::string url = Url(category, id);
  const BundleRef bundle = Opened(co_await CreateLoadTask(url, useUpdateAddByte), url);
  const auto skel = co_await GetSkel(bundle, id);
  if (!skel) Log.Warning(id, " is SkelNotFound!");
  co_return skel;
}

Task<SkeletonRef> SkelLoader::LoadAndCheckSkel(std::string category, std::string id) {
  const auto bundle = co_await Try(CreateLoadTask(Url(category, id), false));
  if (bundle && *bundle.Value) {
    const auto skel = co_await GetSkel(*bundle.Value, id);
    if (!skel) Log.Warning(id, " is Skel Not Found!");
    co_return skel;
  }
  const auto builtIn = co_await Resources::Fetch<SkeletonData>(BuiltInSkel(id, id));
  Log.Warning(id, builtIn ? " is Local Skel!" : " is Skel Not Found!");
  co_return builtIn;
}

// ---- everything else

Task<SpriteRef> OtherLoader::LoadFaqTex(std::string objName) {
  const auto sprite = co_await LoadFirst<Sprite>(Url("faq", objName), objName, false);
  co_return sprite;
}

Task<SpriteRef> OtherLoader::LoadGachaTex(std::string objName) {
  const auto sprite = co_await LoadFirst<Sprite>(Url("gacha", objName), objName, false);
  co_return sprite;
}

Task<SpriteRef> OtherLoader::LoadAreaListTex(std::string objName) {
  const auto sprite = co_await LoadFirst<Sprite>(Url("area", objName), objName.substr(objName.find('_') + 1), false);
  co_return sprite;
}

template <class T>
Task<std::shared_ptr<T>> OtherLoader::LoadOne(std::string category, std::string id, std::string asset) {
  const std::string url = Url(category, id);
  const BundleRef bundle = Opened(co_await CreateLoadTask(url, false), url);
  const auto found = co_await bundle->Get<T>(asset);
  if (!found) Log.Warning(id, " is NotFound!");
  co_return found;
}

Task<TextureRef> OtherLoader::LoadAvatarTex(std::string id, std::string code) {
  return LoadOne<Texture>("avatar", id, code);
}

Task<std::shared_ptr<SkinUIMasta>> OtherLoader::LoadSkinUIMasta(std::string id) {
  const auto skin = co_await LoadOne<SkinUIMasta>("skin", id, id);
  if (skin && !skin->ImageAtlas) {
    const BundleRef bundle = co_await CreateLoadTask(Url("skin", id), false);
    if (bundle) skin->ImageAtlas = co_await bundle->Get<Atlas>(skin->AtlasName);
  }
  co_return skin;
}

Task<ClipRef> OtherLoader::LoadBGM(std::string id) { return LoadOne<Clip>("sound", id, id); }

Task<std::shared_ptr<TimelineActionScriptable>> OtherLoader::LoadTimelineAction() {
  return LoadOne<TimelineActionScriptable>("avatar", "timelineaction", "timelineaction");
}

bool OtherLoader::InitDownLoadIsEnd(const ResourceListProvider& provider) const {
  return std::ranges::all_of(InitFurnitureAsset(), [&](auto& name) { return provider.HadCheck("furniture", name); });
}

std::vector<std::string> OtherLoader::GetInitDownLoadList(const ResourceListProvider& provider) const {
  std::vector<std::string> missing;
  for (auto& name : InitFurnitureAsset()) {
    if (!provider.HadCheck("furniture", name)) missing.push_back("furniture/" + name);
  }
  return missing;
}

Task<> OtherLoader::InitDownLoad() {
  std::vector<std::string> urls;
  for (auto& name : InitFurnitureAsset())
    urls.push_back(Url("furniture", name.substr(0, name.size() - Extension.size())));
  co_await CreateLoadTasks(urls, true);
}

// ---- record types in bundles

[[maybe_unused]] static const bool ready = [] {
  Resources::Register<SkinUIMasta>("skin", {"json"}, [](RawAsset raw) {
    const auto skin = std::make_shared<SkinUIMasta>(FromJson<SkinUIMasta>(std::move(raw.Content)));
    return [skin] {
      skin->ImageAtlas = Resources::Get<Atlas>(skin->AtlasName);
      return skin;
    };
  });
  // Format: {"wave":{"front":[...],"back":[...]}}
  Resources::Register<TimelineActionScriptable>("actions", {"json"}, [](RawAsset raw) {
    const auto file = Json::Parse(std::move(raw.Content));
    if (!file) throw std::runtime_error("no JSON");
    auto actions = std::make_shared<TimelineActionScriptable>();
    for (auto& [code, facts] : file->Map()) {
      auto action = std::make_shared<TimelineActionData>();
      JsonUtility::Parse(facts, *action);
      action->ActionCode = code;
      actions->animArray.push_back(action);
    }
    return actions;
  });
  return true;
}();

}  // namespace Halvo
