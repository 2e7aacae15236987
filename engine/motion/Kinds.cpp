#include "engine/scene/Kinds.h"

#include "engine/base/Log.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"

namespace Engine {

void AddMotion(Kinds& kinds) {
  kinds.Add<Skeleton>("Skeleton");
  kinds.Add<Particles>("Particles");
  Resources::Register<SkeletonData>("skeleton", {"json"}, [](RawAsset raw) {
    const auto data = SkeletonData::Parse(std::move(raw.Content));
    return [data, name = std::move(raw.Name), bundled = raw.Facts != nullptr] {
      if (bundled) return data;  // with the atlas beside it, which whoever opens the bundle adds
      data->Images = Resources::Get<Atlas>("atlas/" + data->AtlasName);
      if (!data->Images) Log::Warning("the skeleton " + name + " lacks its atlas " + data->AtlasName);
      return data;
    };
  });
}

}  // namespace Engine
