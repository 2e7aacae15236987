#include "game/area/objects/OuterAreaBehaviour.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void SurroundingsBehaviour::Reset() {
  SceneryBehaviour::Reset();
  Clear(_picture);
  _animals.CancelOwned();
  for (auto& animal : _skelList) {
    if (animal) animal->Host().Destroy();
  }
  _skelList.clear();
}

void SurroundingsBehaviour::PauseAnimation() {
  for (auto& animal : _skelList) animal->PauseAnimation();
}
void SurroundingsBehaviour::ResumeAnimation() {
  for (auto& animal : _skelList) animal->ResumeAnimation();
}

void SurroundingsBehaviour::SetAnimal(std::string key, std::string skin, int scale, Vec2 place, bool flipX) {
  Start(_animals, AddAnimal(std::move(key), std::move(skin), scale, place, flipX));
}

Task<> SurroundingsBehaviour::AddAnimal(std::string key, std::string skin, int scale, Vec2 place, bool flipX) {
  const WeakRef<AreaSkelAnimalView> animal =
      co_await AreaSkelAnimalView::Create(Loader(), Host(), std::move(key), scale, place, flipX);
  if (!animal) co_return;
  animal->SetLayerName(_picture.SortingLayer);
  animal->SetSortingOrder(1000 + int(_skelList.size()));
  animal->SetSkin(skin);
  animal->SetRandomAnimation("waiting_");
  _skelList.push_back(animal);
}

REGISTER_COMPONENT(OuterAreaBehaviour);
REGISTER_COMPONENT(ForegroundBehaviour);

}  // namespace Halvo
