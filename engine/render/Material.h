#pragma once
// How colours become what is seen: shaders by name, and their values.
#include <array>
#include <bit>
#include <bitset>

#include "engine/render/Texture.h"

namespace Engine {

/// Values of a shader by name. Copying them copies all.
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

  // Names are those of the shaders: "_Color", "_Opacity". One that no shader has is ignored, with a line in the log.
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

/// In layouts: "_Color:#FFE0A0 _Opacity:0.5".
void ReadField(const struct FieldValue& from, MaterialProperties& to);

/// What a pixel of a picture turns into: each channel times `Times`, and `Plus` as far as the pixel covers.
struct ColourTransform {
  // Bytes like those of a Colour32, with their alpha multiplied in. `Plus` has none.
  uint32_t Times = ~0u, Plus = 0;

  ColourTransform() = default;
  /// The picture's colours times this one.
  ColourTransform(Colour tint);
  /// The picture's colours, covered by another one as far as `part` says.
  ColourTransform(Colour tint, Colour cover, float part);
  /// The colour alone, in the picture's shape.
  static ColourTransform Silhouette(Colour colour) { return ColourTransform(colour, colour, 1); }
  float Alpha() const { return float(std::bit_cast<Colour32>(Times).a) / 255; }
  bool operator==(const ColourTransform&) const = default;
};

class Material;
using MaterialRef = std::shared_ptr<Material>;

/// A shader with values that all share who use this material.
class Material {
 public:
  enum Kind { Sprite, Avatar, Area, Plant, Silhouette, VertexColour, VertexColouredTexture, Text, ShadowText };

  MaterialProperties Values;

  explicit Material(Kind shader) : _shader(shader) {}
  /// By the last part of its name: "Sprite", "Halls/VertexColor". An unknown one is a sprite's, with a line in the log.
  static MaterialRef Of(std::string_view shader);
  MaterialRef Copy() const { return std::make_shared<Material>(*this); }
  Kind Shader() const { return _shader; }

 private:
  Kind _shader;
};

/// The values of something drawn: its own ones, else the material's, else the shader's defaults.
class ResolvedMaterial {
 public:
  ResolvedMaterial(const Material* material, const MaterialProperties& own) : _material(material), _own(own) {}

  Material::Kind Shader() const { return _material ? _material->Shader() : Material::Sprite; }
  float Number(MaterialProperties::Value value, float otherwise = 0) const;
  Colour GetColour(MaterialProperties::Value value, Colour otherwise = {}) const;
  Texture* MainTexture() const;

  /// What becomes of the picture's colours at this moment.
  ColourTransform GetColourTransform(Colour tint, double now) const;
  /// How the shader bends a picture, around its pivot.
  Affine GetSkew(double now) const;

 private:
  const MaterialProperties* With(MaterialProperties::Value value) const;
  const Material* _material;
  const MaterialProperties& _own;
};

}  // namespace Engine
