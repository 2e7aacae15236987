#pragma once
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"

namespace Halvo {

/// Makes somebody of the town, of sheets or of a skeleton. What fails throws; what it wears and can't be loaded is not
/// worn.
class NPCCreator final : public AvatarCreator {
 public:
  using Items = std::vector<std::string>;

  /// The node is a copy of NPCView's template.
  Task<NPCView*> Create(Node& avatarObject, std::string code, Items items);
  /// The node is a copy of SkelNPCView's template.
  Task<SkelNPCView*> CreateSkel(Node& avatarObject, std::string code, std::string skin, bool useUpdateAddByte = false);
};

/// Somebody of the town on a screen.
struct UINPCView {
  static constexpr int ORDER = 100;
  /// Layers other than those of the UI are "BaseUI".
  static Task<NPCView*> Create(Node& avatarObject, std::string code, std::string layerType, NPCCreator::Items items);
};

}  // namespace Halvo
