#pragma once
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"

namespace Halvo {

/// Loads NPCs, which are composed of sheets or drawn as skeletons. Throws if loading fails; missing clothes are left
/// out.
class NPCCreator final : public AvatarCreator {
 public:
  using Items = std::vector<std::string>;

  /// `avatarObject` must be a copy of the NPCView template.
  Task<NPCView*> Create(Node& avatarObject, std::string code, Items items);
  /// `avatarObject` must be a copy of the SkelNPCView template.
  Task<SkelNPCView*> CreateSkel(Node& avatarObject, std::string code, std::string skin, bool useUpdateAddByte = false);
};

/// Creates NPCs in the UI.
struct UINPCView {
  static constexpr int ORDER = 100;
  /// `layerType`: a UI layer. Other names stand for "BaseUI".
  static Task<NPCView*> Create(Node& avatarObject, std::string code, std::string layerType, NPCCreator::Items items);
};

}  // namespace Halvo
