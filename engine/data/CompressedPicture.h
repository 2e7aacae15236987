#pragma once
#include <memory>

#include "engine/data/Picture.h"

namespace Engine {

/// How much there is of each pixel, in two bits.
class AlphaMask {
 public:
  enum Cover : uint8_t { Nothing, Trace, Faint, Solid };  // an alpha of 0, to 25, to 127, and more

  AlphaMask() = default;
  explicit AlphaMask(const Picture& picture);

  int Width() const { return _width; }
  int Height() const { return _height; }
  Cover At(int x, int y) const { return Cover(_bits[size_t(y) * Stride() + size_t(x) / 4] >> x % 4 * 2 & 3); }

 private:
  friend class CompressedPicture;
  size_t Stride() const { return (size_t(_width) + 3) / 4; }
  int _width = 0, _height = 0;
  std::vector<uint8_t> _bits;  // four pixels each
};

/// A picture as it rests and travels: in blocks that graphics cards read as they are (ASTC, 4 x 4 pixels), together
/// with smaller copies. Where blocks are alike one stands for all, so it takes about a twentieth of its pixels. All of
/// it can be used on any thread.
class CompressedPicture {
 public:
  static constexpr int MAX_SIZE = 2048;  // pixels in width and height
  static constexpr int BLOCK = 4;        // pixels
  static constexpr size_t BYTES = 16;    // of a block
  static constexpr int EDGE = 1;         // pixels all around that repeat the border, for smooth filtering

  /// The picture, or a copy that is half as wide and high as the one before.
  struct MipLevel {
    int Width, Height;  // pixels
    int Columns, Rows;  // blocks, with the edge
    size_t From, Size;  // of the packed ones
  };

  enum Effort { Quick, Careful };
  /// Throws if it is too large.
  explicit CompressedPicture(const Picture& picture, Effort effort = Quick);
  /// Takes one away from the front of a file. Null if it is damaged or of another version.
  static std::shared_ptr<const CompressedPicture> Read(std::string_view& file);
  void Write(Bytes& to) const;

  int Width() const { return _mask._width; }
  int Height() const { return _mask._height; }
  const std::vector<MipLevel>& MipLevels() const { return _copies; }  // none of an empty picture
  const AlphaMask& Mask() const { return _mask; }
  /// Nothing shows through any of its pixels.
  bool IsOpaque() const;

  /// Some rows of blocks.
  void Unpack(const MipLevel& copy, int from, int to, uint8_t* blocks) const;
  /// Their pixels, with alpha multiplied in, row by row.
  void Unpack(const MipLevel& copy, int from, int to, Colour32* pixels) const;
  /// With straight alpha, nearly as it was.
  Picture Decompress() const;

  /// Frees what helps to pack and unpack, until there is something to do again.
  static void Trim();

 private:
  CompressedPicture() = default;
  static std::vector<MipLevel> Plan(int width, int height);

  std::vector<MipLevel> _copies;
  Bytes _packed;
  AlphaMask _mask;
};
using CompressedPictureRef = std::shared_ptr<const CompressedPicture>;

}  // namespace Engine
