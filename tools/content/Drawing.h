#pragma once
// The drawings of assets/world, taken apart and drawn.
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Picture.h"

namespace Content {

using Engine::Picture;

/// A place in a drawing, in its units, downwards.
struct Point {
  double X = 0, Y = 0;
};

/// A part of the plane of a drawing, and what is drawn there.
struct Cut {
  std::string Svg;
  Point At;  // its upper left corner
  double Width = 0, Height = 0;
  double Scale = 1;  // pixels a unit
};

/// All of them, in one go. Their sizes in pixels are rounded up.
std::vector<Picture> Draw(const std::vector<Cut>& cuts);

/// Colours to exchange for others: "FFB9AC" for "FFF3B8".
using Colours = std::map<std::string, std::string>;

class Drawing {
 public:
  /// Throws if it is none.
  explicit Drawing(const std::string& file, const Colours& exchange = {});

  std::string Name;  // of the file, without its end
  Point At, Anchor, Back;
  double Width = 0, Height = 0;
  int I = 1, J = 1;  // the cells that it stands on, down right and down left
  std::set<std::string> Flags;
  std::vector<std::string> Band;  // of a sky: heights in percent, each with its colour

  using Which = std::function<bool(std::string_view id)>;
  /// What lies at the top and is chosen.
  std::string Svg(const Which& which = [](std::string_view) { return true; }) const;
  bool Has(std::string_view id) const;
  pugi::xml_node Root() const { return _document->child("svg"); }
  /// A piece of it as it is drawn there, with all that it needs.
  std::string Dressed(const std::string& body) const;

  /// All of it.
  Cut Whole(double scale) const { return {Svg(), At, Width, Height, scale}; }
  /// All of it in the middle of a square of so many pixels. The air around it is a part of its own size.
  Cut Fitted(int pixels, double air = 0) const;

  static std::string TextOf(const pugi::xml_node& node);

 private:
  std::shared_ptr<pugi::xml_document> _document = std::make_shared<pugi::xml_document>();
  std::string _style;
};

/// What shows of a picture, from its lower left corner. Empty if nothing does.
Picture::Frame Shown(const Picture& picture);
Picture Mirrored(const Picture& picture);
/// Gives transparent pixels near visible ones their colour, so that soft edges have no fringe when they are filtered.
void Bleed(Picture& picture);

}  // namespace Content
