#pragma once
#include <array>
#include <span>

#include "engine/async/Event.h"
#include "engine/render/Texture.h"

namespace Engine {

struct RawAsset;
struct Sprite;

/// What a sprite shows. Its empty edges need not be drawn.
class SpriteHull {
 public:
  static constexpr size_t MAX_CORNERS = 8;

  /// Up to date with the sprite's picture.
  const SpriteHull& Of(const Sprite& sprite);

  /// The rectangle around all that shows, in the area that the whole sprite covers.
  Box In(const Box& area) const {
    return {area.x + area.w * _part.x, area.y + area.h * _part.y, area.w * _part.w, area.h * _part.h};
  }
  const Box& Pixels() const { return _pixels; }  // of that rectangle, in the texture

  /// A convex shape that spares the empty corners too, in fractions of that rectangle. It is not worth it where the
  /// rectangle covers few pixels on the screen.
  std::span<const Vec2> Corners() const { return {_corners.data(), _count}; }
  bool Spares(float pixels) const { return pixels * _empty >= WORTH_IT; }

 private:
  static constexpr float WORTH_IT = 1500;  // pixels, for which a card could as well draw more corners

  void Measure(const Sprite& sprite);
  int _updates = -1;
  Box _part, _pixels;
  float _empty = 0;  // the part of the rectangle that lies outside
  size_t _count = 0;
  std::array<Vec2, MAX_CORNERS> _corners;
};

/// A part of a texture, with the point that it is placed by.
struct Sprite {
  TextureRef Source;
  Box Pixels;                 // from the lower left
  Vec2 Pivot{0.5f, 0.5f};     // a fraction of it
  float PixelsPerUnit = 100;  // pixels
  Margins Border;             // in pixels, for those drawn sliced
  bool RepeatEdges = false;   // sliced: edges are laid down a whole number of times instead of stretched
  std::string Name;
  Callback<void()> OnMissing;  // called when it is to be drawn and has no texture
  mutable SpriteHull Hull;

  /// In units.
  Vec2 Size() const { return Pixels.Size() / PixelsPerUnit; }
  static std::shared_ptr<const Sprite> FromTexture(TextureRef texture, Vec2 pivot = {0.5f, 0.5f}, float perUnit = 100);
};
using SpriteRef = std::shared_ptr<const Sprite>;

inline const SpriteHull& SpriteHull::Of(const Sprite& sprite) {
  if (_updates != sprite.Source->Updates()) Measure(sprite);
  return *this;
}

/// How a sprite fills a rectangle.
struct Fill {
  enum Kind { Simple, Sliced, Tiled, Filled } Mode = Simple;
  enum Way { Right, Up, Left, Down } Direction = Right;  // drawn partly: the way it grows
  float Amount = 1;                                      // drawn partly: how much of it shows
};
constexpr auto EnumNames(Fill::Kind) {
  return std::to_array<std::string_view>({"simple", "sliced", "tiled", "filled"});
}
constexpr auto EnumNames(Fill::Way) { return std::to_array<std::string_view>({"right", "up", "left", "down"}); }

/// Sprites by name. The build makes them, as a list and a file with their pictures for each density:
///   {"view":640, "sprites":{"coin":{"size":[w,h], "pivot":[0.5,0.5],
///                                   "border":[top,right,bottom,left], "repeat":true}}}
/// Sizes and borders are in units. The pictures at 1x are right for screens that are up to `view` pixels high, those at
/// 2x for larger ones. When the screen grows, the finer ones follow. A bundle has all on one sheet, and each sprite
/// says in "1x":[x,y,w,h] where it lies there, in pixels from the lower left.
class Atlas {
 public:
  using Supply = Callback<void(std::shared_ptr<Atlas>)>;

  std::string Name;

  /// Null if there is none of that name.
  SpriteRef Get(std::string_view name) const;
  const std::vector<std::shared_ptr<Sprite>>& All() const { return _sprites; }
  void Add(std::shared_ptr<Sprite> sprite) { _sprites.push_back(std::move(sprite)); }

  /// For Resources and bundles, where the manifest's entry is the list and the file the sheet.
  static std::function<std::shared_ptr<Atlas>()> Load(RawAsset raw);

  /// For a screen that has grown.
  static void Refine();
  /// Where memory is scarce: what is loaded from now on has its pictures at 1x, however large the screen.
  static void SetLowMemory(bool on);

  /// A list with "late":true has no pictures of its own. When one of its sprites is first drawn, this is raised with
  /// the atlas's name, and somebody may give one whose sprites they become. Until then they draw nothing.
  static const Event<std::string, Supply>& Requested();

 private:
  friend struct AtlasList;
  void TakeOver(const Atlas& other);
  std::vector<std::shared_ptr<Sprite>> _sprites;
};
using AtlasRef = std::shared_ptr<Atlas>;

}  // namespace Engine
