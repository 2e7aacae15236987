#pragma once
#include <span>

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

namespace Engine {

class Node;
class CompressedTextureSource;

/// Limits drawing to a rectangle, or to the shapes of sprites with their soft edges. Rectangles cost nothing. Must
/// exist until the frame is drawn.
struct ClipRegion {
  const ClipRegion* Outer = nullptr;
  Affine World;  // from the plane of `Area` to the world
  Box Area;

  struct Shape {
    SpriteRef Image;
    Fill Draw;
    Affine World;
    Box Area;
  };
  std::vector<Shape> Shapes;  // none: the whole rectangle; several: the union of their opaque parts
};

/// Tint of a picture: uniform, or a function of the position in the picture's coordinates. Keeps only a reference to
/// the function, so use this class only for arguments.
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

/// Array that keeps its memory when cleared and leaves new elements uninitialised.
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

/// Scale and offset from the world to the screen. Cameras don't rotate.
struct ViewTransform {
  Vec2 Scale{1, 1}, Offset;  // `Offset`: where the world's origin is on the screen

  Vec2 operator()(Vec2 p) const { return Offset + p * Scale; }
  ViewTransform operator*(const ViewTransform& inner) const { return {Scale * inner.Scale, (*this)(inner.Offset)}; }
  Affine operator*(const Affine& inner) const { return {inner.X * Scale, inner.Y * Scale, (*this)(inner.Origin)}; }
  Vec2 Inverse(Vec2 p) const { return (p - Offset) / Scale; }
};

/// Collects what one camera sees in a frame, back to front. Each area has coordinates of its own, and a transform from
/// them to the world.
class Painter {
 public:
  /// Target and transform of the current camera.
  struct View {
    ViewTransform ToPixels;      // from the world to pixels, which count from the lower left
    Vec2 Size;                   // in pixels
    const Node* Only = nullptr;  // if set, only this node and its descendants are drawn
  };
  const View& GetView() const { return _view; }
  /// Returns whether any part of the area can be seen.
  bool IsVisible(const Affine& world, const Box& area) const;

  /// Limits what is drawn from now on; null removes the limit. Each renderer starts without one.
  void SetClip(const ClipRegion* clip) {
    if (clip || _clipped) ClipTo(clip);
  }

  /// Draws `part` of a texture, in its pixels, over an area.
  void DrawQuad(Texture& texture, const Affine& world, const Box& area, const Box& part, const Shading& shading);
  /// Fills an area with a colour.
  void Quad(const Affine& world, const Box& area, const Shading& shading);
  /// Draws a sprite over an area.
  void DrawSprite(const Sprite& sprite, const Affine& world, const Box& area, ColourTransform shade);
  void Image(const Sprite& sprite, const Affine& world, const Box& area, const Fill& fill, const Shading& shading);

  struct Corner {
    Vec2 Position;  // in the plane that `world` transforms
    Vec2 TexCoord;  // 0 to 1 across the texture
    ColourTransform Shading;
  };
  /// Draws triangles, each given by three indices into `corners`. Without a texture, they only have colours.
  void DrawTriangles(Texture* texture, const Affine& world, std::span<const Corner> corners,
                     std::span<const int> triangles);

  // ---- For the frame loop and Gpu

  struct Vertex {
    float x, y;  // -1 to 1
    float u, v;
    uint32_t times, plus;  // those of a ColourTransform; the alpha byte of `plus` holds the page, see Gpu::Page()
  };
  /// Triangles for one draw call.
  struct Batch {
    unsigned texture;  // number of the texture array
    int mask;          // index into Masks(), or -1
    int layer;         // layer of the array, or -1 if several are used
    bool covers;       // whether any vertex adds a colour
    uint32_t first;    // first index of the batch, which ends where the next one begins
    bool operator==(const Batch&) const = default;
  };
  /// Ends the frame. Merges short batches, since each draw call takes time. Long ones stay separate, since simple
  /// shaders are faster.
  void Finish();
  struct Stream {
    ReusableBuffer<Vertex> Vertices;
    ReusableBuffer<uint32_t> Indices;
    std::vector<Batch> Batches;
  };
  /// Place of a clip region with shapes in the mask texture. Each level of nested regions is drawn into a channel of
  /// its own, and the product of all channels decides what is visible.
  struct Mask {
    const ClipRegion* clip;
    int x, y;            // position in the mask texture
    int shiftX, shiftY;  // from the target to the mask texture
  };
  int MaskSize() const { return _maskSize; }  // width and height of the mask texture

