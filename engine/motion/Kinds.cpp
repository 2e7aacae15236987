#include "engine/scene/Kinds.h"

#include "engine/motion/Motion.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"

namespace Engine {

void AddMotion(Kinds& kinds) {
  kinds.Add<Skeleton>("Skeleton");
  kinds.Add<Particles>("Particles");
  Resources::Register<SkeletonData>("skeleton", {"json"}, [](RawAsset raw) {
    const auto data = SkeletonData::Parse(std::move(raw.Content));
    return [data] {
      data->Images = Resources::Get<Atlas>("atlas/" + data->AtlasName);
      return data;
    };
  });
}

}  // namespace Engine
