#pragma once
#include <span>

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

namespace Engine {

class Node;
class CompressedTextureSource;

/// What is painted within it shows only there: in a rectangle, which cuts sharply and costs nothing, or where pictures
/// cover something, with their soft edges. It must live until the frame is drawn.
struct ClipRegion {
  const ClipRegion* Outer = nullptr;
  Affine World;  // from the plane that the area lies in
  Box Area;

  struct Shape {
    SpriteRef Image;
    Fill Draw;
    Affine World;
    Box Area;
  };
  std::vector<Shape> Shapes;  // none: the whole rectangle. Several: inside any of them
};

/// How a picture's colours turn out at each place: everywhere alike, or as a function of the place in its plane says.
/// Lives as long as the call that it is handed to.
class Shading {
 public:
  Shading(ColourTransform everywhere) : _shade(everywhere) {}
  Shading(Colour tint) : _shade(tint) {}
  template <class F>
  requires std::is_invocable_r_v<ColourTransform, const F&, Vec2>
  Shading(const F& at)
      : _at([](const void* at, Vec2 place) { return ColourTransform((*static_cast<const F*>(at))(place)); }),
        _with(&at) {}

  bool IsUniform() const { return !_at; }
  ColourTransform At(Vec2 place) const { return _at ? _at(_with, place) : _shade; }

 private:
  ColourTransform _shade;
  ColourTransform (*_at)(const void*, Vec2) = nullptr;
  const void* _with = nullptr;
};

/// Keeps its room from frame to frame, and leaves what it makes room for to be written.
template <class T> class ReusableBuffer {
 public:
  T* Add(size_t count) {
    if (_size + count > _room) Grow(count);
    return _all.get() + std::exchange(_size, _size + count);
  }
  void Clear() { _size = 0; }
  operator std::span<const T>() const { return {_all.get(), _size}; }
  size_t Size() const { return _size; }

 private:
  void Grow(size_t count) {
    _room = std::max(_room * 2, _size + count + 64);
    auto all = std::make_unique_for_overwrite<T[]>(_room);
    std::copy_n(_all.get(), _size, all.get());
    _all = std::move(all);
  }
  std::unique_ptr<T[]> _all;
  size_t _size = 0, _room = 0;
};

/// How a camera sees the plane of the world: it scales and moves, but does not turn.
struct ViewTransform {
  Vec2 Scale{1, 1}, Offset;  // where the origin goes

  Vec2 operator()(Vec2 p) const { return Offset + p * Scale; }
  ViewTransform operator*(const ViewTransform& inner) const { return {Scale * inner.Scale, (*this)(inner.Offset)}; }
  Affine operator*(const Affine& inner) const { return {inner.X * Scale, inner.Y * Scale, (*this)(inner.Origin)}; }
  Vec2 Inverse(Vec2 p) const { return (p - Offset) / Scale; }
};

/// Collects what one camera sees in a frame, back to front. Whoever paints hands over places in its own plane, with the
/// way from there to the world.
class Painter {
 public:
  /// What is painted on.
  struct View {
    ViewTransform ToPixels;      // from the world; pixels count from the lower left
    Vec2 Size;                   // in pixels
    const Node* Only = nullptr;  // what lies outside of this subtree is not wanted
  };
  const View& GetView() const { return _view; }
  /// Whether something of this area can be seen at all.
  bool IsVisible(const Affine& world, const Box& area) const;

  /// What follows shows only there; null: everywhere. Each renderer starts without one.
  void SetClip(const ClipRegion* clip) {
    if (clip || _clipped) ClipTo(clip);
  }

  /// A part of the texture, given in pixels of it, over an area.
  void DrawQuad(Texture& texture, const Affine& world, const Box& area, const Box& part, const Shading& shading);
  /// An area in one colour.
  void Quad(const Affine& world, const Box& area, const Shading& shading);
  /// A sprite that fills an area.
  void DrawSprite(const Sprite& sprite, const Affine& world, const Box& area, ColourTransform shade);
  void Image(const Sprite& sprite, const Affine& world, const Box& area, const Fill& fill, const Shading& shading);

  struct Corner {
    Vec2 Position;  // in the plane
    Vec2 TexCoord;  // in fractions of the texture
    ColourTransform Shading;
  };
  /// Any triangles, three numbers of corners each. Without a texture only the colours show.
  void DrawTriangles(Texture* texture, const Affine& world, std::span<const Corner> corners,
                     std::span<const int> triangles);

  // ---- for those who run the frame

