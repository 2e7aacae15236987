#include "engine/render/Sprite.h"

namespace Engine {

std::span<const Vec2> SpriteHull::Around(const Sprite& sprite) {
  constexpr float MARGIN = 1;  // pixels, which smooth filtering may reach
  static constexpr std::array<Vec2, 4> WHOLE{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
  const Texture& texture = *sprite.Source;
  if (_updates == texture.Updates()) return _count ? std::span(_corners).first(size_t(_count)) : std::span(WHOLE);
  if (texture.Kept().Empty()) return WHOLE;
  _updates = texture.Updates();
  _count = 0;

  // The middles of the outermost visible pixels, straight and across both diagonals of the sprite.
  const Picture& picture = texture.Kept();
  const Vec2 size = sprite.Pixels.Size();
  const int left = std::max(0, int(sprite.Pixels.x)), right = std::min(picture.Width, int(sprite.Pixels.x + size.x));
  const int bottom = std::max(0, int(sprite.Pixels.y)), top = std::min(picture.Height, int(sprite.Pixels.y + size.y));
  Vec2 least{1, 1}, most{0, 0};
  float rising = 2, risingMost = 0, falling = 1, fallingMost = -1;  // x + y and x - y
  for (int y = bottom; y < top; ++y) {
    const Colour32* const row = &picture.At(0, y);
    int first = left, last = right - 1;
    while (first <= last && row[first].a == 0) ++first;
    while (last >= first && row[last].a == 0) --last;
    if (first > last) continue;
    const float up = (float(y) + 0.5f - sprite.Pixels.y) / size.y;
    const float from = (float(first) + 0.5f - sprite.Pixels.x) / size.x, to = (float(last) + 0.5f - sprite.Pixels.x) / size.x;
    least = {std::min(least.x, from), std::min(least.y, up)};
    most = {std::max(most.x, to), std::max(most.y, up)};
    rising = std::min(rising, from + up);
    risingMost = std::max(risingMost, to + up);
    falling = std::min(falling, from - up);
    fallingMost = std::max(fallingMost, to - up);
  }
  if (most.x < least.x || most.y < least.y) return WHOLE;
  const Vec2 edge{MARGIN / size.x, MARGIN / size.y};
  const float both = edge.x + edge.y;
  // Never beyond the sprite itself, where its neighbours are.
  const float x0 = std::max(0.f, least.x - edge.x), x1 = std::min(1.f, most.x + edge.x);
  const float y0 = std::max(0.f, least.y - edge.y), y1 = std::min(1.f, most.y + edge.y);
  rising = std::max(rising - both, x0 + y0);
  risingMost = std::min(risingMost + both, x1 + y1);
  falling = std::max(falling - both, x0 - y1);
  fallingMost = std::min(fallingMost + both, x1 - y0);

  const Vec2 corners[]{{rising - y0, y0}, {fallingMost + y0, y0}, {x1, x1 - fallingMost}, {x1, risingMost - x1},
                       {risingMost - y1, y1}, {falling + y1, y1}, {x0, x0 - falling}, {x0, rising - x0}};
  float area = 0;
  for (const Vec2 corner : corners) {
    if (_count && (corner - _corners[size_t(_count) - 1]).Length() < 1e-3f) continue;
    _corners[size_t(_count++)] = corner;
  }
  if (_count > 1 && (_corners[0] - _corners[size_t(_count) - 1]).Length() < 1e-3f) --_count;
  for (int i = 0; i < _count; ++i) {
    const Vec2 a = _corners[size_t(i)], b = _corners[size_t((i + 1) % _count)];
    area += (a.x * b.y - a.y * b.x) / 2;
  }
  constexpr float WORTH_IT = 0.85f;
  if (area > WORTH_IT || _count < 3) _count = 0;
  return Around(sprite);
}

SpriteRef Sprite::Whole(TextureRef texture, Vec2 pivot, float perUnit) {
  const Box all = texture ? Box{0, 0, float(texture->Width()), float(texture->Height())} : Box{};
  return std::make_shared<Sprite>(Sprite{std::move(texture), all, pivot, perUnit});
}

}  // namespace Engine
