#pragma once
#include "engine/data/CompressedPicture.h"
#include "engine/render/PicturePackage.h"
#include "engine/render/PixelStrip.h"
#include "engine/render/Texture.h"

namespace Engine {

/// Supplies the pixels of a texture that keeps none itself.
class TextureSource {
 public:
  /// Contracts as for the functions of Texture with these names.
  virtual const Texture::GpuRegion& EnsureUploaded(float minification) = 0;
  virtual Picture Read() const = 0;
  /// Returns false if the picture can't be changed. The texture then reads it and keeps the pixels itself.
  virtual bool Put(int, int, const Picture&) { return false; }
  virtual bool IsUploading() const { return false; }
  /// Returns whether the picture can be drawn as one quad. Otherwise it is drawn in pieces.
  virtual bool IsWhole() const { return true; }
  /// Returns whether no pixel is transparent.
  virtual bool IsOpaque() { return false; }
  virtual ~TextureSource() = default;
};

/// Supplies a compressed picture that never changes. All of them share a fixed amount of GPU memory.
class CompressedTextureSource final : public TextureSource {
 public:
  static TextureRef Make(PicturePackageRef package);
  /// Unpacks a package on any thread. The returned function creates the texture on the main thread.
  static std::function<TextureRef()> Prepare(PicturePackageRef package);
  explicit CompressedTextureSource(PicturePackageRef package);
  ~CompressedTextureSource() override;

  const Texture::GpuRegion& EnsureUploaded(float minification) override { return EnsureUploaded(0, minification); }
  Picture Read() const override;
  bool IsUploading() const override;
  bool IsWhole() const override { return _package->Pieces.empty(); }
  bool IsOpaque() override;

  const PicturePackage& Package() const { return *_package; }
  const Texture::GpuRegion& EnsureUploaded(size_t sheet, float minification);
  /// Unpacks the sheets in advance, if the GPU needs pixels. Returns nothing for large pictures, which are better
  /// unpacked step by step. Thread-safe.
  static std::vector<PixelStripRef> Unpack(const PicturePackage& package);
  /// Uploads the picture as soon as there is time. `strips` is the result of Unpack(), if it was called.
  void QueueUpload(const std::vector<PixelStripRef>& strips = {});
  /// Lets other threads unpack what is to be uploaded next.
  static void UnpackAhead();
  static void UploadSome(double seconds);
  static void UploadAll();
  /// While one exists, all pictures are uploaded at full quality at once, as for a screenshot. Otherwise large ones are
  /// coarse for a few frames, to keep these short.
  struct FullQualityScope {
    FullQualityScope();
    ~FullQualityScope();
    static bool IsWanted();
  };

 private:
  struct Sheet;
  static void BeginUploads();
  const PicturePackageRef _package;
  std::vector<std::unique_ptr<Sheet>> _sheets;
  std::optional<bool> _isOpaque;  // computed when first needed
};

/// Opacity of each pixel of a texture. Valid as long as the texture doesn't change.
class TextureMask {
 public:
  explicit TextureMask(const Texture& texture);
  int Width() const { return _mask->Width(); }
  int Height() const { return _mask->Height(); }
  AlphaMask::Coverage At(int x, int y) const { return _mask->At(x, y); }

 private:
  AlphaMask _own;
  const AlphaMask* _mask = &_own;
};

/// Returns whether no pixel is transparent. Always false for textures that keep their pixels.
inline bool IsOpaque(const Texture& texture) { return texture.Source() && texture.Source()->IsOpaque(); }

/// Returns the text embedded in the picture, see Pixels::EmbeddedText().
std::optional<std::string> TextOf(const Texture& texture);

}  // namespace Engine