  void Begin(const View& view);
  void Clear();
  /// Returns whether both painters draw the same picture, provided that no texture has changed.
  bool SameAs(const Painter& other) const;
  const Stream& Output() const { return _streams[0]; }
  std::span<const Vertex> Vertices() const { return Output().Vertices; }
  const Stream& MaskOutput() const { return _streams[1]; }
  const std::vector<Mask>& Masks() const { return _masks; }

 private:
  /// All points whose product with `normal` is at most `limit`.
  struct HalfPlane {
    Vec2 normal;
    float limit;
  };
  /// An area on the target, as a parallelogram.
  struct TargetArea {
    Vec2 start, across, up;
    TargetArea(const Affine& transform, const Box& area)
        : start(transform(area.Min())), across(transform.X * area.w), up(transform.Y * area.h) {}
    float Size() const { return std::abs(across.x * up.y - across.y * up.x); }
    // Centre of its bounding box, and half the box's size.
    Vec2 Middle() const { return start + (across + up) * 0.5f; }
    Vec2 Reach() const { return Vec2{std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)} * 0.5f; }
    bool MeetsTarget() const {
      const Vec2 middle = Middle(), reach = Reach();
      return std::abs(middle.x) <= 1 + reach.x && std::abs(middle.y) <= 1 + reach.y;
    }
  };
  /// Returns whether any part of the area can be seen.
  bool Shows(const TargetArea& frame) const { return frame.MeetsTarget() && (!_clipped || MeetsClip(frame)); }
  /// Returns whether no part of the area is clipped.
  bool ShowsAll(const TargetArea& frame) const { return !_clipped || LiesInClip(frame); }
  /// Returns whether an opaque picture in this area would hide all that was drawn before, which is then dropped.
  bool HidesAll(const TargetArea& frame, const Box& area, const Shading& shading) const;
  bool MeetsClip(const TargetArea& frame) const;
  bool LiesInClip(const TargetArea& frame) const;
  const Texture::GpuRegion& Find(const Sprite& sprite, const Affine& world, const Box& area) const;
  void DrawPieces(CompressedTextureSource& texture, const Affine& world, const Box& area, ColourTransform shade);
  void AddUnclipped(const Texture::GpuRegion& spot, const TargetArea& frame, const Box& pixels, ColourTransform shade);
  void AddRectangle(const Texture::GpuRegion& spot, const TargetArea& frame, const Box& area, const Box& pixels,
                    const Shading& shading);
  void AddPolygon(const Texture::GpuRegion& spot, const TargetArea& frame, const Box& area, const Box& pixels,
                  std::span<const Vec2> around, const Shading& shading);
  void Add(const Texture::GpuRegion& spot, const Vertex* corners, int count);
  void ContinueBatch(const Texture::GpuRegion& spot, bool covers);
  void BeginBatch(const Texture::GpuRegion& spot, bool covers);
  int ClipPolygon(Vertex* corners, int count) const;
  void ClipTo(const ClipRegion* clip);
  void IntersectClip(const ClipRegion& clip);
  int MaskOf(const ClipRegion& clip);

  View _view;
  ViewTransform _toTarget;  // from the world to the target, where both axes run from -1 to 1
  float _pixels = 0;        // pixels per unit of area on the target
  // Clip area for new content: a box on the target, further limited by half-planes and a mask.
  Vec2 _clipMin{-1, -1}, _clipMax{1, 1};
  std::vector<HalfPlane> _halfPlanes;
  bool _clipped = false;
  int _mask = -1;

  Stream _streams[2];  // for the target and for the mask texture
  Stream* _stream = &_streams[0];
  std::vector<Mask> _masks;
  int _maskX = 0, _maskY = 0, _maskRow = 0;  // next free position in the mask texture
  int _maskSize = 2048;
};

}  // namespace Engine
