#include "engine/render/Painter.h"

#include <bit>
#include <cstring>
#include <tuple>

#include "engine/render/Gpu.h"
#include "engine/render/TextureSource.h"

namespace Engine {
namespace {

using Vertex = Painter::Vertex;

constexpr int MAX_TILES = 400;   // maximum in each direction
constexpr int MAX_CORNERS = 64;  // maximum for a clipped polygon

/// Interpolates each byte.
uint32_t Mix(uint32_t one, uint32_t other, float t) {
  const auto mix = [t](uint8_t a, uint8_t b) { return uint8_t(float(a) + (float(b) - float(a)) * t + 0.5f); };
  const auto a = std::bit_cast<Colour32>(one), b = std::bit_cast<Colour32>(other);
  return std::bit_cast<uint32_t>(Colour32{mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)});
}
Vertex Mix(const Vertex& a, const Vertex& b, float t) {
  return {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t,    a.u + (b.u - a.u) * t,
          a.v + (b.v - a.v) * t, Mix(a.times, b.times, t), Mix(a.plus, b.plus, t)};
}

/// Returns the page as vertices store it.
uint32_t PageOf(const Texture::GpuRegion& spot) {
  return std::bit_cast<uint32_t>(Colour32{0, 0, 0, uint8_t(Gpu::Page(spot.Array, spot.Layer))});
}

/// White texture for areas in one colour. Exists until the program ends.
Texture& White() {
  static Texture& white = *new Texture(Picture(4, 4, {255, 255, 255, 255}), false);
  return white;
}

}  // namespace

void Painter::Begin(const View& view) {
  _view = view;
  _pixels = view.Size.x * view.Size.y / 4;
  _toTarget = ViewTransform{Vec2{2, 2} / view.Size, {-1, -1}} * view.ToPixels;
  if (_masks.empty()) _maskSize = std::max(_maskSize, int(std::ceil(std::max(view.Size.x, view.Size.y))));
  for (Mask& mask : _masks) mask.clip = nullptr;  // the masks of another camera differ
  SetClip(nullptr);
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

static bool IsShared(unsigned array) { return array && array <= Gpu::WHITE; }

void Painter::Finish() {
  constexpr size_t SHORT = 64 * 6;   // indices; shorter batches are merged
  constexpr float LARGE = 4 / 16.f;  // a sixteenth of the target, which is 2 wide and high
  auto& [vertices, indices, batches] = _streams[0];
  const std::span<const Vertex> corners = vertices;
  const std::span<const uint32_t> numbers = indices;
  const auto isLarge = [&](size_t from, size_t to) {
    float twice = 0;
    for (size_t i = from; i + 2 < to && twice < 2 * LARGE; i += 3) {
      const Vertex &a = corners[numbers[i]], &b = corners[numbers[i + 1]], &c = corners[numbers[i + 2]];
      twice += std::abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y));
    }
    return twice >= 2 * LARGE;
  };
  size_t kept = 0;
  for (size_t i = 0; i < batches.size(); ++i) {
    const Batch batch = batches[i];
    const size_t start = batch.first, end = i + 1 < batches.size() ? batches[i + 1].first : indices.Size();
    Batch* const last = kept ? &batches[kept - 1] : nullptr;
    const bool isShort = last && std::min(start - last->first, end - start) < SHORT;
    // Reading from several arrays takes longer for each pixel, so large areas aren't merged.
    const bool isMixed = last && last->texture != batch.texture;
    const bool mayMix = isMixed && end - start < SHORT && IsShared(batch.texture) && !isLarge(start, end) &&
                        (last->texture == Gpu::MIXED ||
                         (start - last->first < SHORT && IsShared(last->texture) && !isLarge(last->first, start)));
    if (isShort && last->mask == batch.mask && (!isMixed || mayMix)) {
      if (last->layer != batch.layer || isMixed) last->layer = -1;
      if (isMixed) last->texture = Gpu::MIXED;
      last->covers |= batch.covers;
    } else {
      batches[kept++] = batch;
    }
  }
  batches.resize(kept);
}

