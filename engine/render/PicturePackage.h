#pragma once
#include "engine/data/CompressedPicture.h"

namespace Engine {

/// All that the game needs of a picture that it only shows. The build makes it, or the thread that loads the picture,
/// and the pixels end there.
class PicturePackage {
 public:
  using Effort = CompressedPicture::Effort;

  explicit PicturePackage(const Picture& picture, Effort effort = Effort::Quick);
  /// Takes one away from the front of a file. Null if it is damaged or of another version.
  static std::shared_ptr<const PicturePackage> Read(std::string_view& file);
  void Write(Bytes& to) const;
  /// Of a whole file, which may also be a PNG. Null if it is neither.
  static std::shared_ptr<const PicturePackage> From(std::string_view file);

  int Width = 0, Height = 0;
  std::vector<CompressedPictureRef> Sheets;  // one, unless the picture is larger than a card takes
  std::optional<std::string> Text;           // see Pixels

  /// A large picture is drawn from these, one by one; see Mosaic. None: the sheet is the picture.
  struct Piece {
    Box Place, Source;
    int Sheet = 0;
  };
  std::vector<Piece> Pieces;

 private:
  PicturePackage() = default;
};
using PicturePackageRef = std::shared_ptr<const PicturePackage>;

}  // namespace Engine
