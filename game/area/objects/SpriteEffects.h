#pragma once
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Colour overlays that show the state of a sprite in the area.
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
  /// Materials that all sprites of the area share. Plants sway.
  static const MaterialRef& AreaMaterial();
  static const MaterialRef& PlantMaterial();
  /// Replaces all material overrides of the sprite.
  static void ApplyEffect(SpriteRenderer& renderer, ShaderType type);
};

}  // namespace Halvo
