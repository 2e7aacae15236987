#pragma once
#include <span>

#include "engine/async/Event.h"
#include "engine/render/Texture.h"

namespace Engine {

struct RawAsset;
struct Sprite;

/// A convex shape around all that a sprite shows. Drawing it instead of the rectangle saves the empty corners.
class SpriteHull {
 public:
  static constexpr size_t MOST_CORNERS = 8;
  static constexpr std::array<Vec2, 4> WHOLE{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

  /// In fractions of the sprite. A rectangle where so few pixels on the screen leave little to save.
  std::span<const Vec2> Around(const Sprite& sprite, float pixels);

 private:
  void Measure(const Sprite& sprite);
  int _updates = -1, _count = 0;
  float _saved = 0;  // the part of the rectangle that lies outside
  std::array<Vec2, 4> _rectangle = WHOLE;
  std::array<Vec2, MOST_CORNERS> _corners;
};

/// A part of a texture, with the point that it is placed by.
struct Sprite {
  TextureRef Source;
  Box Pixels;                // from the lower left
  Vec2 Pivot{0.5f, 0.5f};    // a fraction of it
  float PerUnit = 100;       // pixels
  Margins Border;            // in pixels, for those drawn sliced
  bool RepeatEdges = false;  // sliced: edges are laid down a whole number of times instead of stretched
  std::string Name;
  Callback<void()> Missing;  // called when it is to be drawn and has no texture
  mutable SpriteHull Hull;

  /// In units.
  Vec2 Size() const { return Pixels.Size() / PerUnit; }
  static std::shared_ptr<const Sprite> Whole(TextureRef texture, Vec2 pivot = {0.5f, 0.5f}, float perUnit = 100);
};
using SpriteRef = std::shared_ptr<const Sprite>;

/// How a sprite fills a rectangle.
struct Fill {
  enum Kind { Simple, Sliced, Tiled, Partly } How = Simple;
  enum Way { Right, Up, Left, Down } Grows = Right;  // drawn partly: the way it grows
  float Amount = 1;                                  // drawn partly: how much of it shows
};
constexpr auto EnumNames(Fill::Kind) {
  return std::to_array<std::string_view>({"simple", "sliced", "tiled", "filled"});
}
constexpr auto EnumNames(Fill::Way) { return std::to_array<std::string_view>({"right", "up", "left", "down"}); }

/// Sprites by name, whose pictures lie in one sheet. The build makes them, as a list and a sheet for each density:
///   {"view":320, "sprites":{"coin":{"1x":[x,y,w,h], "2x":[x,y,w,h], "size":[w,h], "pivot":[0.5,0.5],
///                                   "border":[top,right,bottom,left], "repeat":true}}}
/// Boxes are in pixels from the lower left, sizes and borders in units. The screen's height, compared with the `view`
/// in units, decides which sheet is loaded. When the screen grows, the finer one follows.
class Atlas {
 public:
  using Give = Callback<void(std::shared_ptr<Atlas>)>;

  std::string Name;

  /// Null if there is none of that name.
  SpriteRef Get(std::string_view name) const;
  const std::vector<std::shared_ptr<Sprite>>& All() const { return _sprites; }
  void Add(std::shared_ptr<Sprite> sprite) { _sprites.push_back(std::move(sprite)); }

  /// For Resources and bundles, where the manifest's entry is the list and the file a sheet at 1x.
  static std::function<std::shared_ptr<Atlas>()> Load(RawAsset raw);

  /// For a screen that has grown.
  static void Refine();

  /// A list with "late":true has no sheets of its own. When one of its sprites is first drawn, this is raised with the
  /// atlas's name, and somebody may give one whose sprites they become. Until then they draw nothing.
  static const Event<std::string, Give>& Wanted();

 private:
  friend struct AtlasList;
  void TakeOver(const Atlas& other);
  std::vector<std::shared_ptr<Sprite>> _sprites;
};
using AtlasRef = std::shared_ptr<Atlas>;

}  // namespace Engine
