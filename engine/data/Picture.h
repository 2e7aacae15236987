#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Values.h"

namespace Engine {

/// Pixels in memory: straight alpha, the bottom row first. May be empty. All of it can be used on any thread.
struct Picture {
  static constexpr int MAX_SIZE = 8192;
  static constexpr uint64_t MAX_PIXELS = 32 << 20;  // of a file: a few packed bytes can claim any number

  int Width = 0, Height = 0;
  std::vector<Colour32> Pixels;

  Picture() = default;
  /// All pixels alike. Throws if it would be larger than the largest.
  Picture(int width, int height, Colour32 colour = {});

  Colour32& At(int x, int y) { return Pixels[size_t(y) * Width + x]; }
  const Colour32& At(int x, int y) const { return Pixels[size_t(y) * Width + x]; }
  bool Empty() const { return Pixels.empty(); }

  /// None if the file is damaged or too large. Every byte stays as it is, also colours that alpha hides.
  static std::optional<Picture> FromPng(std::string_view file);
  /// Nothing if the picture is empty.
  Bytes ToPng() const;

  /// What of this block lies in the picture.
  Picture Crop(int x, int y, int width, int height) const;
  /// Replaces what lies under the other picture; what would stand out is left away.
  void Paste(int x, int y, const Picture& other);

  /// Half as wide and high, rounded up. Each pixel is the mean of four, those that show more counting more.
  Picture Half() const;

  /// All in one, with a gap between them. The places come in the order given, as fractions of the whole.
  /// Throws if they need more than the limit in width or height.
  static Picture Pack(const std::vector<Picture>& pictures, int gap, int limit, std::vector<Box>* places);

  struct Frame {
    int X = 0, Y = 0, Width = 0, Height = 0;
  };
  /// Gives each frame its place in one picture, for those who draw there themselves. The result is as large as that
  /// must be. Throws like Pack.
  static Frame PackFrames(std::vector<Frame>& frames, int gap, int limit);
};

}  // namespace Engine
