#pragma once
// Reads and renders the drawings in assets/world.
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Picture.h"

namespace Content {

using Engine::Picture;

/// A position in a drawing, in its units. y points down.
struct Point {
  double X = 0, Y = 0;
};

/// A rectangle of a drawing to be rendered.
struct SvgRegion {
  std::string Svg;
  Point At;  // upper left corner
  double Width = 0, Height = 0;
  double Scale = 1;  // pixels per unit
};

/// Renders all regions together. Their sizes in pixels are rounded up.
std::vector<Picture> Draw(const std::vector<SvgRegion>& regions);

/// Colours to replace, such as "FFB9AC" by "FFF3B8".
using Colours = std::map<std::string, std::string>;

class Drawing {
 public:
  /// Throws if the file isn't a valid drawing.
  explicit Drawing(const std::string& file, const Colours& exchange = {});

  std::string Name;  // name of the file, without its extension
  Point At, Anchor, Back;
  double Width = 0, Height = 0;
  int I = 1, J = 1;  // size in cells, to the lower right and to the lower left
  std::set<std::string> Flags;
  std::vector<std::string> Band;  // colours of a sky: heights in percent, each followed by its colour

  using Which = std::function<bool(std::string_view id)>;
  /// Returns the top-level elements for which `which` returns true.
  std::string Svg(const Which& which = [](std::string_view) { return true; }) const;
  bool Has(std::string_view id) const;
  pugi::xml_node Root() const { return _document->child("svg"); }
  /// Returns SVG elements of this drawing with the styles and definitions that they need.
  std::string WithDefinitions(const std::string& body) const;

  /// Returns the whole drawing.
  SvgRegion Whole(double scale) const { return {Svg(), At, Width, Height, scale}; }
  /// Returns the whole drawing centred in a square of `pixels`. `air` is the margin, as a fraction of the drawing's
  /// size.
  SvgRegion Fitted(int pixels, double air = 0) const;

  static std::string TextOf(const pugi::xml_node& node);

 private:
  std::shared_ptr<pugi::xml_document> _document = std::make_shared<pugi::xml_document>();
  std::string _style;
};

/// Returns the bounding box of all visible pixels, from the lower left. Empty if there are none.
Picture::Frame VisibleArea(const Picture& picture);
Picture Mirrored(const Picture& picture);
/// Gives transparent pixels the colour of visible ones nearby, so that filtering leaves no fringe along soft edges.
void Bleed(Picture& picture);

}  // namespace Content
