#pragma once
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// What a sprite of the area is covered with to show its state.
enum class ShaderType {
  Normal,
  Selectable,
  HardLightWhite,
  SoftLightWhite,
  HardLightYellow,
  CanNotPut,
  PlantShake,
  PlantSelectable,
  PlantHardLightWhite,
  PlantSelected,
  PlantCanNotPut,
  SoilSelected
};

struct SpriteEffects {
  /// Shared by all sprites that stand in an area. Plants sway.
  static const MaterialRef& AreaMaterial();
  static const MaterialRef& PlantMaterial();
  /// Replaces all values that the sprite has of its own.
  static void ApplyEffect(SpriteRenderer& renderer, ShaderType type);
};

}  // namespace Halvo
