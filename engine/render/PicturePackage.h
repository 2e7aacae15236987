#pragma once
#include "engine/data/CompressedPicture.h"

namespace Engine {

/// A picture prepared for display, compressed and without its pixels. Made by the build or on a loading thread.
class PicturePackage {
 public:
  using Effort = CompressedPicture::Effort;

  /// Atlases in bundles whose sheet is wider or higher than this many pixels are stored as one package for each sprite,
  /// so that the GPU holds only those in use.
  static constexpr int MAX_ATLAS = 1024;

  explicit PicturePackage(const Picture& picture, Effort effort = Effort::Quick);
  /// Reads a package from the front of `file` and removes it there. Returns null if it is damaged or has another
  /// version.
  static std::shared_ptr<const PicturePackage> Read(std::string_view& file);
  void Write(Bytes& to) const;
  /// Returns the ending for names of files with a package. Each version of the format has its own.
  static std::string Extension();
  /// Reads a whole file, which may be a package or a PNG. Returns null if it is neither.
  static std::shared_ptr<const PicturePackage> From(std::string_view file);

  int Width = 0, Height = 0;
  std::vector<CompressedPictureRef> Sheets;  // one, or several if a side is longer than CompressedPicture::MAX_SIZE
  std::optional<std::string> Text;           // embedded text, see Pixels::EmbeddedText()

  /// Part of a large picture, drawn separately; see Mosaic. Without pieces, the only sheet is the whole picture.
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
