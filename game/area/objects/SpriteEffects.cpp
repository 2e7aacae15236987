#include "game/area/objects/SpriteEffects.h"

namespace Halvo {
namespace {

/// Overlay colour with its opacity. `FlashingOpacity` is the part of the opacity that pulses.
struct Preset {
  Colour Cover;
  float Opacity, FlashingOpacity, FlashingSpeed;
};
constexpr Colour WHITE, RED{1, 0, 0, 1};
constexpr std::array PRESETS{
    Preset{WHITE, 0, 0, 0},          // Normal
    Preset{WHITE, 0.15f, 0, 5},      // Selectable
    Preset{WHITE, 0.5f, 0.2f, 4},    // HardLightWhite
    Preset{WHITE, 0.4f, 0.2f, 4},    // SoftLightWhite
    Preset{WHITE, 0.72f, 0.64f, 5},  // HardLightYellow
    Preset{RED, 1, 0, 0},            // CanNotPut
    Preset{WHITE, 0, 0, 0},          // PlantShake
    Preset{WHITE, 0.1f, 0, 5},       // PlantSelectable
    Preset{WHITE, 0.6f, 0.5f, 5},    // PlantHardLightWhite
    Preset{WHITE, 0.5f, 0.5f, 5},    // PlantSelected
    Preset{RED, 1, 0, 0},            // PlantCanNotPut
    Preset{WHITE, 0.4f, 0.4f, 5},    // SoilSelected
};

}  // namespace

const MaterialRef& SpriteEffects::AreaMaterial() {
  static const MaterialRef material = Material::Of("Area");
  return material;
}

const MaterialRef& SpriteEffects::PlantMaterial() {
  static const MaterialRef material = Material::Of("Plant");
  return material;
}

void SpriteEffects::ApplyEffect(SpriteRenderer& renderer, ShaderType type) {
  renderer.Overrides = {};
  const Preset& preset = PRESETS[size_t(type)];
  if (preset.Opacity == 0) return;
  renderer.Overrides.Set(MaterialProperties::Tint, preset.Cover);
  renderer.Overrides.Set(MaterialProperties::Opacity, preset.Opacity);
  renderer.Overrides.Set(MaterialProperties::FlashingOpacity, preset.FlashingOpacity);
  renderer.Overrides.Set(MaterialProperties::FlashingSpeed, preset.FlashingSpeed);
}

}  // namespace Halvo