bool Painter::SameAs(const Painter& other) const {
  const auto same = []<class T>(std::span<const T> a, std::span<const T> b) {
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size_bytes()) == 0);
  };
  for (size_t i = 0; i < std::size(_streams); ++i) {
    const Stream &a = _streams[i], &b = other._streams[i];
    if (a.Batches != b.Batches || !same.operator()<Vertex>(a.Vertices, b.Vertices) ||
        !same.operator()<uint32_t>(a.Indices, b.Indices)) {
      return false;
    }
  }
  return std::ranges::equal(_masks, other._masks, [](const Mask& a, const Mask& b) {
    return a.x == b.x && a.y == b.y && a.shiftX == b.shiftX && a.shiftY == b.shiftY;
  });
}

void Painter::ClipTo(const ClipRegion* clip) {
  _clipMin = {-1, -1};
  _clipMax = {1, 1};
  _halfPlanes.clear();
  _clipped = clip != nullptr;
  _mask = -1;
  const ClipRegion* shaped = nullptr;  // innermost region with shapes
  for (const ClipRegion* one = clip; one; one = one->Outer) {
    IntersectClip(*one);
    if (!shaped && !one->Shapes.empty()) shaped = one;
  }
  if (shaped) _mask = MaskOf(*shaped);
}

void Painter::IntersectClip(const ClipRegion& clip) {
  const Affine transform = _toTarget * clip.World;
  const Vec2 one = transform(clip.Area.Min()), other = transform(clip.Area.Max());
  if ((transform.X.y == 0 && transform.Y.x == 0) || (transform.X.x == 0 && transform.Y.y == 0)) {
    _clipMin = {std::max(_clipMin.x, std::min(one.x, other.x)), std::max(_clipMin.y, std::min(one.y, other.y))};
    _clipMax = {std::min(_clipMax.x, std::max(one.x, other.x)), std::min(_clipMax.y, std::max(one.y, other.y))};
    return;
  }
  // For a rotated rectangle: half-planes along both axes, through opposite corners.
  for (const Vec2 axis : {transform.X, transform.Y}) {
    Vec2 aside{-axis.y, axis.x};
    const auto along = [&](Vec2 p) { return p.x * aside.x + p.y * aside.y; };
    if (along(one) > along(other)) aside = -aside;
    _halfPlanes.push_back({aside, along(other)});
    _halfPlanes.push_back({-aside, -along(one)});
  }
}

/// Returns the index of the region's mask, or -1 if there is no space or nothing is visible.
int Painter::MaskOf(const ClipRegion& clip) {
  const auto known = std::ranges::find(_masks, &clip, &Mask::clip);
  if (known != _masks.end()) return int(known - _masks.begin());

  const auto pixel = [&](Vec2 place) { return (place + Vec2{1, 1}) / 2 * _view.Size; };
  const Vec2 lower = pixel(_clipMin), upper = pixel(_clipMax);
  const int x = int(std::floor(lower.x)), y = int(std::floor(lower.y));
  const int width = int(std::ceil(upper.x)) - x, height = int(std::ceil(upper.y)) - y;
  if (width <= 0 || height <= 0) return -1;
  if (_maskX + width > _maskSize) {
    _maskX = 0;
    _maskY += std::exchange(_maskRow, 0);
  }
  if (width > _maskSize || _maskY + height > _maskSize) return -1;
  const Mask mask{&clip, _maskX, _maskY, _maskX - x, _maskY - y};
  _maskX += width;
  _maskRow = std::max(_maskRow, height);

  // The shapes are drawn like all sprites, but into the mask texture.
  const auto target = std::tuple(_toTarget, _clipMin, _clipMax, _clipped, _pixels);
  std::vector<HalfPlane> halfPlanes;
  halfPlanes.swap(_halfPlanes);
  const Vec2 shift{float(mask.shiftX), float(mask.shiftY)}, unit{2.f / float(_maskSize), 2.f / float(_maskSize)};
  _stream = &_streams[1];
  _pixels = float(_maskSize) * float(_maskSize) / 4;
  _toTarget = ViewTransform{unit, shift * unit - Vec2{1, 1}} * _view.ToPixels;
  _clipMin = Vec2{float(mask.x), float(mask.y)} * unit - Vec2{1, 1};
  _clipMax = _clipMin + Vec2{float(width), float(height)} * unit;
  _clipped = true;
  const auto channel = [](unsigned channels) {
    const auto byte = [&](unsigned bit) { return uint8_t(channels & bit ? 255 : 0); };
    ColourTransform shade;
    shade.Times = std::bit_cast<uint32_t>(Colour32{0, 0, 0, byte(8)});
    shade.Plus = std::bit_cast<uint32_t>(Colour32{byte(1), byte(2), byte(4), 0});
    return shade;
  };
  unsigned level = 1;
  for (const ClipRegion* one = &clip; one && level < 16; one = one->Outer) {
    for (auto& shape : one->Shapes) {
      if (shape.Image) Image(*shape.Image, shape.World, shape.Area, shape.Draw, channel(level));
    }
    if (!one->Shapes.empty()) level *= 2;
  }
  const Vec2 corner = _view.ToPixels.Inverse({float(x), float(y)});
  const Vec2 size = Vec2{float(width), float(height)} / _view.ToPixels.Scale;
  Quad({}, {corner.x, corner.y, size.x, size.y}, channel(15 & ~(level - 1)));  // fills the channels of unused levels
  _stream = &_streams[0];
  std::tie(_toTarget, _clipMin, _clipMax, _clipped, _pixels) = target;
  _halfPlanes.swap(halfPlanes);
  _masks.push_back(mask);
  return int(_masks.size()) - 1;
}

