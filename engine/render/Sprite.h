#pragma once
#include "engine/async/Event.h"
#include "engine/render/Texture.h"

namespace Engine {

/// A part of a texture, with the point that it is placed by.
struct Sprite {
  TextureRef Source;
  Box Pixels;            // from the lower left
  Vec2 Pivot{0.5f, 0.5f};  // a fraction of it
  float PerUnit = 100;   // pixels
  Margins Border;        // in pixels, for those drawn sliced
  bool RepeatEdges = false;  // sliced: edges are laid down a whole number of times instead of stretched
  std::string Name;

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
constexpr auto EnumNames(Fill::Kind) { return std::to_array<std::string_view>({"simple", "sliced", "tiled", "filled"}); }
constexpr auto EnumNames(Fill::Way) { return std::to_array<std::string_view>({"right", "up", "left", "down"}); }

/// Sprites by name, whose pictures lie in one sheet.
class Atlas {
 public:
  using Give = Callback<void(std::shared_ptr<Atlas>)>;

  std::string Name;

  /// Null if there is none of that name.
  SpriteRef Get(std::string_view name) const;
  const std::vector<SpriteRef>& All() const { return _sprites; }
  void Add(SpriteRef sprite) { _sprites.push_back(std::move(sprite)); }

  /// The files that the build makes: a list with a sheet for each density. Null, and a line in the log, if one is
  /// missing or damaged.
  static std::shared_ptr<Atlas> Load(const std::string& path);
  /// Sprites of atlases loaded from now on have so many pixels for a unit: 1 or 2.
  static void SetDensity(int density);

 private:
  std::vector<SpriteRef> _sprites;
};
using AtlasRef = std::shared_ptr<Atlas>;

}  // namespace Engine
