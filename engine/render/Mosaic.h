#pragma once
#include "engine/data/Picture.h"

namespace Engine {

/// A large picture with plain areas, in less room: what is empty is left out, and where many columns are alike a few
/// stand for all. Drawn piece by piece it looks the same, also from smaller copies of the sheet.
struct Mosaic {
  struct Piece {
    Box Place;   // in the whole picture
    Box Source;  // in the sheet; narrower if it stands for many columns
  };
  int Width = 0, Height = 0;
  Picture Sheet;
  std::vector<Piece> Pieces;

  static constexpr int COPIES = 2;  // that may be made of the sheet, each half as wide and high as the one before

  /// None if it would save little.
  static std::optional<Mosaic> Of(const Picture& picture);
};

}  // namespace Engine