/// Clips a convex polygon in place. Returns its new number of corners.
int Painter::ClipPolygon(Vertex* corners, int count) const {
  Vertex rest[MAX_CORNERS];
  const auto cut = [&](HalfPlane side) {
    const auto beyond = [&](const Vertex& v) { return v.x * side.normal.x + v.y * side.normal.y - side.limit; };
    int kept = 0;
    for (int i = 0; i < count && kept + 2 <= MAX_CORNERS; ++i) {
      const Vertex &here = corners[i], &next = corners[(i + 1) % count];
      const float a = beyond(here), b = beyond(next);
      if (a <= 0) rest[kept++] = here;
      if ((a < 0 && b > 0) || (a > 0 && b < 0)) rest[kept++] = Mix(here, next, a / (a - b));
    }
    std::copy_n(rest, kept, corners);
    count = kept;
  };
  for (const HalfPlane side :
       {HalfPlane{{-1, 0}, -_clipMin.x}, {{1, 0}, _clipMax.x}, {{0, -1}, -_clipMin.y}, {{0, 1}, _clipMax.y}})
    cut(side);
  for (const HalfPlane side : _halfPlanes) cut(side);
  return count;
}

bool Painter::MeetsClip(const TargetArea& frame) const {
  const Vec2 lower = frame.Middle() - frame.Reach(), upper = frame.Middle() + frame.Reach();
  return upper.x > _clipMin.x && upper.y > _clipMin.y && lower.x < _clipMax.x && lower.y < _clipMax.y;
}

bool Painter::LiesInClip(const TargetArea& frame) const {
  const Vec2 lower = frame.Middle() - frame.Reach(), upper = frame.Middle() + frame.Reach();
  return _halfPlanes.empty() && lower.x >= _clipMin.x && lower.y >= _clipMin.y && upper.x <= _clipMax.x &&
         upper.y <= _clipMax.y;
}

bool Painter::HidesAll(const TargetArea& frame, const Box& area, const Shading& shading) const {
  const Vec2 middle = frame.Middle(), reach = frame.Reach(), lower = area.Min(), upper = area.Max();
  const bool fills = !_clipped && frame.across.y == 0 && frame.up.x == 0 && std::abs(middle.x) + 1 <= reach.x + 1e-4f &&
                     std::abs(middle.y) + 1 <= reach.y + 1e-4f;
  const auto covers = [&](Vec2 corner) { return shading.At(corner).Alpha() == 1; };
  return fills && covers(lower) && covers(upper) && covers({lower.x, upper.y}) && covers({upper.x, lower.y});
}

