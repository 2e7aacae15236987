#include "engine/render/text/WorldText.h"

namespace Engine {

TextFormat WorldText::Format() const {
  return {.FontSize = FontSize * CharacterSize / 10, .Align = Align, .LineSpacing = LineSpacing, .Wrap = false};
}

Box WorldText::Area() const {
  const Vec2 size = _text.Layout().PreferredSize(Format(), 0);
  const int column = int(Align) % 3, row = int(Align) / 3;
  return {size.x * float(column) / -2, size.y * float(row - 2) / 2, size.x, size.y};
}

void WorldText::Paint(Painter& painter) {
  const Box area = Area();
  const Affine& world = Host().GetWorldTransform().World;
  if (Tint.a <= 0 || !painter.IsVisible(world, area)) return;
  constexpr float USUAL = 13;  // font size for which outlines are as wide as on a canvas
  const TextFormat format = Format();
  const Engine::ResolvedMaterial look = Appearance();
  _text.Paint(painter, format, area, world,
              {look, world, look.GetColourTransform(Tint, World::Now()), false, format.FontSize / USUAL});
}

}  // namespace Engine
