#pragma once
// Sprite sheets of people and animals, made from drawings whose groups are body parts. The game assembles them again.
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Picture.h"
#include "game/core/records/TextureMetadata.h"

namespace Content {

/// A picture, and the position of each part in it.
struct Sheet {
  Engine::Picture Pixels;
  std::vector<Halvo::TextureCoordinate> Parts;
  std::vector<std::string> Flags;  // flags of clothes, such as "flg_remove_leg"
  // Joint of each layer, in units of the drawing, to the right and up from its anchor.
  std::map<std::string, Engine::Vec2> Joints;

  /// Returns the picture with the description embedded.
  Engine::Picture Whole() const;
  /// Returns Whole() as a PNG file.
  Engine::Bytes Png() const { return Whole().ToPng(); }
};

struct SheetOptions {
  std::string Name;     // for error messages
  std::string Drawing;  // SVG text
  double Scale = 1;     // pixels per unit
  /// Returns the joint of a layer, in units to the right and up from the drawing's anchor. Used for groups without
  /// "data-pivot".
  std::function<std::optional<Engine::Vec2>(std::string_view layer)> Joint;
  bool InOnePiece = false;  // parts keep their colours and aren't divided by their skin tags
};

/// Throws a runtime_error that names the drawing.
Sheet DrawSheet(const SheetOptions& order);

/// Draws clothes in the colours of "tones.json", by replacing the tones of pink.
class Tones {
 public:
  explicit Tones(const std::string& file);
  /// Returns the codes of all colours, such as "pk" and "yw".
  const std::vector<std::string>& Colours() const { return _colours; }
  std::string Change(std::string_view name, std::string drawing, const std::string& colour) const;

 private:
  std::vector<std::string> _colours;
  std::map<std::string, std::vector<std::string>> _tones;
  std::map<std::string, std::pair<double, double>, std::less<>> _shifts;  // offsets of patterns, by name and colour
};

}  // namespace Content