bool Painter::IsVisible(const Affine& world, const Box& area) const { return Shows({_toTarget * world, area}); }

/// Continues the last batch, or starts a new one if that has another texture, layer or mask.
inline void Painter::ContinueBatch(const Texture::GpuRegion& spot, bool covers) {
  const auto& batches = _stream->Batches;
  if (!batches.empty()) {
    const Batch& last = batches.back();
    if (last.texture == spot.Array && last.layer == spot.Layer && last.mask == _mask && last.covers == covers) return;
  }
  BeginBatch(spot, covers);
}

void Painter::BeginBatch(const Texture::GpuRegion& spot, bool covers) {
  _stream->Batches.push_back({spot.Array, _mask, spot.Layer, covers, uint32_t(_stream->Indices.Size())});
}

/// Adds a convex polygon, clipped if necessary.
void Painter::Add(const Texture::GpuRegion& spot, const Vertex* corners, int count) {
  Vertex left[MAX_CORNERS];
  if (_clipped) {
    Vec2 lower{corners[0].x, corners[0].y}, upper = lower;
    for (int i = 1; i < count; ++i) {
      lower = {std::min(lower.x, corners[i].x), std::min(lower.y, corners[i].y)};
      upper = {std::max(upper.x, corners[i].x), std::max(upper.y, corners[i].y)};
    }
    if (upper.x <= _clipMin.x || upper.y <= _clipMin.y || lower.x >= _clipMax.x || lower.y >= _clipMax.y) return;
    if (!_halfPlanes.empty() || lower.x < _clipMin.x || lower.y < _clipMin.y || upper.x > _clipMax.x ||
        upper.y > _clipMax.y) {
      std::copy_n(corners, count, left);
      corners = left;
      count = ClipPolygon(left, count);
      if (count < 3) return;
    }
  }
  const bool covers = std::any_of(corners, corners + count, [&](auto& corner) { return corner.plus != PageOf(spot); });
  ContinueBatch(spot, covers);
  const auto first = uint32_t(_stream->Vertices.Size());
  std::copy_n(corners, count, _stream->Vertices.Add(size_t(count)));
  uint32_t* index = _stream->Indices.Add(size_t(count - 2) * 3);
  for (uint32_t i = 2; i < uint32_t(count); ++i) {
    for (const uint32_t corner : {0u, i - 1, i}) *index++ = first + corner;
  }
}

/// Adds a rectangle that isn't clipped, with `pixels` of a texture. Nearly everything is drawn by this function, so it
/// is optimised.
[[gnu::always_inline]] inline void Painter::AddUnclipped(const Texture::GpuRegion& spot, const TargetArea& frame,
                                                         const Box& pixels, ColourTransform shade) {
  ContinueBatch(spot, shade.Plus);
  const auto first = uint32_t(_stream->Vertices.Size());
  uint32_t* const index = _stream->Indices.Add(6);
  index[0] = index[3] = first;
  index[1] = first + 1;
  index[2] = index[4] = first + 2;
  index[5] = first + 3;

  // Position on the target and in the texture, for calculations with both at once.
  typedef float Place __attribute__((vector_size(16), aligned(4)));
  struct Corner {
    Place at;
    uint32_t times, plus;
  };
  const Vec2 picture = spot.Origin + pixels.Min() * spot.TexelSize, size = pixels.Size() * spot.TexelSize;
  const Place start{frame.start.x, frame.start.y, picture.x, picture.y};
  const Place across{frame.across.x, frame.across.y, size.x, 0}, up{frame.up.x, frame.up.y, 0, size.y};
  Vertex* vertex = _stream->Vertices.Add(4);
  const auto add = [&](Place at) {
    *vertex++ = std::bit_cast<Vertex>(Corner{at, shade.Times, shade.Plus | PageOf(spot)});
  };
  add(start);
  add(start + across);
  add(start + across + up);
  add(start + up);
}

