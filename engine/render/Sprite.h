#pragma once
#include <array>
#include <span>

#include "engine/async/Event.h"
#include "engine/render/Texture.h"

namespace Engine {

struct RawAsset;
struct Sprite;

/// The visible part of a sprite: its transparent edges need not be drawn.
class SpriteHull {
 public:
  static constexpr size_t MAX_CORNERS = 8;

  /// Returns the hull, after measuring it again if the sprite's texture has changed.
  const SpriteHull& Of(const Sprite& sprite);

  /// Returns the rectangle around all visible pixels, for a sprite that covers `area`.
  Box In(const Box& area) const {
    return {area.x + area.w * _part.x, area.y + area.h * _part.y, area.w * _part.w, area.h * _part.h};
  }
  const Box& Pixels() const { return _pixels; }  // rectangle around all visible pixels, in the texture

  /// Convex outline without the transparent corners, in fractions of Pixels(). SavesPixels() returns whether drawing it
  /// is faster than drawing the rectangle, which covers `pixels` on the screen.
  std::span<const Vec2> Corners() const { return {_corners.data(), _count}; }
  bool SavesPixels(float pixels) const { return pixels * _empty >= MIN_SAVED_PIXELS; }

 private:
  // Transparent pixels that take as long to draw as the additional corners.
  static constexpr float MIN_SAVED_PIXELS = 1500;

  void Measure(const Sprite& sprite);
  int _updates = -1;
  Box _part, _pixels;
  float _empty = 0;  // fraction of the rectangle that lies outside of the outline
  size_t _count = 0;
  std::array<Vec2, MAX_CORNERS> _corners;
};

/// A part of a texture, with the pivot by which it is placed.
struct Sprite {
  TextureRef Source;
  Box Pixels;              // part of the texture, from the lower left
  Vec2 Pivot{0.5f, 0.5f};  // 0 to 1 across the sprite
  float PixelsPerUnit = 100;
  Margins Border;            // borders of a sliced sprite, in pixels
  bool RepeatEdges = false;  // for sliced sprites: edges are tiled a whole number of times instead of stretched
  std::string Name;
  Callback<void()> OnMissing;  // called when the sprite is to be drawn without a texture
  mutable SpriteHull Hull;

  /// Returns the size in units.
  Vec2 Size() const { return Pixels.Size() / PixelsPerUnit; }
  static std::shared_ptr<const Sprite> FromTexture(TextureRef texture, Vec2 pivot = {0.5f, 0.5f}, float perUnit = 100);
};
using SpriteRef = std::shared_ptr<const Sprite>;

inline const SpriteHull& SpriteHull::Of(const Sprite& sprite) {
  if (_updates != sprite.Source->Updates()) Measure(sprite);
  return *this;
}

/// Way in which a sprite fills a rectangle.
struct Fill {
  enum Kind { Simple, Sliced, Tiled, Filled } Mode = Simple;
  enum Way { Right, Up, Left, Down } Direction = Right;  // for filled sprites: direction in which `Amount` grows
  float Amount = 1;                                      // for filled sprites: the visible part, 0 to 1
};
constexpr auto EnumNames(Fill::Kind) {
  return std::to_array<std::string_view>({"simple", "sliced", "tiled", "filled"});
}
constexpr auto EnumNames(Fill::Way) { return std::to_array<std::string_view>({"right", "up", "left", "down"}); }

/// Sprites by name. The build writes a list of them, and for each density a file with their pictures:
///   {"view":640, "sprites":{"coin":{"size":[w,h], "pivot":[0.5,0.5],
///                                   "border":[top,right,bottom,left], "repeat":true}}}
/// Sizes and borders are in units. Screens up to `view` pixels high use the pictures at 1x, larger ones those at 2x,
/// which are loaded when the screen grows. A bundle has all sprites on one sheet, where "1x":[x,y,w,h] is the place of
/// each, in pixels from the lower left.
class Atlas {
 public:
  using Supply = Callback<void(std::shared_ptr<Atlas>)>;

  std::string Name;

  /// Returns null if there is no sprite of that name.
  SpriteRef Get(std::string_view name) const;
  const std::vector<std::shared_ptr<Sprite>>& All() const { return _sprites; }
  void Add(std::shared_ptr<Sprite> sprite) { _sprites.push_back(std::move(sprite)); }

  /// Loads an atlas for Resources, or from a bundle, whose manifest contains the list and whose file is the sheet.
  static std::function<std::shared_ptr<Atlas>()> Load(RawAsset raw);

  /// Loads the pictures at 2x for all atlases that need them since the screen has grown.
  static void Refine();
  /// If set, atlases that are loaded from now on use pictures at 1x on any screen, which takes less memory.
  static void SetLowMemory(bool on);

  /// Raised with the name of an atlas whose list says "late":true, and which has no pictures yet, when one of its
  /// sprites is first drawn. A listener may supply an atlas with the same sprites. Until then they draw nothing.
  static const Event<std::string, Supply>& Requested();

 private:
  friend struct AtlasList;
  void TakeOver(const Atlas& other);
  std::vector<std::shared_ptr<Sprite>> _sprites;
};
using AtlasRef = std::shared_ptr<Atlas>;

}  // namespace Engine
