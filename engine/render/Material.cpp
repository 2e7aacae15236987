#include "engine/render/Material.h"

#include <numbers>

#include "engine/base/Log.h"
#include "engine/scene/Fields.h"

namespace Engine {
namespace {

constexpr std::array<std::string_view, MaterialProperties::ALL> VALUE_NAMES{
    "_HorizontalSkew", "_VerticalSkew", "_Opacity",      "_FlashingOpacity", "_FlashingSpeed",
    "_HeightSeed",     "_AjstSin",      "_FaceDilate",   "_OutlineWidth",    "_ShadowX",
    "_ShadowY",        "_Color",        "_OutlineColor", "_ShadowColor",     "_MainTex"};

constexpr std::array<std::string_view, 9> SHADER_NAMES{
    "Sprite", "Avatar", "Area", "Plant", "Silhouette", "VertexColor", "VertexColoredTexture", "Text", "ShadowText"};

/// Returns ALL if no shader has a value of this name and type.
MaterialProperties::Value ValueOf(std::string_view name, int first, int end) {
  const auto place = std::ranges::find(VALUE_NAMES, name) - VALUE_NAMES.begin();
  if (place >= first && place < end) return MaterialProperties::Value(place);
  Log::WriteThrottled(LogLevel::Warning, "no shader has a value of this type called " + std::string(name));
  return MaterialProperties::ALL;
}

uint32_t Premultiplied(Colour colour, float alpha, float part = 1) {
  const auto byte = [](float c) { return uint8_t(std::clamp(c, 0.f, 1.f) * 255 + 0.5f); };
  const float times = std::clamp(colour.a, 0.f, 1.f) * std::clamp(part, 0.f, 1.f);
  return std::bit_cast<uint32_t>(
      Colour32{byte(colour.r * times), byte(colour.g * times), byte(colour.b * times), byte(alpha)});
}

}  // namespace

void MaterialProperties::Set(std::string_view name, float value) { Set(ValueOf(name, 0, NUMBERS), value); }
void MaterialProperties::Set(std::string_view name, Colour value) { Set(ValueOf(name, NUMBERS, Picture), value); }

void MaterialProperties::Set(std::string_view name, TextureRef value) {
  if (ValueOf(name, Picture, ALL) == ALL) return;
  _texture = std::move(value);
  _set.set(Picture);
}

void MaterialProperties::Set(Value value, float to) {
  if (value >= NUMBERS) return;
  _numbers[value] = to;
  _set.set(value);
}

void MaterialProperties::Set(Value value, Colour to) {
  if (value < NUMBERS || value >= Picture) return;
  _colours[value - NUMBERS] = to;
  _set.set(value);
}

void ReadField(const FieldValue& from, MaterialProperties& to) {
  for (const std::string_view word : Strings::Words(from.Text)) {
    const size_t colon = word.find(':');
    const std::string_view name = word.substr(0, colon);
    const FieldValue value{colon == word.npos ? "" : word.substr(colon + 1), nullptr, from.Scope};
    if (value.Text.starts_with('#')) {
      Colour colour;
      ReadField(value, colour);
      to.Set(name, colour);
    } else {
      float number = 0;
      ReadField(value, number);
      to.Set(name, number);
    }
  }
}

ColourTransform::ColourTransform(Colour tint) : Times(Premultiplied(tint, tint.a)) {}

ColourTransform::ColourTransform(Colour tint, Colour cover, float part)
    : Times(Premultiplied(tint, tint.a, 1 - part)), Plus(Premultiplied(cover.WithAlpha(tint.a), 0, part)) {}

MaterialRef Material::Of(std::string_view shader) {
  const auto name = std::ranges::find(SHADER_NAMES, shader.substr(shader.rfind('/') + 1));
  if (name != SHADER_NAMES.end()) return std::make_shared<Material>(Kind(name - SHADER_NAMES.begin()));
  Log::WriteThrottled(LogLevel::Warning, "there is no shader called " + std::string(shader));
  return std::make_shared<Material>(Sprite);
}

const MaterialProperties* ResolvedMaterial::With(MaterialProperties::Value value) const {
  if (_own.Has(value)) return &_own;
  return _material && _material->Values.Has(value) ? &_material->Values : nullptr;
}

float ResolvedMaterial::Number(MaterialProperties::Value value, float otherwise) const {
  const MaterialProperties* const values = With(value);
  return values ? values->Number(value) : otherwise;
}

Colour ResolvedMaterial::GetColour(MaterialProperties::Value value, Colour otherwise) const {
  const MaterialProperties* const values = With(value);
  return values ? values->GetColour(value) : otherwise;
}

Texture* ResolvedMaterial::MainTexture() const {
  const MaterialProperties* const values = With(MaterialProperties::Picture);
  return values ? values->MainTexture().get() : nullptr;
}

ColourTransform ResolvedMaterial::GetColourTransform(Colour tint, double now) const {
  if (!_material && _own.Empty()) return ColourTransform(tint);
  const Colour colour = GetColour(MaterialProperties::Tint);
  switch (Shader()) {
    case Material::Silhouette: return ColourTransform::Silhouette(colour * tint);
    case Material::Area:
    case Material::Plant: {
      float part = Number(MaterialProperties::Opacity);
      if (const float flashing = Number(MaterialProperties::FlashingOpacity); flashing != 0) {
        part -= flashing * float(0.5 + 0.5 * std::sin(now * double(Number(MaterialProperties::FlashingSpeed))));
      }
      return ColourTransform(tint, colour, part);
    }
    default: return ColourTransform(tint * colour);
  }
}

Affine ResolvedMaterial::GetSkew(double now) const {
  if (Shader() == Material::Avatar) {
    return {{1, Number(MaterialProperties::VerticalSkew)}, {Number(MaterialProperties::HorizontalSkew), 1}, {}};
  }
  if (Shader() == Material::Plant) {
    constexpr double SECONDS = 3, LEAN = 0.035;  // period and amplitude of swaying plants: about two degrees
    const float height = Number(MaterialProperties::HeightSeed);
    if (height == 0) return {};
    const double turn = now * 2 * std::numbers::pi / SECONDS + double(Number(MaterialProperties::Phase));
    return {{1, 0}, {float(LEAN * std::sin(turn)) * height, 1}, {}};
  }
  return {};
}

}  // namespace Engine
