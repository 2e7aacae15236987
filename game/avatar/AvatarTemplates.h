#pragma once
#include "engine/scene/Layout.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Node templates of all characters and worn effects, loaded once.
class AvatarTemplates final : public QNKit::ComponentSingleton<AvatarTemplates> {
 public:
  const std::shared_ptr<const Engine::Template> Avatar = Engine::Template::Load("avatar/AvatarView"),
                                                Effect = Engine::Template::Load("avatar/AvatarEffect"),
                                                Animal = Engine::Template::Load("avatar/AnimalAvatarView"),
                                                Npc = Engine::Template::Load("avatar/NPCView"),
                                                SkelNpc = Engine::Template::Load("avatar/SkelNPCView");

 protected:
  void OnAwake() override { StayBeyondScene(); }
};

}  // namespace Halvo
