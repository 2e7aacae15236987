#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Picture.h"

namespace Engine {

class TextureSource;
class Texture;
using TextureRef = std::shared_ptr<Texture>;

/// A picture that can be drawn. It is uploaded to the GPU when it is first drawn, or earlier if there is time.
///
/// Small textures share pages, so that many of them can be drawn with one draw call. Main thread only.
class Texture {
 public:
  std::string Name;

  Texture();
  explicit Texture(Picture picture, bool keepPixels = true);
  Texture(int width, int height, std::unique_ptr<TextureSource> source);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  static TextureRef From(Picture picture, bool keepPixels = true) { return Prepare(std::move(picture), keepPixels)(); }
  /// Prepares a texture on any thread. The returned function creates it on the main thread.
  static std::function<TextureRef()> Prepare(Picture picture, bool keepPixels = true);

  int Width() const { return _width; }
  int Height() const { return _height; }
  Vec2 Size() const { return {float(_width), float(_height)}; }
  /// Returns how often its pixels have changed.
  int Updates() const { return _updates; }

  /// Replaces the picture, whatever its size.
  void Set(const Picture& picture);
  /// Replaces a part. Pixels beyond the edges are ignored.
  void Put(int x, int y, const Picture& part);
  /// Returns the pixels if they are kept in memory, otherwise an empty picture.
  const Picture& Pixels() const { return _pixels; }
  /// Returns the pixels, unpacked if only a compressed picture is kept.
  Picture Read() const;
  /// Frees the pixels. Whoever still draws the texture draws nothing.
  void Destroy();

  /// Position of a texture in the GPU's texture arrays.
  struct GpuRegion {
    unsigned Array = 0;  // 0: the texture isn't uploaded
    int Layer = 0, X = 0, Y = 0;
    Vec2 Origin, TexelSize;  // corner of the texture, and size of a pixel, as texture coordinates
  };
  /// Returns whether its upload isn't finished. Drawing a large texture before that delays the frame.
  bool IsUploading() const;
  /// Uploads what has changed. Returns an empty region if there is nothing to draw, or no GPU.
  const GpuRegion& EnsureUploaded();
  /// `minification`: texture pixels per pixel of the screen. From MAX_MINIFICATION on, returns a smaller copy of the
  /// texture, so that filtering skips no pixels.
  const GpuRegion& EnsureUploaded(float minification);
  static constexpr float MAX_MINIFICATION = 4;  // below that, filtering skips no pixels

  /// Returns what supplies the pixels, or null if the texture keeps them itself.
  TextureSource* Source() const { return _source.get(); }

  /// Uploads waiting textures until the time is up.
  static void UploadSome(double seconds);

 private:
  void KeepPixels();
  void Shrink();
  void FreeRegion();
  void Changed();
  void Upload();

  Picture _pixels;  // empty if a TextureSource supplies them
  std::unique_ptr<TextureSource> _source;
  int _width = 0, _height = 0, _updates = 0;
  GpuRegion _region;
  std::unique_ptr<Texture> _smaller;  // copy of half the width and height
  float _scale = 1;                   // width of an original pixel, if this texture is a smaller copy
  int _smallerUpdates = -1;           // value of `_updates` when `_smaller` was made
  unsigned _context = 0;              // Gpu::ContextId() of the last upload
  struct Area {
    int x = 0, y = 0, right = 0, top = 0;
  } _changed;  // changed since the last upload
};

}  // namespace Engine