/// Adds a rectangle, clipped if necessary, with a colour for each corner.
void Painter::AddRectangle(const Texture::GpuRegion& spot, const TargetArea& frame, const Box& area, const Box& pixels,
                           const Shading& shading) {
  if (shading.IsUniform() && ShowsAll(frame)) return AddUnclipped(spot, frame, pixels, shading.At({}));
  constexpr Vec2 CORNERS[]{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  AddPolygon(spot, frame, area, pixels, CORNERS, shading);
}

/// Adds a convex polygon whose corners are given in fractions of the area.
void Painter::AddPolygon(const Texture::GpuRegion& spot, const TargetArea& frame, const Box& area, const Box& pixels,
                         std::span<const Vec2> around, const Shading& shading) {
  Vertex corners[SpriteHull::MAX_CORNERS];
  for (size_t i = 0; i < around.size(); ++i) {
    const Vec2 at = frame.start + frame.across * around[i].x + frame.up * around[i].y;
    const Vec2 picture = spot.Origin + (pixels.Min() + pixels.Size() * around[i]) * spot.TexelSize;
    const ColourTransform shade = shading.At(area.Min() + area.Size() * around[i]);
    corners[i] = {at.x, at.y, picture.x, picture.y, shade.Times, shade.Plus | PageOf(spot)};
  }
  Add(spot, corners, int(around.size()));
}

void Painter::DrawQuad(Texture& texture, const Affine& world, const Box& area, const Box& part,
                       const Shading& shading) {
  const TargetArea frame(_toTarget * world, area);
  if (!Shows(frame)) return;
  const Texture::GpuRegion& spot = texture.EnsureUploaded();
  if (spot.Array) AddRectangle(spot, frame, area, part, shading);
}

void Painter::Quad(const Affine& world, const Box& area, const Shading& shading) {
  if (HidesAll({_toTarget * world, area}, area, shading)) Clear();
  DrawQuad(White(), world, area, {2, 2, 0, 0}, shading);
}

namespace {

/// One axis of a sprite's piece: where it starts and ends in the area, and in the picture's pixels.
struct Piece {
  float from, to, pictureFrom, pictureTo;
};

/// Divides a length into a whole number of equal pieces, or into pieces of `length` and a shorter last one.
template <class F> void Tile(float from, float to, float length, Vec2 picture, bool whole, F piece) {
  if (to <= from || length <= 0) return;
  const float count = std::min((to - from) / length, float(MAX_TILES));
  const int pieces = whole ? std::max(1, int(std::lround(count))) : int(std::ceil(count - 1e-4f));
  const float step = whole ? (to - from) / float(pieces) : length;
  for (int i = 0; i < pieces; ++i) {
    const float start = from + step * float(i), end = i == pieces - 1 ? to : from + step * float(i + 1);
    piece(Piece{start, end, picture.x, picture.x + (picture.y - picture.x) * std::min(1.f, (end - start) / step)});
  }
}

/// Returns the three columns or rows of a sliced sprite. If there is no space for both borders, both shrink.
std::array<Piece, 3> Slice(float from, float length, float before, float after, float perUnit, float picture,
                           float pixels) {
  const float scale = std::min(1 / perUnit, length / std::max(before + after, 1e-6f));
  const float a = from + before * scale, b = from + length - after * scale;
  const float p = picture + before, q = picture + pixels - after;
  return {{{from, a, picture, p}, {a, b, p, q}, {b, from + length, q, picture + pixels}}};
}

/// Calls `give` for each piece of a sliced, tiled or filled sprite, with its place in the area and in the picture's
/// pixels.
template <class F> void ForEachPiece(const Sprite& sprite, Box area, const Fill& fill, F give) {
  const Box& pixels = sprite.Pixels;
  const auto draw = [&](const Piece& x, const Piece& y) {
    give(Box{x.from, y.from, x.to - x.from, y.to - y.from},
         Box{x.pictureFrom, y.pictureFrom, x.pictureTo - x.pictureFrom, y.pictureTo - y.pictureFrom});
  };
  if (fill.Mode == Fill::Filled) {
    const float amount = std::clamp(fill.Amount, 0.f, 1.f), rest = 1 - amount;
    const bool across = fill.Direction == Fill::Right || fill.Direction == Fill::Left;
    const Vec2 size = across ? Vec2{amount, 1} : Vec2{1, amount};
    const Vec2 start{fill.Direction == Fill::Left ? rest : 0, fill.Direction == Fill::Down ? rest : 0};
    const auto cut = [&](Box box) {
      return Box{box.x + box.w * start.x, box.y + box.h * start.y, box.w * size.x, box.h * size.y};
    };
    if (amount > 0) give(cut(area), cut(pixels));
    return;
  }
  if (fill.Mode == Fill::Tiled) {
    const Vec2 size = sprite.Size(), across{pixels.x, pixels.x + pixels.w}, up{pixels.y, pixels.y + pixels.h};
    Tile(area.y, area.y + area.h, size.y, up, false, [&](const Piece& y) {
      Tile(area.x, area.x + area.w, size.x, across, false, [&](const Piece& x) { draw(x, y); });
    });
    return;
  }

  // Without borders above and below, both ends grow with the height, to keep their shape. The same holds for upright
  // sprites. Tiled edges have a size of their own.
  const Margins& border = sprite.Border;
  const bool hasSides = border.Left + border.Right > 0 || sprite.RepeatEdges;
  const bool hasEnds = border.Bottom + border.Top > 0 || sprite.RepeatEdges;
  const float acrossUnit = hasEnds || area.h <= 0 ? sprite.PixelsPerUnit : pixels.h / area.h;
  const float upUnit = hasSides || area.w <= 0 ? sprite.PixelsPerUnit : pixels.w / area.w;
  const auto columns = Slice(area.x, area.w, border.Left, border.Right, acrossUnit, pixels.x, pixels.w);
  const auto rows = Slice(area.y, area.h, border.Bottom, border.Top, upUnit, pixels.y, pixels.h);
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      const Piece &x = columns[column], &y = rows[row];
      if (x.to <= x.from || y.to <= y.from) continue;
      if (!sprite.RepeatEdges || (row != 1 && column != 1)) {
        draw(x, y);
        continue;
      }
      const float width = (x.pictureTo - x.pictureFrom) / sprite.PixelsPerUnit;
      const float height = (y.pictureTo - y.pictureFrom) / sprite.PixelsPerUnit;
      if (row == 1 && column == 1) {
        if (border != Margins()) {
          draw(x, y);
          continue;
        }
        Tile(y.from, y.to, height, {y.pictureFrom, y.pictureTo}, true, [&](const Piece& up) {
          Tile(x.from, x.to, width, {x.pictureFrom, x.pictureTo}, true, [&](const Piece& across) { draw(across, up); });
        });
      } else if (column == 1) {
        Tile(x.from, x.to, width, {x.pictureFrom, x.pictureTo}, true, [&](const Piece& piece) { draw(piece, y); });
      } else {
        Tile(y.from, y.to, height, {y.pictureFrom, y.pictureTo}, true, [&](const Piece& piece) { draw(x, piece); });
      }
    }
  }
}

}  // namespace

