#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Values.h"

namespace Engine {

/// Image in memory: straight alpha, bottom row first. Different pictures can be used on different threads.
struct Picture {
  static constexpr int MAX_SIZE = 8192;
  // Limit for decoding, since a small file can contain a huge picture.
  static constexpr uint64_t MAX_PIXELS = 32 << 20;

  int Width = 0, Height = 0;
  std::vector<Colour32> Pixels;

  Picture() = default;
  /// Fills the picture with one colour. Throws if a side is longer than MAX_SIZE.
  Picture(int width, int height, Colour32 colour = {});

  Colour32& At(int x, int y) { return Pixels[size_t(y) * Width + x]; }
  const Colour32& At(int x, int y) const { return Pixels[size_t(y) * Width + x]; }
  bool Empty() const { return Pixels.empty(); }

  /// Decodes a PNG file. Null if it is damaged or too large. Keeps the colours of transparent pixels.
  static std::optional<Picture> FromPng(std::string_view file);
  /// Returns an empty string for an empty picture.
  Bytes ToPng() const;

  /// Returns a part of the picture, without what lies outside of it.
  Picture Crop(int x, int y, int width, int height) const;
  /// Copies `other` to this position, without blending. Leaves out what would lie outside.
  void Paste(int x, int y, const Picture& other);

  /// Returns the picture at half its width and height, rounded up. Transparent pixels count less in the averages.
  Picture Half() const;

  /// Packs pictures into a texture atlas with a gap between them. `places` gets their rectangles as fractions of the
  /// atlas. Throws if the atlas would be wider or higher than `limit`.
  static Picture Pack(const std::vector<Picture>& pictures, int gap, int limit, std::vector<Box>* places);

  struct Frame {
    int X = 0, Y = 0, Width = 0, Height = 0;
  };
  /// Like Pack(), but only sets the position of each frame, for callers that draw there themselves. Returns the size
  /// needed.
  static Frame PackFrames(std::vector<Frame>& frames, int gap, int limit);
};

}  // namespace Engine
