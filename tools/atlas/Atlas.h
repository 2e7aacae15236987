#pragma once
// Drawings in SVG as the game wants them: pictures, and lists that tell how each is placed.
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Picture.h"

namespace Atlas {

/// An SVG text as large as it says, or magnified. Throws a runtime_error that begins with the name.
Engine::Picture DrawSvg(const std::string& name, const std::string& svg, double scale = 1);

/// A drawing, and what its file says of how it is shown. Whatever throws a runtime_error names the file.
struct Sprite {
  explicit Sprite(const std::string& file);
  std::string File, Name;
  double Width = 0, Height = 0;       // in SVG units
  double PivotX = 0.5, PivotY = 0.5;  // fractions of them, from the lower left
  std::vector<double> Border;         // top, right, bottom and left, in SVG units; none if it isn't cut into nine
  bool Repeat = false;

  /// With so many pixels an SVG unit, or half of them as often as it would become too large. What is transparent has
  /// the colour next to it.
  Engine::Picture Draw(int density) const;
};

struct Order {
  std::vector<std::string> Files;
  std::string Target;      // path and name, to which "@1x.pictures", "@2x.pictures" and ".json" are added
  double UnitsPerSvg = 1;  // what one SVG unit measures in the game
  int View = 766;          // SVG units that the screen shows from top to bottom at the first zoom
};

/// Writes a list of the sprites and, for each density, a file with their pictures one after the other.
void Build(const Order& order);

/// Runs work(0) to work(count - 1) on all cores. The first error ends it.
void Spread(size_t count, const std::function<void(size_t)>& work);

}  // namespace Atlas
