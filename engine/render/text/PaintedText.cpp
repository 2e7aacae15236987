#include "engine/render/text/PaintedText.h"

namespace Engine {
namespace {

constexpr float REACH = 7.5f;  // length for a value of 1. The usual outline of 0.2 is 1.5 units wide at all font sizes

}  // namespace

void PaintedText::Set(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  _laidOut = false;
}

void PaintedText::SetFont(std::string_view name) {
  if (name == _font) return;
  _font = name;
  _laidOut = false;
}

void PaintedText::SetMarkup(bool on) {
  if (on == _markup) return;
  _markup = on;
  _laidOut = false;
}

const TextLayout& PaintedText::Layout() const {
  if (!std::exchange(_laidOut, true)) {
    _layout.Set(_text, Font::Named(_font), _markup);
    ++_age;
  }
  return _layout;
}

void PaintedText::Paint(Painter& painter, const TextFormat& format, Box area, const Affine& node,
                        const PaintStyle& options) {
  if (Layout().Glyphs().empty()) return;
  TextWeight weight;
  const ResolvedMaterial& look = options.Look;
  const bool effects = _layout.GetFont().Effects;
  if (effects) {
    const float reach = REACH * options.Unit;
    weight = {look.Number(MaterialProperties::FaceDilate) * reach,
              look.Number(MaterialProperties::OutlineWidth) * reach};
  }
  const Vec2 corner{area.x, area.y + area.h};
  GlyphAtlas& atlas = GlyphAtlas::Shared();
  const Affine seen = painter.GetView().ToPixels * node * Affine{{1, 0}, {0, 1}, corner};
  _quads.Update(atlas, _layout, _age, format, area.Size(), weight, seen);

  const auto paint = [&](const std::vector<TextQuads::Quad>& quads, Vec2 moved, auto shading) {
    for (auto& quad : quads) {
      const Box place{quad.Place.x + moved.x, quad.Place.y + moved.y, quad.Place.w, quad.Place.h};
      const GlyphPicture& glyph = quad.Glyph;
      const Box part{float(glyph.X), float(glyph.Y), float(glyph.Width), float(glyph.Height)};
      painter.DrawQuad(atlas.Page(glyph.Page), options.World, place, part, shading(quad));
    }
  };
  const auto same = [&](const Shading& shading) { return [&](auto&) -> const Shading& { return shading; }; };

  const bool outlined = !_quads.Outlines().empty();
  if (options.Plain) return paint(outlined ? _quads.Outlines() : _quads.Letters(), corner, same(options.Letters));

  const float alpha = options.Letters.At({}).Alpha();
  const auto faded = [&](Colour colour) { return Shading(colour.WithAlpha(colour.a * alpha)); };
  if (effects && look.Shader() == Material::ShadowText) {
    const Vec2 away =
        Vec2{look.Number(MaterialProperties::ShadowX, 0), look.Number(MaterialProperties::ShadowY, -1)} * options.Unit;
    const Shading shadow = faded(look.GetColour(MaterialProperties::ShadowTint, {0, 0, 0, 0.5f}));
    paint(outlined ? _quads.Outlines() : _quads.Letters(), corner + away, same(shadow));
  }
  if (outlined) {
    const Shading outline = faded(look.GetColour(MaterialProperties::OutlineTint, {0, 0, 0, 1}));
    paint(_quads.Outlines(), corner, same(outline));
  }
  paint(_quads.Letters(), corner, [&](const TextQuads::Quad& quad) {
    const TextStyle& style = _layout.Style(quad.Style);
    return style.Tinted ? faded(style.Tint) : options.Letters;
  });
}

}  // namespace Engine
