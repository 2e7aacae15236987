#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Picture.h"

namespace Engine {

class TextureSource;
class Texture;
using TextureRef = std::shared_ptr<Texture>;

/// A picture that can be drawn. It reaches the card when it is first drawn, or earlier when there is time.
///
/// Small ones share pages, so that what shows many of them is still drawn in one go. Main thread only.
class Texture {
 public:
  enum class Filter { Linear, Point };
  enum class Wrap { Clamp, Repeat };

  std::string Name;

  Texture();
  explicit Texture(Picture picture, bool keepPixels = true);
  Texture(int width, int height, std::unique_ptr<TextureSource> content);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  static TextureRef From(Picture picture, bool keepPixels = true) { return Prepare(std::move(picture), keepPixels)(); }
  /// Does what can be done on any thread. What it returns is for the main thread.
  static std::function<TextureRef()> Prepare(Picture picture, bool keepPixels = true);

  int Width() const { return _width; }
  int Height() const { return _height; }
  Vec2 Size() const { return {float(_width), float(_height)}; }
  /// How often it has got new pixels.
  int Updates() const { return _updates; }

  /// Takes over the picture, whatever its size.
  void Set(const Picture& picture);
  /// Replaces a part. What would stand out is left away.
  void Put(int x, int y, const Picture& part);
  /// The pixels if they are in memory, else nothing.
  const Picture& Pixels() const { return _pixels; }
  /// The pixels, from the card if they were not kept.
  Picture Read() const;
  /// Whoever still holds it draws nothing.
  void Destroy();

  // Those that repeat, show their pixels as squares or have mip levels lie alone on the card.
  void SetFilter(Filter filter);
  void SetWrap(Wrap wrap);
  void SetMips(bool on);

  /// Where it lies on the card.
  struct GpuRegion {
    unsigned Array = 0;  // 0: nowhere
    int Layer = 0, X = 0, Y = 0;
    Vec2 Origin, TexelSize;  // its corner and the size of a pixel, in fractions of the array
  };
  /// It is still being brought to the card. Whoever shows a large one before holds the frame until it is there.
  bool IsUploading() const;
  /// Uploads what is new. Nowhere if there is no card or nothing to see.
  const GpuRegion& EnsureUploaded();
  /// For drawing so many of its pixels onto one of the screen. Where that would leave many out, this is a smaller copy,
  /// once there was time to make it.
  const GpuRegion& EnsureUploaded(float crowd);
  static constexpr float MAX_MINIFICATION = 4;  // fewer leave none out

  /// What stands for its pixels if it keeps none, else null.
  TextureSource* Source() const { return _content.get(); }

  /// Brings waiting textures to the card, until the time is up.
  static void UploadSome(double seconds);

 private:
  bool Plain() const { return !_mips && _filter == Filter::Linear && _wrap == Wrap::Clamp; }
  void Join();
  void Shrink();
  void Leave();
  void Move();
  void Changed();
  void Upload();

  Picture _pixels;  // empty if a content stands for them
  std::unique_ptr<TextureSource> _content;
  int _width = 0, _height = 0, _updates = 0;
  bool _mips = false;
  Filter _filter = Filter::Linear;
  Wrap _wrap = Wrap::Clamp;
  GpuRegion _spot;
  std::unique_ptr<Texture> _half;  // a copy, half as wide and high
  float _unit = 1;                 // of a copy: so large is a pixel of the original there
  int _halved = -1;                // how often this had changed when the copy was made
  unsigned _card = 0;              // the age of the card that it lies on
  struct Area {
    int x = 0, y = 0, right = 0, top = 0;
  } _fresh;  // not on the card yet
};

}  // namespace Engine
