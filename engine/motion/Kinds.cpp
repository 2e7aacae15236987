#include "engine/scene/ComponentRegistry.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/scene/ScenePreload.h"

namespace Engine {

static Task<ScenePreload::Asset> FetchSkeleton(std::string path) {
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
