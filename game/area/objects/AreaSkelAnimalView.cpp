#include "game/area/objects/AreaSkelAnimalView.h"

#include "game/content/ContentLoader.h"
#include "game/foundation/qnkit/Utility.h"

namespace Halvo {

Task<WeakRef<AreaSkelAnimalView>> AreaSkelAnimalView::Create(WeakRef<ContentLoader> loader, Node& parent,
                                                             std::string key, int scale, Vec2 place, bool flipX) {
  if (!loader) co_return nullptr;
  const WeakRef<Node> scenery = parent;
  const SkeletonRef data = co_await loader->LoadSkel("outerarea", key);
  if (!data || !scenery) co_return nullptr;
  Node& node = Node::Create(key, scenery.Get());
  node.SetPosition(place);
  node.SetScale({float(scale), float(scale)});
  auto& animal = node.Add<AreaSkelAnimalView>();
  animal._skeleton = &node.Add<Skeleton>();
  animal._skeleton->Show(data);
  animal._skeleton->FlipX = flipX;
  co_return animal;
}

void AreaSkelAnimalView::SetRandomAnimation(std::string_view key) {
  std::vector<std::string> names = _skeleton->Data()->Animations();
  std::erase_if(names, [&](const std::string& name) { return name.find(key) == name.npos; });
  QNKit::Utility::Shuffle(names);
  if (!names.empty()) _idle = Start(*this, PlayWaitingAnimation(std::move(names)));
}

Task<> AreaSkelAnimalView::PlayWaitingAnimation(std::vector<std::string> names) {
  for (size_t i = 0;; ++i) {
    const Track track = _skeleton->Play(0, names[i % names.size()], false);
    const auto isOver = [&] { return track.Done(); };
    co_await Until(isOver);
  }
}

}  // namespace Halvo
