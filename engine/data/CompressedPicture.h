#pragma once
#include <memory>

#include "engine/data/Picture.h"

namespace Engine {

/// Alpha channel of a picture with 2 bits per pixel, for example to test whether a touch hits something visible.
class AlphaMask {
 public:
  enum Coverage : uint8_t { Nothing, Trace, Faint, Solid };  // alpha 0, up to 25, up to 127, more

  AlphaMask() = default;
  explicit AlphaMask(const Picture& picture);

  int Width() const { return _width; }
  int Height() const { return _height; }
  Coverage At(int x, int y) const { return Coverage(_bits[size_t(y) * Stride() + size_t(x) / 4] >> x % 4 * 2 & 3); }

 private:
  friend class CompressedPicture;
  size_t Stride() const { return (size_t(_width) + 3) / 4; }
  int _width = 0, _height = 0;
  std::vector<uint8_t> _bits;  // four pixels per byte
};

/// Picture with mip levels in ASTC blocks of 4 x 4 pixels, which most GPUs read directly. Equal blocks in a row are
/// stored once, so it takes about a twentieth of the memory of its pixels. Thread-safe.
class CompressedPicture {
 public:
  static constexpr int MAX_SIZE = 2048;  // maximum width and height in pixels
  static constexpr int BLOCK = 4;        // width and height of a block in pixels
  static constexpr size_t BYTES = 16;    // size of a block
  static constexpr int EDGE = 1;         // width of the border that repeats the outermost pixels, for smooth filtering
  static constexpr std::string_view FORMAT = "sheet1";  // start of each written picture, with the version

  /// Mip level. The first one is the picture itself; each further one has half the width and height.
  struct MipLevel {
    int Width, Height;  // in pixels
    int Columns, Rows;  // in blocks, with the border
    size_t From, Size;  // position and size in the packed data, in bytes
  };

  enum Effort { Quick, Careful };
  /// Throws if a side is longer than MAX_SIZE.
  explicit CompressedPicture(const Picture& picture, Effort effort = Quick);
  /// Reads a picture from the start of `file` and removes it from there. Null if it is damaged or has another format
  /// version.
  static std::shared_ptr<const CompressedPicture> Read(std::string_view& file);
  void Write(Bytes& to) const;

  int Width() const { return _mask._width; }
  int Height() const { return _mask._height; }
  const std::vector<MipLevel>& MipLevels() const { return _mipLevels; }  // empty for an empty picture
  const AlphaMask& Mask() const { return _mask; }
  /// Returns whether all pixels are fully opaque.
  bool IsOpaque() const;

  /// Decompresses the rows of blocks from `from` to before `to` into ASTC blocks.
  void Unpack(const MipLevel& level, int from, int to, uint8_t* blocks) const;
  /// Decompresses rows of blocks into pixels with premultiplied alpha.
  void Unpack(const MipLevel& level, int from, int to, Colour32* pixels) const;
  /// Returns the first mip level with straight alpha. Compression has changed its colours slightly.
  Picture Decompress() const;

  /// Frees the tables of the ASTC encoder until the next use.
  static void Trim();

 private:
  CompressedPicture() = default;
  static std::vector<MipLevel> PlanMipLevels(int width, int height);

  std::vector<MipLevel> _mipLevels;
  Bytes _packed;
  AlphaMask _mask;
};
using CompressedPictureRef = std::shared_ptr<const CompressedPicture>;

}  // namespace Engine
