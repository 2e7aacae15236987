#include "engine/scene/ComponentRegistry.h"

#include <map>

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/scene/ScenePreload.h"

namespace Engine {

/// Returns the name of a packaged skeleton's atlas, or nothing if there is no such skeleton. Thread-safe.
static std::string ReadAtlasName(const std::string& path) {
  auto file = Resources::Read(path + ".json");
  return file ? SkeletonData::Parse(std::move(*file))->AtlasName : std::string();
}

/// Fetches the atlas first. Otherwise the skeleton would load it on the main thread.
static Task<ScenePreload::Asset> FetchSkeleton(std::string path) {
  static std::map<std::string, std::string> atlasNames;  // by path of the skeleton
  auto known = atlasNames.find(path);
  if (known == atlasNames.end()) {
    const auto read = [path] { return ReadAtlasName(path); };
    const auto name = co_await Try(Background(read));
    known = atlasNames.emplace(path, name ? *name.Value : "").first;
  }
  const auto images = known->second.empty() ? nullptr : co_await Resources::Fetch<Atlas>("atlas/" + known->second);
  co_return co_await Resources::Fetch<SkeletonData>(std::move(path));
}

static void FindSkeletons(const std::set<std::string>& paths, std::vector<Task<ScenePreload::Asset>>& loads) {
  for (auto& path : paths) {
    if (path.starts_with("skeletons/") && Files::IsSafePath(path)) loads.push_back(FetchSkeleton(path));
  }
}

void RegisterMotionTypes(ComponentRegistry& kinds) {
  kinds.Add<Skeleton>("Skeleton");
  kinds.Add<Particles>("Particles");
  Resources::Register<SkeletonData>("skeleton", {"json"}, [](RawAsset raw) {
    const auto data = SkeletonData::Parse(std::move(raw.Content));
    return [data, name = std::move(raw.Name), bundled = raw.Metadata != nullptr] {
      if (bundled) return data;  // the code that opens the bundle sets the skeleton's atlas
      data->Images = Resources::Get<Atlas>("atlas/" + data->AtlasName);
      if (!data->Images) Log::Warning("the skeleton " + name + " lacks its atlas " + data->AtlasName);
      return data;
    };
  });
  ScenePreload::AddFinder(FindSkeletons);
}

}  // namespace Engine
