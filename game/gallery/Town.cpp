#include "game/gallery/Town.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/npc/NPCCreator.h"
#include "game/core/names/Constant.h"

namespace Gallery {

using namespace Halvo;

// ---- animals

void Animal::OnStart() {
  UseLocalContent();
  Engine::Start(*this, Come());
}

Task<> Animal::Come() {
  const auto data = std::make_shared<FarmAnimalData>();
  data->AnimalCode = _kind;
  data->Item = _wears;
  if (!_colour.empty()) {
    data->Color = std::make_shared<FarmAnimalColorData>();
    data->Color->Code = _colour;
  }
  Node& figure = AnimalAvatarView::Make(&Host());
  auto& view = *figure.Get<AnimalAvatarView>();
  view.UpdateSortingGroup(SortingLayerDefine::BaseUI, 1);
  view.UpdateScale(_size);
  AnimalAvatarCreator creator;
  AnimalAvatarView* const animal = co_await creator.Create(figure, data);
  _view = animal;
}

void Animal::Perform(const std::string& what) {
  if (!_view) return;
  if (what == "turn") _view->ChangeDirection((_view->GetDirection() + 1) % 4);
  else if (what == "walk") _view->Move();
  else if (what == "stand") _view->Stand(false, true);
  else _view->PlayAction(_kind + "_" + what, false);
}

// ---- townspeople

void Neighbour::OnStart() {
  UseLocalContent();
  Engine::Start(*this, Come());
}

Task<> Neighbour::Come() {
  NPCCreator creator;
  if (_code.starts_with("spine_")) {
    SkelNPCView* const view = co_await creator.CreateSkel(SkelNPCView::Make(&Host()), _code, _skin);
    view->UpdateSortingGroupLayer(SortingLayerDefine::BaseUI);
    view->UpdateSortingGroupOrder(1);
    view->UpdateScale(_size);
    _view = view;
  } else {
    NPCView* const view = co_await creator.Create(NPCView::Make(&Host()), _code, {});
    view->UpdateSortingGroup(SortingLayerDefine::BaseUI, 1);
    view->UpdateScale(_size);
    view->Stand(false, true);
    _view = view;
  }
}

void Neighbour::Perform(const std::string& what) {
  if (!_view) return;
  auto* const layered = dynamic_cast<NPCView*>(_view.Get());
  auto* const skeletal = dynamic_cast<SkelNPCView*>(_view.Get());
  const std::string words = "いい てんき だね。\nころがり びより！";
  if (what == "turn") {
    _view->ChangeDirection((_view->GetDirection() + 1) % 4);
  } else if (what == "talk") {
    _view->Talk(words, layered ? "talk" : "face_talk", 4000);
  } else if (what == "smile") {
    if (layered) layered->ChangeFace("smile2", 1000);
    if (skeletal) skeletal->PlayAction("joy", false);
  } else if (what == "walk") {
    _view->SetMoveWalk();
    if (layered) _view->Move();
  } else if (what == "hello") {
    const WeakRef<IAvatarView> view = _view;
    _view->PlayActionAndThen(layered ? "action_hello" : "hello", [view] { view->Stand(false, true); });
  } else {
    _view->Stand(false, true);
  }
}

REGISTER_COMPONENT(Animal);
REGISTER_COMPONENT(Neighbour);

}  // namespace Gallery
