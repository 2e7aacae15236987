#pragma once
// Rigs of human avatars: front and back.
#include <memory>

#include "engine/base/Geometry.h"
#include "engine/base/Values.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// A node of a rig.
struct AvatarLayerPosition {
  std::string code;
  Vec3 position;     // position relative to the parent node
  std::string path;  // names of the parent nodes, each followed by "/"
};

/// Description of a rig.
class IAvatarConfiguration {
 public:
  virtual ~IAvatarConfiguration() = default;
  virtual std::string_view Type() const = 0;  // "front" or "back"
  /// All nodes, ordered from back to front.
  virtual const std::vector<AvatarLayerPosition>& List() const = 0;
  /// Nodes that actions move, in the order of the values in a frame.
  virtual const std::vector<std::string>& ActionLayer() const = 0;
  /// Further nodes that move along with a node of ActionLayer().
  virtual const OrderedMap<std::vector<std::string>>& ChildPartDic() const = 0;
};

class AvatarLayerConfiguration : public IAvatarConfiguration {
 public:
  std::string_view Type() const override { return _type; }
  const std::vector<AvatarLayerPosition>& List() const override { return _list; }
  const std::vector<std::string>& ActionLayer() const override { return _actionLayer; }
  const OrderedMap<std::vector<std::string>>& ChildPartDic() const override { return _childPartDic; }

 protected:
  std::string_view _type;
  std::vector<AvatarLayerPosition> _list;
  std::vector<std::string> _actionLayer;
  OrderedMap<std::vector<std::string>> _childPartDic;
};

struct AvatarFrontLayerConfiguration final : AvatarLayerConfiguration {
  AvatarFrontLayerConfiguration();
  static const std::shared_ptr<const IAvatarConfiguration>& Shared();
};
struct AvatarBackLayerConfiguration final : AvatarLayerConfiguration {
  AvatarBackLayerConfiguration();
  static const std::shared_ptr<const IAvatarConfiguration>& Shared();
};

}  // namespace Halvo
