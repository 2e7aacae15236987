#include "engine/render/Material.h"

#include <numbers>

#include "engine/base/Log.h"
#include "engine/scene/Fields.h"

namespace Engine {
namespace {

constexpr std::array<std::string_view, Properties::ALL> VALUE_NAMES{
    "_HorizontalSkew", "_VerticalSkew", "_Opacity",      "_FlashingOpacity", "_FlashingSpeed",
    "_HeightSeed",     "_AjstSin",      "_FaceDilate",   "_OutlineWidth",    "_ShadowX",
    "_ShadowY",        "_Color",        "_OutlineColor", "_ShadowColor",     "_MainTex"};

constexpr std::array<std::string_view, 9> SHADER_NAMES{
    "Sprite", "Avatar", "Area", "Plant", "Silhouette", "VertexColor", "VertexColoredTexture", "Text", "ShadowText"};

/// ALL if no shader has this value, or one of another kind.
Properties::Value ValueOf(std::string_view name, int first, int end) {
  const auto place = std::ranges::find(VALUE_NAMES, name) - VALUE_NAMES.begin();
  if (place >= first && place < end) return Properties::Value(place);
  Log::Repeated(LogLevel::Warning, "no shader has a value of this type called " + std::string(name));
  return Properties::ALL;
}

uint32_t Premultiplied(Colour colour, float alpha, float part = 1) {
  const auto byte = [](float c) { return uint8_t(std::clamp(c, 0.f, 1.f) * 255 + 0.5f); };
  const float times = std::clamp(colour.a, 0.f, 1.f) * std::clamp(part, 0.f, 1.f);
  return std::bit_cast<uint32_t>(
      Colour32{byte(colour.r * times), byte(colour.g * times), byte(colour.b * times), byte(alpha)});
}

}  // namespace

void Properties::Set(std::string_view name, float value) { Set(ValueOf(name, 0, NUMBERS), value); }
void Properties::Set(std::string_view name, Colour value) { Set(ValueOf(name, NUMBERS, Picture), value); }

void Properties::Set(std::string_view name, TextureRef value) {
  if (ValueOf(name, Picture, ALL) == ALL) return;
  _texture = std::move(value);
  _set.set(Picture);
}

void Properties::Set(Value value, float to) {
  if (value >= NUMBERS) return;
  _numbers[value] = to;
  _set.set(value);
}

void Properties::Set(Value value, Colour to) {
  if (value < NUMBERS || value >= Picture) return;
  _colours[value - NUMBERS] = to;
  _set.set(value);
}

void ReadField(const FieldValue& from, Properties& to) {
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

Shade::Shade(Colour tint) : Times(Premultiplied(tint, tint.a)) {}

Shade::Shade(Colour tint, Colour cover, float part)
    : Times(Premultiplied(tint, tint.a, 1 - part)), Plus(Premultiplied(cover.WithAlpha(tint.a), 0, part)) {}

MaterialRef Material::Of(std::string_view shader) {
  const auto name = std::ranges::find(SHADER_NAMES, shader.substr(shader.rfind('/') + 1));
  if (name != SHADER_NAMES.end()) return std::make_shared<Material>(Kind(name - SHADER_NAMES.begin()));
  Log::Repeated(LogLevel::Warning, "there is no shader called " + std::string(shader));
  return std::make_shared<Material>(Sprite);
}

const Properties* Appearance::With(Properties::Value value) const {
  if (_own.Has(value)) return &_own;
  return _material && _material->Values.Has(value) ? &_material->Values : nullptr;
}

float Appearance::Number(Properties::Value value, float otherwise) const {
  const Properties* const values = With(value);
  return values ? values->Number(value) : otherwise;
}

Colour Appearance::Tone(Properties::Value value, Colour otherwise) const {
  const Properties* const values = With(value);
  return values ? values->Tone(value) : otherwise;
}

Texture* Appearance::MainTexture() const {
  const Properties* const values = With(Properties::Picture);
  return values ? values->MainTexture().get() : nullptr;
}

Shade Appearance::Shaded(Colour tint, double now) const {
  if (!_material && _own.Empty()) return Shade(tint);
  const Colour colour = Tone(Properties::Tint);
  switch (Shader()) {
    case Material::Silhouette: return Shade::Silhouette(colour * tint);
    case Material::Area:
    case Material::Plant: {
      float part = Number(Properties::Opacity);
      if (const float flashing = Number(Properties::FlashingOpacity); flashing != 0) {
        part -= flashing * float(0.5 + 0.5 * std::sin(now * double(Number(Properties::FlashingSpeed))));
      }
      return Shade(tint, colour, part);
    }
    default: return Shade(tint * colour);
  }
}

Affine Appearance::Bent(double now) const {
  if (Shader() == Material::Avatar) {
    return {{1, Number(Properties::VerticalSkew)}, {Number(Properties::HorizontalSkew), 1}, {}};
  }
  if (Shader() == Material::Plant) {
    constexpr double SECONDS = 3, LEAN = 0.035;  // about two degrees
    const float height = Number(Properties::HeightSeed);
    if (height == 0) return {};
    const double turn = now * 2 * std::numbers::pi / SECONDS + double(Number(Properties::Phase));
    return {{1, 0}, {float(LEAN * std::sin(turn)) * height, 1}, {}};
  }
  return {};
}

}  // namespace Engine
