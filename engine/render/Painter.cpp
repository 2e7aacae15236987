#include "engine/render/Painter.h"

#include <bit>
#include <tuple>

namespace Engine {
namespace {

using Vertex = Painter::Vertex;

constexpr int MOST_TILES = 400;   // across, and up
constexpr int MOST_CORNERS = 64;  // of what clips leave of a quad

uint8_t Mix(uint8_t a, uint8_t b, float t) { return uint8_t(float(a) + (float(b) - float(a)) * t + 0.5f); }
Colour32 Mix(Colour32 a, Colour32 b, float t) {
  return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
}
Vertex Mix(const Vertex& a, const Vertex& b, float t) {
  return {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t,    a.u + (b.u - a.u) * t,
          a.v + (b.v - a.v) * t, Mix(a.times, b.times, t), Mix(a.plus, b.plus, t)};
}

/// A pixel of pure white, for what has no picture.
Texture& White() {
  static Texture& white = *new Texture(Picture(4, 4, {255, 255, 255, 255}));  // lives longer than the card
  return white;
}

}  // namespace

void Painter::Begin(const View& view) {
  _view = view;
  _toTarget = Affine{{2 / view.Size.x, 0}, {0, 2 / view.Size.y}, {-1, -1}} * view.ToPixels;
  if (_masks.empty()) _maskSize = std::max(_maskSize, int(std::ceil(std::max(view.Size.x, view.Size.y))));
  for (Mask& mask : _masks) mask.clip = nullptr;  // seen by another camera, it is another mask
  Within(nullptr);
}

void Painter::Clear() {
  for (Stream& stream : _streams) {
    stream.Vertices.Clear();
    stream.Indices.Clear();
    stream.Batches.clear();
  }
  _masks.clear();
  _maskX = _maskY = _maskRow = 0;
}

void Painter::Finish() {
  constexpr uint32_t SHORT = 64 * 6;  // indices
  const auto isShort = [](const Batch& batch) { return batch.end - batch.first < SHORT; };
  auto& batches = _streams[0].Batches;
  size_t kept = 0;
  for (const Batch& batch : batches) {
    Batch* const last = kept ? &batches[kept - 1] : nullptr;
    if (last && last->texture == batch.texture && last->mask == batch.mask && (isShort(*last) || isShort(batch))) {
      if (last->layer != batch.layer) last->layer = -1;
      last->covers |= batch.covers;
      last->end = batch.end;
    } else {
      batches[kept++] = batch;
    }
  }
  batches.resize(kept);
}

void Painter::ClipTo(const Cutout* clip) {
  _least = {-1, -1};
  _most = {1, 1};
  _sides.clear();
  _clipped = clip != nullptr;
  _mask = -1;
  const Cutout* shaped = nullptr;  // the innermost one
  for (const Cutout* one = clip; one; one = one->Outer) {
    CutAlong(*one);
    if (!shaped && !one->Shapes.empty()) shaped = one;
  }
  if (shaped) _mask = MaskOf(*shaped);
}

void Painter::CutAlong(const Cutout& clip) {
  const Affine way = _toTarget * clip.World;
  const Vec2 one = way(clip.Area.Min()), other = way(clip.Area.Max());
  if ((way.X.y == 0 && way.Y.x == 0) || (way.X.x == 0 && way.Y.y == 0)) {
    _least = {std::max(_least.x, std::min(one.x, other.x)), std::max(_least.y, std::min(one.y, other.y))};
    _most = {std::min(_most.x, std::max(one.x, other.x)), std::min(_most.y, std::max(one.y, other.y))};
    return;
  }
  // Lines along both axes, through both corners. The other corner lies inside.
  for (const Vec2 axis : {way.X, way.Y}) {
    Vec2 aside{-axis.y, axis.x};
    const auto along = [&](Vec2 p) { return p.x * aside.x + p.y * aside.y; };
    if (along(one) > along(other)) aside = -aside;
    _sides.push_back({aside, along(other)});
    _sides.push_back({-aside, -along(one)});
  }
}

/// Its place among the masks, or -1 if there is no room or nothing to see.
int Painter::MaskOf(const Cutout& clip) {
  const auto known = std::ranges::find(_masks, &clip, &Mask::clip);
  if (known != _masks.end()) return int(known - _masks.begin());

  const auto pixel = [&](Vec2 place) { return (place + Vec2{1, 1}) / 2 * _view.Size; };
  const Vec2 least = pixel(_least), most = pixel(_most);
  const int x = int(std::floor(least.x)), y = int(std::floor(least.y));
  const int width = int(std::ceil(most.x)) - x, height = int(std::ceil(most.y)) - y;
  if (width <= 0 || height <= 0) return -1;
  if (_maskX + width > _maskSize) {
    _maskX = 0;
    _maskY += std::exchange(_maskRow, 0);
  }
  if (width > _maskSize || _maskY + height > _maskSize) return -1;
  const Mask mask{&clip, _maskX, _maskY, _maskX - x, _maskY - y};
  _maskX += width;
  _maskRow = std::max(_maskRow, height);

  // Painted like everything else, but to another place.
  const auto target = std::tuple(_toTarget, _least, _most, _clipped);
  std::vector<Side> sides;
  sides.swap(_sides);
  const Vec2 shift{float(mask.shiftX), float(mask.shiftY)}, unit{2.f / float(_maskSize), 2.f / float(_maskSize)};
  _stream = &_streams[1];
  _toTarget = Affine{{unit.x, 0}, {0, unit.y}, shift * unit - Vec2{1, 1}} * _view.ToPixels;
  _least = Vec2{float(mask.x), float(mask.y)} * unit - Vec2{1, 1};
  _most = _least + Vec2{float(width), float(height)} * unit;
  _clipped = true;
  const auto channel = [](unsigned channels) {
    const auto byte = [&](unsigned bit) { return uint8_t(channels & bit ? 255 : 0); };
    Shade shade;
    shade.Times = {0, 0, 0, byte(8)};
    shade.Plus = {byte(1), byte(2), byte(4), 0};
    return shade;
  };
  unsigned level = 1;
  for (const Cutout* one = &clip; one && level < 16; one = one->Outer) {
    for (auto& shape : one->Shapes) {
      if (shape.Image) Image(*shape.Image, shape.World, shape.Area, shape.Draw, channel(level));
    }
    if (!one->Shapes.empty()) level *= 2;
  }
  const Vec2 corner{float(x), float(y)}, size{float(width), float(height)};  // where there is no further level
  Quad({_view.ToPixels.Inverse()}, {corner.x, corner.y, size.x, size.y}, channel(15 & ~(level - 1)));
  _stream = &_streams[0];
  std::tie(_toTarget, _least, _most, _clipped) = target;
  _sides.swap(sides);
  _masks.push_back(mask);
  return int(_masks.size()) - 1;
}

/// Leaves what lies inside of the clips, and gives its number of corners.
int Painter::Cut(Vertex* corners, int count) const {
  Vertex rest[MOST_CORNERS];
  const auto cut = [&](Side side) {
    const auto beyond = [&](const Vertex& v) { return v.x * side.way.x + v.y * side.way.y - side.limit; };
    int kept = 0;
    for (int i = 0; i < count && kept + 2 <= MOST_CORNERS; ++i) {
      const Vertex &here = corners[i], &next = corners[(i + 1) % count];
      const float a = beyond(here), b = beyond(next);
      if (a <= 0) rest[kept++] = here;
      if ((a < 0 && b > 0) || (a > 0 && b < 0)) rest[kept++] = Mix(here, next, a / (a - b));
    }
    std::copy_n(rest, kept, corners);
    count = kept;
  };
  for (const Side side : {Side{{-1, 0}, -_least.x}, {{1, 0}, _most.x}, {{0, -1}, -_least.y}, {{0, 1}, _most.y}})
    cut(side);
  for (const Side side : _sides) cut(side);
  return count;
}

bool Painter::Sees(const Affine& world, Box area) const { return Frame(_toTarget * world, area).Seen(); }

/// The batch that something becomes a part of.
Painter::Batch& Painter::Join(const Texture::Spot& spot, bool covers) {
  auto& batches = _stream->Batches;
  if (!batches.empty()) {
    Batch& last = batches.back();
    const bool fits = last.texture == spot.Array && last.layer == spot.Layer && last.mask == _mask;
    if (fits && last.covers == covers) return last;
  }
  const auto start = uint32_t(_stream->Indices.Size());
  return batches.emplace_back(Batch{spot.Array, _mask, spot.Layer, covers, start, start});
}

/// Room for a convex shape, whose corners the caller writes.
Vertex* Painter::Room(const Texture::Spot& spot, bool covers, size_t corners) {
  Batch& batch = Join(spot, covers);
  const auto first = uint32_t(_stream->Vertices.Size());
  uint32_t* index = _stream->Indices.Add((corners - 2) * 3);
  for (uint32_t i = 2; i < corners; ++i) {
    *index++ = first;
    *index++ = first + i - 1;
    *index++ = first + i;
  }
  batch.end = uint32_t(_stream->Indices.Size());
  return _stream->Vertices.Add(corners);
}

/// A convex shape, as far as clips leave something of it.
void Painter::Add(const Texture::Spot& spot, const Vertex* corners, int count) {
  Vertex left[MOST_CORNERS];
  if (_clipped) {
    Vec2 least{corners[0].x, corners[0].y}, most = least;
    for (int i = 1; i < count; ++i) {
      least = {std::min(least.x, corners[i].x), std::min(least.y, corners[i].y)};
      most = {std::max(most.x, corners[i].x), std::max(most.y, corners[i].y)};
    }
    if (most.x <= _least.x || most.y <= _least.y || least.x >= _most.x || least.y >= _most.y) return;
    if (!_sides.empty() || least.x < _least.x || least.y < _least.y || most.x > _most.x || most.y > _most.y) {
      std::copy_n(corners, count, left);
      corners = left;
      count = Cut(left, count);
      if (count < 3) return;
    }
  }
  const Colour32 plus = corners[0].plus;
  std::copy_n(corners, count, Room(spot, plus.r | plus.g | plus.b, size_t(count)));
}

/// A whole rectangle in one shade, like nearly all that is seen: it takes no detours.
[[gnu::always_inline]] inline void Painter::Plain(const Texture::Spot& spot, Vec2 start, Vec2 across, Vec2 up,
                                                  Vec2 from, Vec2 to, Shade shade) {
  struct Bare {
    float x, y, u, v;
    uint64_t colours;  // as one number, else they are copied byte by byte
  };
  const bool covers = shade.Plus.r | shade.Plus.g | shade.Plus.b;
  shade.Plus.a = uint8_t(spot.Layer);
  const auto colours = std::bit_cast<uint64_t>(shade);
  Vertex* corner = Room(spot, covers, 4);
  const auto add = [&](Vec2 at, float u, float v) {
    *corner++ = std::bit_cast<Vertex>(Bare{at.x, at.y, u, v, colours});
  };
  add(start, from.x, from.y);
  add(start + across, to.x, from.y);
  add(start + across + up, to.x, to.y);
  add(start + up, from.x, to.y);
}

/// A convex shape that is given in fractions of the area, and of the part of the texture.
void Painter::Shape(Texture& texture, const Frame& frame, Box area, Box part, std::span<const Vec2> around,
                    const Shading& shading) {
  const Texture::Spot& spot = texture.OnCard();
  if (!spot.Array) return;
  const auto [start, across, up] = frame;
  const Vec2 picture = spot.At + part.Min() * spot.Scale, pictureSize = part.Size() * spot.Scale;
  const Vec2 least = around[0], most = around[2];
  const bool upright = around.size() == 4 && around[1].x == most.x && around[1].y == least.y && around[3].x == least.x;
  if (upright && shading.Even() && !_clipped) {
    const Vec2 size = most - least, from = picture + pictureSize * least;
    return Plain(spot, start + across * least.x + up * least.y, across * size.x, up * size.y, from,
                 from + pictureSize * size, shading.At({}));
  }
  Shade shade = shading.At(area.Min());
  shade.Plus.a = uint8_t(spot.Layer);
  const bool covers = shade.Plus.r | shade.Plus.g | shade.Plus.b;
  Vertex clipped[SpriteHull::MOST_CORNERS];
  Vertex* const corners = _clipped ? clipped : Room(spot, covers, around.size());
  for (size_t i = 0; i < around.size(); ++i) {
    const Vec2 place = around[i], at = start + across * place.x + up * place.y, pixel = picture + pictureSize * place;
    if (!shading.Even()) {
      shade = shading.At(area.Min() + area.Size() * place);
      shade.Plus.a = uint8_t(spot.Layer);
    }
    corners[i] = {at.x, at.y, pixel.x, pixel.y, shade.Times, shade.Plus};
  }
  if (_clipped) Add(spot, corners, int(around.size()));
}

void Painter::Quad(Texture& texture, const Affine& world, Box area, Box part, const Shading& shading) {
  const Frame frame(_toTarget * world, area);
  if (frame.Seen()) Shape(texture, frame, area, part, SpriteHull::WHOLE, shading);
}

void Painter::Quad(const Affine& world, Box area, const Shading& shading) {
  Quad(White(), world, area, {0.5f, 0.5f, 0, 0}, shading);
}

namespace {

/// One axis of a sprite that is drawn in pieces: where each begins and ends, in the area and in the picture.
struct Piece {
  float from, to, pictureFrom, pictureTo;
};

/// A whole number of pieces that fill a length, or pieces of their own length with a rest.
template <class F> void Lay(float from, float to, float length, Vec2 picture, bool whole, F piece) {
  if (to <= from || length <= 0) return;
  const float count = std::min((to - from) / length, float(MOST_TILES));
  const int pieces = whole ? std::max(1, int(std::lround(count))) : int(std::ceil(count - 1e-4f));
  const float step = whole ? (to - from) / float(pieces) : length;
  for (int i = 0; i < pieces; ++i) {
    const float start = from + step * float(i), end = i == pieces - 1 ? to : from + step * float(i + 1);
    piece(Piece{start, end, picture.x, picture.x + (picture.y - picture.x) * std::min(1.f, (end - start) / step)});
  }
}

}  // namespace

void Painter::Image(const Sprite& sprite, const Affine& world, Box area, const Fill& fill, const Shading& shading) {
  const Affine way = _toTarget * world;
  const Frame frame(way, area);
  if (!frame.Seen()) return;
  if (!sprite.Source) {
    sprite.Missing();
    return;
  }
  Texture& texture = *sprite.Source;
  const Vec2 whole = texture.Size();
  if (whole.x <= 0 || whole.y <= 0) return;
  const Vec2 pixel{1 / whole.x, 1 / whole.y};
  const Box picture{sprite.Pixels.x * pixel.x, sprite.Pixels.y * pixel.y, sprite.Pixels.w * pixel.x,
                    sprite.Pixels.h * pixel.y};
  const auto draw = [&](const Piece& x, const Piece& y) {
    const Box piece{x.from, y.from, x.to - x.from, y.to - y.from};
    Shape(texture, {way, piece}, piece,
          {x.pictureFrom, y.pictureFrom, x.pictureTo - x.pictureFrom, y.pictureTo - y.pictureFrom}, SpriteHull::WHOLE,
          shading);
  };

  switch (fill.How) {
    case Fill::Simple: {
      const float part = std::abs(frame.across.x * frame.up.y - frame.across.y * frame.up.x) / 4;  // of the target
      const auto around = sprite.Hull.Around(sprite, part * _view.Size.x * _view.Size.y);
      Shape(texture, frame, area, picture, around, shading);
      return;
    }
    case Fill::Partly: {
      const float amount = std::clamp(fill.Amount, 0.f, 1.f), rest = 1 - amount;
      const bool across = fill.Grows == Fill::Right || fill.Grows == Fill::Left;
      const Vec2 size = across ? Vec2{amount, 1} : Vec2{1, amount};
      const Vec2 start{fill.Grows == Fill::Left ? rest : 0, fill.Grows == Fill::Down ? rest : 0};
      const auto cut = [&](Box box) {
        return Box{box.x + box.w * start.x, box.y + box.h * start.y, box.w * size.x, box.h * size.y};
      };
      if (amount > 0) Shape(texture, {way, cut(area)}, cut(area), cut(picture), SpriteHull::WHOLE, shading);
      return;
    }
    case Fill::Tiled: {
      const Vec2 size = sprite.Size();
      const Vec2 across{picture.x, picture.x + picture.w}, up{picture.y, picture.y + picture.h};
      Lay(area.y, area.y + area.h, size.y, up, false, [&](const Piece& y) {
        Lay(area.x, area.x + area.w, size.x, across, false, [&](const Piece& x) { draw(x, y); });
      });
      return;
    }
    case Fill::Sliced: break;
  }

  // Three columns and three rows. Borders shrink together where there is no room for both.
  const auto slice = [&](float from, float length, float before, float after, float picture, float pixels, float all) {
    const float scale = std::min(1 / sprite.PerUnit, length / std::max(before + after, 1e-6f));
    const float a = from + before * scale, b = from + length - after * scale;
    const float start = picture / all, p = (picture + before) / all, q = (picture + pixels - after) / all;
    return std::array{Piece{from, a, start, p}, Piece{a, b, p, q},
                      Piece{b, from + length, q, (picture + pixels) / all}};
  };
  const Box& pixels = sprite.Pixels;
  const Margins& border = sprite.Border;
  const auto columns = slice(area.x, area.w, border.Left, border.Right, pixels.x, pixels.w, whole.x);
  const auto rows = slice(area.y, area.h, border.Bottom, border.Top, pixels.y, pixels.h, whole.y);
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      const Piece &x = columns[column], &y = rows[row];
      if (x.to <= x.from || y.to <= y.from) continue;
      if (!sprite.RepeatEdges || (row != 1 && column != 1)) {
        draw(x, y);
        continue;
      }
      const float width = (x.pictureTo - x.pictureFrom) * whole.x / sprite.PerUnit;
      const float height = (y.pictureTo - y.pictureFrom) * whole.y / sprite.PerUnit;
      if (row == 1 && column == 1) {
        if (border != Margins()) {
          draw(x, y);
          continue;
        }
        Lay(y.from, y.to, height, {y.pictureFrom, y.pictureTo}, true, [&](const Piece& up) {
          Lay(x.from, x.to, width, {x.pictureFrom, x.pictureTo}, true, [&](const Piece& across) { draw(across, up); });
        });
      } else if (column == 1) {
        Lay(x.from, x.to, width, {x.pictureFrom, x.pictureTo}, true, [&](const Piece& piece) { draw(piece, y); });
      } else {
        Lay(y.from, y.to, height, {y.pictureFrom, y.pictureTo}, true, [&](const Piece& piece) { draw(x, piece); });
      }
    }
  }
}

