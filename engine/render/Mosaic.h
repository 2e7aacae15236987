#pragma once
#include "engine/data/Picture.h"

namespace Engine {

/// A large picture in less memory: transparent areas are left out, and runs of equal columns are stored once. Its
/// pieces, drawn one by one, look like the whole picture, also if they are taken from smaller copies of the sheet.
struct Mosaic {
  struct Piece {
    Box Place;   // position in the whole picture
    Box Source;  // position in the sheet; narrower than `Place` for a run of equal columns
  };
  int Width = 0, Height = 0;
  Picture Sheet;
  std::vector<Piece> Pieces;

  // Number of smaller copies that can be made of the sheet, each half the size of the one before.
  static constexpr int COPIES = 2;

  static Mosaic Of(const Picture& picture);
};

}  // namespace Engine
