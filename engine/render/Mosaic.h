#pragma once
#include "engine/data/Picture.h"

namespace Engine {

/// A large picture of mostly plain areas, in little room: what is empty is left out, and where many columns are alike
/// one stands for all. Drawn piece by piece it looks the same to the last bit.
struct Mosaic {
  struct Piece {
    Box Place;   // in the whole picture
    Box Source;  // in the sheet; one pixel wide if this column stands for all
  };
  int Width = 0, Height = 0;
  Picture Sheet;
  std::vector<Piece> Pieces;

  /// None if it would save little.
  static std::optional<Mosaic> Of(const Picture& picture);
  /// The picture again. The sheet may have been put elsewhere.
  Picture Whole(const Picture& sheet) const;
};

}  // namespace Engine