void Painter::Triangles(Texture* texture, const Affine& world, std::span<const Corner> corners,
                        std::span<const int> triangles) {
  const Texture::Spot& spot = (texture ? *texture : White()).OnCard();
  if (!spot.Array) return;
  const Affine way = _toTarget * world;
  const auto vertex = [&](const Corner& corner) {
    const Vec2 place = way(corner.Place);
    const Vec2 picture = spot.At + (texture ? corner.Picture : Vec2{0.5f, 0.5f}) * spot.Scale;
    Colour32 plus = corner.Shading.Plus;
    plus.a = uint8_t(spot.Layer);
    return Vertex{place.x, place.y, picture.x, picture.y, corner.Shading.Times, plus};
  };
  if (_clipped) {
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const Vertex triangle[]{vertex(corners[size_t(triangles[i])]), vertex(corners[size_t(triangles[i + 1])]),
                              vertex(corners[size_t(triangles[i + 2])])};
      Add(spot, triangle, 3);
    }
    return;
  }
  const bool covers = std::ranges::any_of(corners, [](const Corner& corner) {
    const auto [r, g, b, a] = corner.Shading.Plus;
    return r | g | b;
  });
  Batch& batch = Join(spot, covers);
  const auto first = uint32_t(_stream->Vertices.Size());
  std::ranges::transform(corners, _stream->Vertices.Add(corners.size()), vertex);
  const auto number = [&](int corner) { return first + uint32_t(corner); };
  std::ranges::transform(triangles, _stream->Indices.Add(triangles.size()), number);
  batch.end = uint32_t(_stream->Indices.Size());
}

}  // namespace Engine