/// Returns where the sprite's texture lies on the GPU, or an empty region if it can't be drawn now.
const Texture::GpuRegion& Painter::Find(const Sprite& sprite, const Affine& world, const Box& area) const {
  if (sprite.Source) return sprite.Source->EnsureUploaded();
  if (IsVisible(world, area)) sprite.OnMissing();
  static constexpr Texture::GpuRegion NOWHERE;
  return NOWHERE;
}

/// Draws a large picture piece by piece.
void Painter::DrawPieces(CompressedTextureSource& texture, const Affine& world, const Box& area,
                         ColourTransform shade) {
  const Affine transform = _toTarget * world;
  const TargetArea whole(transform, area);
  if (!Shows(whole)) return;
  const PicturePackage& package = texture.Package();
  const Vec2 pixels{float(package.Width), float(package.Height)}, unit = area.Size() / pixels;
  const float minification = pixels.x * pixels.y / (whole.Size() * _pixels);
  const Texture::GpuRegion* spot = nullptr;
  int last = -1;
  for (auto& [place, source, sheet] : package.Pieces) {
    const Vec2 from = area.Min() + place.Min() * unit, size = place.Size() * unit;
    const Box part{from.x, from.y, size.x, size.y};
    const TargetArea frame(transform, part);
    if (!Shows(frame)) continue;
    if (std::exchange(last, sheet) != sheet) spot = &texture.EnsureUploaded(size_t(sheet), minification);
    if (spot->Array) AddRectangle(*spot, frame, part, source, shade);
  }
}

