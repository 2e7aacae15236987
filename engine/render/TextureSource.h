#pragma once
#include "engine/data/CompressedPicture.h"
#include "engine/render/PicturePackage.h"
#include "engine/render/Texture.h"

namespace Engine {

/// What a texture shows that keeps no pixels.
class TextureSource {
 public:
  /// See Texture.
  virtual const Texture::GpuRegion& EnsureUploaded(float crowd) = 0;
  virtual Picture Read() const = 0;
  /// False if it can't be changed. Then the texture takes over its pixels.
  virtual bool Put(int, int, const Picture&) { return false; }
  virtual bool IsUploading() const { return false; }
  /// Else it is drawn piece by piece.
  virtual bool IsWhole() const { return true; }
  /// Nothing shows through it.
  virtual bool IsOpaque() { return false; }
  virtual ~TextureSource() = default;
};

/// A picture that is only shown, out of its package. It shares a fixed room on the card with all others of its kind.
class CompressedTextureSource final : public TextureSource {
 public:
  static TextureRef Make(PicturePackageRef package);
  explicit CompressedTextureSource(PicturePackageRef package);
  ~CompressedTextureSource() override;

  const Texture::GpuRegion& EnsureUploaded(float crowd) override { return EnsureUploaded(0, crowd); }
  Picture Read() const override;
  bool IsUploading() const override;
  bool IsWhole() const override { return _package->Pieces.empty(); }
  bool IsOpaque() override;

  const PicturePackage& Package() const { return *_package; }
  const Texture::GpuRegion& EnsureUploaded(size_t sheet, float crowd);
  /// What its sheets become for a card that needs pixels. On any thread. Nothing if they are better unpacked little by
  /// little.
  using Unpacked = std::vector<std::vector<Colour32>>;
  static Unpacked Unpack(const PicturePackage& package);
  /// Brings it to the card as soon as there is time.
  void QueueUpload(Unpacked pixels = {});
  static void UploadSome(double seconds);
  /// Else what would hold up the frame is coarser in the first ones. While this lives, a picture is drawn that stays.
  struct FullQualityScope {
    FullQualityScope();
    ~FullQualityScope();
    static bool IsWanted();
  };

 private:
  struct Sheet;
  const PicturePackageRef _package;
  std::vector<std::unique_ptr<Sheet>> _sheets;
  std::optional<bool> _isOpaque;  // few are asked
};

/// How much there is of each pixel of a texture, while that doesn't change.
class TextureMask {
 public:
  explicit TextureMask(const Texture& texture);
  int Width() const { return _mask->Width(); }
  int Height() const { return _mask->Height(); }
  AlphaMask::Cover At(int x, int y) const { return _mask->At(x, y); }

 private:
  AlphaMask _own;
  const AlphaMask* _mask = &_own;
};

/// Only known of those that keep no pixels.
inline bool IsOpaque(const Texture& texture) { return texture.Source() && texture.Source()->IsOpaque(); }

/// What the picture says of itself, see Pixels.
std::optional<std::string> TextOf(const Texture& texture);

}  // namespace Engine
