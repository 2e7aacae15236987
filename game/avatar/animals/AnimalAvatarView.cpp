#include "game/avatar/animals/AnimalAvatarView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/AvatarTemplates.h"

namespace Halvo {

SpriteList AnimalAvatarFrontView::BlinkFrames(const SpriteList& sprites) const {
  SpriteList lids;
  for (const char* label : {"normal", "closeMiddle", "closeDown"}) {
    const auto lid = std::ranges::find_if(
        sprites, [&](const auto& data) { return data->Code == "f_eye-frame" && data->Label == label; });
    if (lid != sprites.end()) lids.push_back(*lid);
  }
  return lids;
}

Node& AnimalAvatarView::Make(Node* parent) { return AvatarTemplates::Instance().Animal->Clone(parent); }

void AnimalAvatarView::Create(bool showIndicator) {
  if (showIndicator) ShowLoading();
  _frontConfig = _front = std::make_shared<AnimalAvatarFrontLayerConfiguration>();
  _backConfig = _back = std::make_shared<AnimalAvatarBackLayerConfiguration>();
  _views = {_animalFrontLeft, _animalFrontRight, _animalBackRight, _animalBackLeft};
  _animalFrontLeft->Initialize(_front, "left");
  _animalFrontRight->Initialize(_front, "right");
  _animalBackRight->Initialize(_back, "right");
  _animalBackLeft->Initialize(_back, "left");
  ForAllViews([](AvatarBaseView& view) { view.Host().SetActive(false); });
  _current = _views[0];
}

void AnimalAvatarView::Initialize(uint32_t serialKey, std::shared_ptr<FarmAnimalData> data, const SpriteList& sprites,
                                  const SpriteList& backSprites, const AnimalAvatarFlag& flag) {
  _serialKey = serialKey;
  _code = data->AnimalCode;
  _data = std::move(data);
  _front->ApplyFlag(flag);
  _back->ApplyFlag(flag);
  _animalFrontLeft->SetSprite(sprites);
  _animalFrontRight->SetSprite(sprites);
  _animalBackRight->SetSprite(backSprites);
  _animalBackLeft->SetSprite(backSprites);
  ChangeDirection(0);
  HideLoading();
}

std::string AnimalAvatarView::ActionCode(std::string_view action) const {
  const std::string name = "_" + std::string(action);
  if (!_code.ends_with(CHILD_SUFFIX)) return _code + name;
  return _code.substr(0, _code.size() - CHILD_SUFFIX.size()) + name + std::string(CHILD_SUFFIX);
}

void AnimalAvatarView::Move() { TimelineActionPlayer::Instance().Play(*this, ActionCode("run"), true); }

AsyncResult<ActionResult> AnimalAvatarView::StandUp() {
  return TimelineActionPlayer::Instance().Play(*this, ActionCode("stand"), false);
}

/// Stops all animals of this kind.
void AnimalAvatarView::Stand(bool immediate, bool) { TimelineActionPlayer::Instance().Stop(_code, immediate); }

/// Young animals have their own actions, named with CHILD_SUFFIX.
AsyncResult<ActionResult> AnimalAvatarView::PlayAction(const std::string& actionCode, bool isLoop) {
  std::string code = actionCode;
  if (code.starts_with(_code + "_")) code = ActionCode(code.substr(_code.size() + 1));
  else if (_code.ends_with(CHILD_SUFFIX)) code += CHILD_SUFFIX;
  return TimelineActionPlayer::Instance().Play(*this, code, isLoop);
}

void AnimalAvatarView::EndAction(const std::string& code) {
  ForAllViews([&](AvatarBaseView& view) { view.EndAction(code); });
}

REGISTER_COMPONENT(AnimalAvatarFrontView);
REGISTER_COMPONENT(AnimalAvatarBackView);
REGISTER_COMPONENT(AnimalAvatarView);

}  // namespace Halvo
