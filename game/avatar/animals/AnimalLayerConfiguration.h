#pragma once
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/core/records/TextureMetadata.h"

namespace Halvo {

/// Rig of farm animals. The order of its layers depends on the kind, so each view has its own instance.
class AnimalAvatarLayerConfiguration : public AvatarLayerConfiguration {
 public:
  virtual void ApplyFlag(const AnimalAvatarFlag& flag) = 0;

 protected:
  using Layers = std::vector<std::string_view>;
  /// Sorts the layers in this order, back to front. Names are given without their "f_" or "b_".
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
