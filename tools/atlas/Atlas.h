#pragma once
// Atlases: what lies in a folder of SVG files as one picture for each density, with a list that says where.
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Atlas {

struct Pixel {
  uint8_t Red = 0, Green = 0, Blue = 0, Alpha = 0;
};

struct Picture {  // top row first
  int Width = 0, Height = 0;
  std::vector<Pixel> Pixels;

  Picture() = default;
  Picture(int width, int height) : Width(width), Height(height), Pixels(size_t(width) * size_t(height)) {}
  Pixel& At(int x, int y) { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }
  const Pixel& At(int x, int y) const { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }
};

/// An SVG text as large as it says, or magnified. Throws a runtime_error that begins with the name.
Picture DrawSvg(const std::string& name, const std::string& svg, double scale = 1);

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
