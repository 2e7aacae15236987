#include "engine/ui/Text.h"

#include "engine/base/Strings.h"

namespace Engine {

Vec2 Text::PreferredSize() const { return _text.Layout().PreferredSize(*this, Host().Rectangle().Size().x); }

Box Text::CaretBox(size_t place) const {
  const Box area = Host().Rectangle().Area();
  const TextLayout& layout = _text.Layout();
  const auto caret = layout.CaretAt(*this, area.Size(), Utf8::Length(std::string_view(Get()).substr(0, place)));
  const float below = layout.GetFont().Descent * caret.Size;
  return {area.x + caret.Base.x, area.y + area.h + caret.Base.y - below, 0, caret.Size};
}

size_t Text::IndexAt(Vec2 point) const {
  const Box area = Host().Rectangle().Area();
  const Vec2 corner{area.x, area.y + area.h};
  return Utf8::Cut(Get(), _text.Layout().CharacterAt(*this, area.Size(), point - corner)).size();
}

std::vector<Box> Text::SelectionBoxes(size_t from, size_t to) const {
  if (from >= to) return {};
  const Box area = Host().Rectangle().Area();
  const size_t first = Utf8::Length(std::string_view(Get()).substr(0, from)),
               last = first + Utf8::Length(std::string_view(Get()).substr(from, to - from));
  auto boxes = _text.Layout().SelectionBoxes(*this, area.Size(), first, last);
  for (Box& box : boxes) box.x += area.x, box.y += area.y + area.h;
  return boxes;
}

void Text::Paint(Painter& painter, const Brush& brush) {
  const ResolvedMaterial look(Material.get(), Overrides);
  const auto at = [&](Vec2 place) { return Shaded(brush, brush.TintAt(place)); };
  const Shading letters = brush.HasNoGradient() ? Shading(at({})) : Shading(at);
  _text.Paint(painter, *this, Host().Rectangle().Area(), Host().GetWorldTransform().World,
              {look, brush.World, letters, brush.Silhouette});
}

}  // namespace Engine