  struct Vertex {
    float x, y;  // -1 to 1
    float u, v;
    uint32_t times, plus;  // of a shade. The layer stands in place of the alpha of `plus`
  };
  /// What can be drawn in one go.
  struct Batch {
    unsigned texture;  // an array on the card
    int mask;          // the place among the masks, or -1
    int layer;         // of the array, or -1 if several are used
    bool covers;       // some shades add a colour
    uint32_t first;    // of its indices, which end where the next batch begins
    bool operator==(const Batch&) const = default;
  };
  /// Ends the painting. Short batches are joined, since each costs time; long ones stay apart, since a card is faster
  /// the less it has to look after.
  void Finish();
  struct Stream {
    ReusableBuffer<Vertex> Vertices;
    ReusableBuffer<uint32_t> Indices;
    std::vector<Batch> Batches;
  };
  /// Clips in the shape of pictures. They are drawn into one picture of their own, each level in a channel, and show
  /// what they cover when their channels are multiplied.
  struct Mask {
    const ClipRegion* clip;
    int x, y;            // where it lies there
    int shiftX, shiftY;  // from the target to there
  };
  int MaskSize() const { return _maskSize; }  // of that picture

  void Begin(const View& view);
  void Clear();
  /// Whether this paints the same picture, if the textures have not changed.
  bool SameAs(const Painter& other) const;
  const Stream& Output() const { return _streams[0]; }
  std::span<const Vertex> Vertices() const { return Output().Vertices; }
  const Stream& MaskOutput() const { return _streams[1]; }
  const std::vector<Mask>& Masks() const { return _masks; }

 private:
  /// Inside lies what has no greater distance along a way than the limit.
  struct Side {
    Vec2 way;
    float limit;
  };
  /// A rectangle on the target.
  struct Frame {
    Vec2 start, across, up;
    Frame(const Affine& way, const Box& area) : start(way(area.Min())), across(way.X * area.w), up(way.Y * area.h) {}
    float Size() const { return std::abs(across.x * up.y - across.y * up.x); }
    // The middle of the box around it, and how far that reaches from there.
    Vec2 Middle() const { return start + (across + up) * 0.5f; }
    Vec2 Reach() const { return Vec2{std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)} * 0.5f; }
    bool MeetsTarget() const {
      const Vec2 middle = Middle(), reach = Reach();
      return std::abs(middle.x) <= 1 + reach.x && std::abs(middle.y) <= 1 + reach.y;
    }
  };
  /// Whether something of it can be seen.
  bool Shows(const Frame& frame) const { return frame.MeetsTarget() && (!_clipped || MeetsClip(frame)); }
  /// Whether no clip takes anything from it.
  bool ShowsAll(const Frame& frame) const { return !_clipped || LiesInClip(frame); }
  /// Whether what is painted in it without gaps leaves nothing to see of all before, which then needs no drawing.
  bool HidesAll(const Frame& frame, const Box& area, const Shading& shading) const;
  bool MeetsClip(const Frame& frame) const;
  bool LiesInClip(const Frame& frame) const;
  const Texture::GpuRegion& Find(const Sprite& sprite, const Affine& world, const Box& area) const;
  void Pieces(CompressedTextureSource& still, const Affine& world, const Box& area, ColourTransform shade);
  void Write(const Texture::GpuRegion& spot, const Frame& frame, const Box& pixels, ColourTransform shade);
  void Rectangle(const Texture::GpuRegion& spot, const Frame& frame, const Box& area, const Box& pixels,
                 const Shading& shading);
  void Shape(const Texture::GpuRegion& spot, const Frame& frame, const Box& area, const Box& pixels,
             std::span<const Vec2> around, const Shading& shading);
  void Add(const Texture::GpuRegion& spot, const Vertex* corners, int count);
  void Join(const Texture::GpuRegion& spot, bool covers);
  void Divide(const Texture::GpuRegion& spot, bool covers);
  int Cut(Vertex* corners, int count) const;
  void ClipTo(const ClipRegion* clip);
  void CutAlong(const ClipRegion& clip);
  int MaskOf(const ClipRegion& clip);

  View _view;
  ViewTransform _toTarget;  // where both axes run from -1 to 1
  float _pixels = 0;        // on an area of 1 there
  // What shows of all that is painted now: the part of the target in a box, on one side of some lines, and in a mask.
  Vec2 _least{-1, -1}, _most{1, 1};
  std::vector<Side> _sides;
  bool _clipped = false;
  int _mask = -1;

  Stream _streams[2];  // for the target, and for masks
  Stream* _stream = &_streams[0];
  std::vector<Mask> _masks;
  int _maskX = 0, _maskY = 0, _maskRow = 0;  // where there is room for the next one
  int _maskSize = 2048;
};

}  // namespace Engine
