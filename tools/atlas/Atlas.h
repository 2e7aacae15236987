#pragma once
// Turns SVG drawings into atlases: pictures, and a list that describes each sprite.
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Picture.h"

namespace Atlas {

/// Renders an SVG text in its own size times `scale`. Throws a runtime_error that begins with `name`.
Engine::Picture DrawSvg(const std::string& name, const std::string& svg, double scale = 1);

/// A drawing and the properties that its file defines. Errors are runtime_errors that name the file.
struct Sprite {
  explicit Sprite(const std::string& file);
  std::string File, Name;
  double Width = 0, Height = 0;       // in SVG units
  double PivotX = 0.5, PivotY = 0.5;  // 0 to 1, from the lower left
  std::vector<double> Border;         // top, right, bottom and left, in SVG units; empty if the sprite isn't sliced
  bool Repeat = false;

  /// Renders the drawing with `density` pixels per SVG unit, which is halved until the picture isn't too large.
  /// Transparent pixels get the colour beside them.
  Engine::Picture Draw(int density) const;
};

struct Options {
  std::vector<std::string> Files;
  std::string Target;      // path and name without the ends "@1x.pictures", "@2x.pictures" and ".json"
  double UnitsPerSvg = 1;  // size of an SVG unit in units of the game
  int View = 766;          // height of the screen in SVG units at the initial zoom
};

/// Writes a list of the sprites, and for each density a file with all pictures.
void Build(const Options& options);

/// Calls work(0) to work(count - 1) on all cores. Stops at the first exception and throws it.
void ParallelFor(size_t count, const std::function<void(size_t)>& work);

}  // namespace Atlas
