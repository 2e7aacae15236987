#include "game/area/objects/FoundationBehaviour.h"

namespace Halvo {

FoundationBehaviour& FoundationBehaviour::Create(WeakRef<ContentLoader> loader) {
  auto& foundation = Node::Create("Foundation").Add<FoundationBehaviour>();
  foundation.SetLoader(std::move(loader));
  return foundation;
}

void FoundationBehaviour::Show(const Json& description) {
  const FoundationMetadata meta(description);
  if (meta.Base) Load(_base, _code, *meta.Base);
  else OnBaseSetupComplete();
  if (meta.Front) Load(_front, _code + "_front", *meta.Front);
  else OnFrontSetupComplete();
}

void FoundationBehaviour::Complete() {
  OnBaseSetupComplete();
  OnFrontSetupComplete();
}

void FoundationBehaviour::Reset() {
  SceneryBehaviour::Reset();
  Clear(_base);
  Clear(_front);
}

}  // namespace Halvo