void Painter::DrawSprite(const Sprite& sprite, const Affine& world, const Box& area, ColourTransform shade) {
  if (!sprite.Source) return void(Find(sprite, world, area));
  if (sprite.Source->Width() > CompressedPicture::MAX_SIZE || sprite.Source->Height() > CompressedPicture::MAX_SIZE) {
    TextureSource* const content = sprite.Source->Source();
    if (content && sprite.Pixels.Size() == sprite.Source->Size()) {
      return DrawPieces(static_cast<CompressedTextureSource&>(*content), world, area, shade);
    }
  }
  const SpriteHull& hull = sprite.Hull.Of(sprite);
  const Box part = hull.In(area);
  const TargetArea frame(_toTarget * world, part);
  if (!Shows(frame)) return;
  const float pixels = frame.Size() * _pixels, own = hull.Pixels().w * hull.Pixels().h;
  const Texture::GpuRegion& spot = sprite.Source->EnsureUploaded(own / pixels);
  if (!spot.Array) return;
  if (HidesAll(frame, part, shade) && IsOpaque(*sprite.Source)) Clear();
  if (hull.SavesPixels(pixels)) {
    AddPolygon(spot, frame, part, hull.Pixels(), hull.Corners(), shade);
  } else if (ShowsAll(frame)) {
    AddUnclipped(spot, frame, hull.Pixels(), shade);
  } else {
    AddRectangle(spot, frame, part, hull.Pixels(), shade);
  }
}

void Painter::Image(const Sprite& sprite, const Affine& world, const Box& area, const Fill& fill,
                    const Shading& shading) {
  if (fill.Mode == Fill::Simple && shading.IsUniform()) return DrawSprite(sprite, world, area, shading.At({}));
  const Affine transform = _toTarget * world;
  if (!Shows({transform, area})) return;
  const Texture::GpuRegion& spot = Find(sprite, world, area);
  if (!spot.Array) return;
  if (fill.Mode != Fill::Filled && HidesAll({transform, area}, area, shading) && IsOpaque(*sprite.Source)) Clear();
  const auto draw = [&](const Box& piece, const Box& pixels) {
    AddRectangle(spot, {transform, piece}, piece, pixels, shading);
  };
  if (fill.Mode == Fill::Simple) draw(area, sprite.Pixels);
  else ForEachPiece(sprite, area, fill, draw);
}

void Painter::DrawTriangles(Texture* texture, const Affine& world, std::span<const Corner> corners,
                            std::span<const int> triangles) {
  const Texture::GpuRegion& spot = (texture ? *texture : White()).EnsureUploaded();
  if (!spot.Array) return;
  const Affine transform = _toTarget * world;
  const Vec2 scale = texture ? texture->Size() * spot.TexelSize : Vec2();
  const Vec2 start = texture ? spot.Origin : spot.Origin + spot.TexelSize * 2;
  const auto vertex = [&](const Corner& corner) {
    const Vec2 place = transform(corner.Position), picture = start + corner.TexCoord * scale;
    return Vertex{place.x, place.y, picture.x, picture.y, corner.Shading.Times, corner.Shading.Plus | PageOf(spot)};
  };
  if (_clipped) {
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const Vertex triangle[]{vertex(corners[size_t(triangles[i])]), vertex(corners[size_t(triangles[i + 1])]),
                              vertex(corners[size_t(triangles[i + 2])])};
      Add(spot, triangle, 3);
    }
    return;
  }
  ContinueBatch(spot, std::ranges::any_of(corners, [](const Corner& corner) { return corner.Shading.Plus != 0; }));
  const auto first = uint32_t(_stream->Vertices.Size());
  std::ranges::transform(corners, _stream->Vertices.Add(corners.size()), vertex);
  const auto number = [&](int corner) { return first + uint32_t(corner); };
  std::ranges::transform(triangles, _stream->Indices.Add(triangles.size()), number);
}

}  // namespace Engine
