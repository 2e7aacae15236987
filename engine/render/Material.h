#pragma once
// Shaders by name, their values, and how they change colours.
#include <array>
#include <bit>
#include <bitset>

#include "engine/render/Texture.h"

namespace Engine {

/// Shader values by name. A copy is independent of its original.
class MaterialProperties {
 public:
  enum Value {
    HorizontalSkew,
    VerticalSkew,
    Opacity,
    FlashingOpacity,
    FlashingSpeed,
    HeightSeed,
    Phase,
    FaceDilate,
    OutlineWidth,
    ShadowX,
    ShadowY,
    NUMBERS,
    Tint = NUMBERS,
    OutlineTint,
    ShadowTint,
    Picture,
    ALL
  };

  // `name` is that of the shader's variable: "_Color", "_Opacity". Unknown names are ignored and logged.
  void Set(std::string_view name, float value);
  void Set(std::string_view name, Colour value);
  void Set(std::string_view name, TextureRef value);
  void Set(Value value, float to);
  void Set(Value value, Colour to);

  bool Has(Value value) const { return _set[value]; }
  bool Empty() const { return _set.none(); }
  float Number(Value value) const { return _numbers[value]; }
  Colour GetColour(Value value) const { return _colours[value - NUMBERS]; }
  const TextureRef& MainTexture() const { return _texture; }

 private:
  std::bitset<ALL> _set;
  std::array<float, NUMBERS> _numbers{};
  std::array<Colour, Picture - NUMBERS> _colours{};
  TextureRef _texture;
};

/// Reads layout attributes such as "_Color:#FFE0A0 _Opacity:0.5".
void ReadField(const struct FieldValue& from, MaterialProperties& to);

/// Changes the colours of a picture: multiplies each channel by `Times`, and adds `Plus` times the pixel's alpha.
struct ColourTransform {
  // RGBA bytes like those of Colour32, but with premultiplied alpha. The alpha of `Plus` is 0.
  uint32_t Times = ~0u, Plus = 0;

  ColourTransform() = default;
  /// Multiplies by `tint`.
  ColourTransform(Colour tint);
  /// Multiplies by `tint`, and blends with `cover`: 0 shows only the picture, 1 only `cover`.
  ColourTransform(Colour tint, Colour cover, float part);
  /// Fills the picture's shape with one colour.
  static ColourTransform Silhouette(Colour colour) { return ColourTransform(colour, colour, 1); }
  float Alpha() const { return float(std::bit_cast<Colour32>(Times).a) / 255; }
  bool operator==(const ColourTransform&) const = default;
};

class Material;
using MaterialRef = std::shared_ptr<Material>;

/// A shader with its values, shared by all renderers that use this material.
class Material {
 public:
  enum Kind { Sprite, Avatar, Area, Plant, Silhouette, VertexColour, VertexColouredTexture, Text, ShadowText };

  MaterialProperties Values;

  explicit Material(Kind shader) : _shader(shader) {}
  /// Creates a material by its shader's name, of which only the part behind the last slash counts: "Halls/VertexColor"
  /// is "VertexColor". For unknown names it logs a warning and uses the sprite shader.
  static MaterialRef Of(std::string_view shader);
  MaterialRef Copy() const { return std::make_shared<Material>(*this); }
  Kind Shader() const { return _shader; }

 private:
  Kind _shader;
};

/// Shader values of a renderer: its own ones, else those of its material, else the shader's defaults.
class ResolvedMaterial {
 public:
  ResolvedMaterial(const Material* material, const MaterialProperties& own) : _material(material), _own(own) {}

  Material::Kind Shader() const { return _material ? _material->Shader() : Material::Sprite; }
  float Number(MaterialProperties::Value value, float otherwise = 0) const;
  Colour GetColour(MaterialProperties::Value value, Colour otherwise = {}) const;
  Texture* MainTexture() const;

  /// Returns how the shader changes the picture's colours at the time `now`.
  ColourTransform GetColourTransform(Colour tint, double now) const;
  /// Returns how the shader skews the picture around its pivot at the time `now`.
  Affine GetSkew(double now) const;

 private:
  const MaterialProperties* With(MaterialProperties::Value value) const;
  const Material* _material;
  const MaterialProperties& _own;
};

}  // namespace Engine
