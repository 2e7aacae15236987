#include "engine/render/Sprite.h"

#include "engine/render/TextureSource.h"

namespace Engine {

void SpriteHull::Measure(const Sprite& sprite) {
  constexpr float MARGIN = 1;  // pixels around the visible ones that smooth filtering may show
  const TextureMask mask(*sprite.Source);
  _updates = sprite.Source->Updates();
  _part = {0, 0, 1, 1};
  _pixels = sprite.Pixels;
  _empty = 0;
  _count = 0;
  if (mask.Width() == 0 || mask.Height() == 0) return;

  // Finds the centres of the outermost visible pixels, along both axes and both diagonals.
  const Vec2 size = sprite.Pixels.Size();
  const int left = std::max(0, int(sprite.Pixels.x)), right = std::min(mask.Width(), int(sprite.Pixels.x + size.x));
  const int bottom = std::max(0, int(sprite.Pixels.y)), top = std::min(mask.Height(), int(sprite.Pixels.y + size.y));
  Vec2 lower{1, 1}, upper{0, 0};
  float rising = 2, risingMost = 0, falling = 1, fallingMost = -1;  // limits of x + y and x - y
  for (int y = bottom; y < top; ++y) {
    int first = left, last = right - 1;
    while (first <= last && mask.At(first, y) == AlphaMask::Nothing) ++first;
    while (last >= first && mask.At(last, y) == AlphaMask::Nothing) --last;
    if (first > last) continue;
    const float up = (float(y) + 0.5f - sprite.Pixels.y) / size.y;
    const float from = (float(first) + 0.5f - sprite.Pixels.x) / size.x,
                to = (float(last) + 0.5f - sprite.Pixels.x) / size.x;
    lower = {std::min(lower.x, from), std::min(lower.y, up)};
    upper = {std::max(upper.x, to), std::max(upper.y, up)};
    rising = std::min(rising, from + up);
    risingMost = std::max(risingMost, to + up);
    falling = std::min(falling, from - up);
    fallingMost = std::max(fallingMost, to - up);
  }
  if (upper.x < lower.x || upper.y < lower.y) return;
  const Vec2 edge{MARGIN / size.x, MARGIN / size.y};
  const float both = edge.x + edge.y;
  // The visible part must not exceed the sprite, since other sprites may lie beside it.
  const float x0 = std::max(0.f, lower.x - edge.x), x1 = std::min(1.f, upper.x + edge.x);
  const float y0 = std::max(0.f, lower.y - edge.y), y1 = std::min(1.f, upper.y + edge.y);
  _part = {x0, y0, x1 - x0, y1 - y0};
  _pixels = {sprite.Pixels.x + x0 * size.x, sprite.Pixels.y + y0 * size.y, _part.w * size.x, _part.h * size.y};

  // Cuts off each corner as much as possible, by the same length along both of its edges. Small cuts take more time
  // than they save.
  constexpr float MIN_CUT = 0.2f;
  const auto add = [&](Vec2 corner, float cut, Vec2 before, Vec2 after) {
    const auto place = [&](Vec2 at) { _corners[_count++] = (at - _part.Min()) / _part.Size(); };
    if (cut < MIN_CUT) return place(corner);
    place(corner + before * cut);
    place(corner + after * cut);
    _empty += cut * cut / 2 / (_part.w * _part.h);
  };
  add({x0, y0}, rising - both - x0 - y0, {0, 1}, {1, 0});
  add({x1, y0}, x1 - y0 - fallingMost - both, {-1, 0}, {0, 1});
  add({x1, y1}, x1 + y1 - risingMost - both, {0, -1}, {-1, 0});
  add({x0, y1}, falling - both - x0 + y1, {1, 0}, {0, -1});
}

SpriteRef Sprite::FromTexture(TextureRef texture, Vec2 pivot, float perUnit) {
  const Box all = texture ? Box{0, 0, float(texture->Width()), float(texture->Height())} : Box{};
  return std::make_shared<Sprite>(Sprite{std::move(texture), all, pivot, perUnit});
}

}  // namespace Engine
