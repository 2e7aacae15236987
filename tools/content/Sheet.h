#pragma once
// Drawings whose groups are parts of a person or an animal, as sheets that the game puts them together from.
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Picture.h"
#include "game/core/records/TextureMetadata.h"

namespace Content {

/// One picture, and where on it each part lies.
struct Sheet {
  Engine::Picture Pixels;
  std::vector<Halvo::TextureCoordinate> Parts;
  std::vector<std::string> Flags;              // of what is worn: "flg_remove_leg"
  std::map<std::string, Engine::Vec2> Joints;  // of the layers, in units of the drawing from its anchor, upwards

  /// The picture, which carries the description.
  Engine::Picture Whole() const;
  /// The same as a file.
  Engine::Bytes Png() const { return Whole().ToPng(); }
};

struct SheetOrder {
  std::string Name;     // for whoever reads what is wrong
  std::string Drawing;  // SVG
  double Scale = 1;     // pixels of one unit
  /// Where the joint of a layer is: from the drawing's anchor, in units to the right and up. For groups that don't say
  /// it themselves.
  std::function<std::optional<Engine::Vec2>(std::string_view layer)> Joint;
  bool InOnePiece = false;  // parts keep their colours, whatever they are tagged with
};

/// Throws a runtime_error that names the drawing.
Sheet DrawSheet(const SheetOrder& order);

/// A drawing in another of the colours of "tones.json": the tones of pink are exchanged.
class Tones {
 public:
  explicit Tones(const std::string& file);
  /// "pk", "yw"...
  const std::vector<std::string>& Colours() const { return _colours; }
  std::string Change(std::string_view name, std::string drawing, const std::string& colour) const;

 private:
  std::vector<std::string> _colours;
  std::map<std::string, std::vector<std::string>> _tones;
  std::map<std::string, std::pair<double, double>, std::less<>> _shifts;  // by name and colour
};

}  // namespace Content
