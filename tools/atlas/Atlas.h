#pragma once
// Atlases: what lies in a folder of SVG files as one picture for each density, with a list that says where.
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Atlas {

struct Order {
  std::vector<std::string> Files;
  std::string Target;      // path and name, to which "@1x.png", "@2x.png" and ".json" are added
  double UnitsPerSvg = 1;  // what one SVG unit measures in the game
  int View = 766;          // SVG units that the screen shows from top to bottom at the first zoom
};

/// Draws, packs and writes them. Throws a runtime_error that names the file.
void Build(const Order& order);

/// Runs work(0) to work(count - 1) on all cores. The first error ends it.
void Spread(size_t count, const std::function<void(size_t)>& work);

}  // namespace Atlas
