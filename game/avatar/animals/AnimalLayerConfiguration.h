#pragma once
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/core/records/TextureMetadata.h"

namespace Halvo {

/// A rig of farm animals. Which parts lie before others depends on the kind: each view has its own.
class AnimalAvatarLayerConfiguration : public AvatarLayerConfiguration {
 public:
  virtual void ApplyFlag(const AnimalAvatarFlag& flag) = 0;

 protected:
  using Layers = std::vector<std::string_view>;
  /// Back to front, without what stands before their names.
  void Arrange(const Layers& layers);
};

struct AnimalAvatarFrontLayerConfiguration final : AnimalAvatarLayerConfiguration {
  AnimalAvatarFrontLayerConfiguration();
  void ApplyFlag(const AnimalAvatarFlag& flag) override;
};
struct AnimalAvatarBackLayerConfiguration final : AnimalAvatarLayerConfiguration {
  AnimalAvatarBackLayerConfiguration();
  void ApplyFlag(const AnimalAvatarFlag& flag) override;
};

}  // namespace Halvo
