#pragma once
#include <atomic>
#include <memory>

#include "engine/data/CompressedPicture.h"

namespace Engine {

/// Pixels of some rows of a compressed picture, for GPUs that can't read it. Other threads unpack them in advance,
/// since that takes much longer than the upload.
class PixelStrip {
 public:
  const size_t Copy;   // mip level
  const int From, To;  // rows of blocks

  PixelStrip(CompressedPictureRef picture, size_t copy, int from, int to)
      : Copy(copy), From(from), To(to), _picture(std::move(picture)) {}
  PixelStrip(const PixelStrip&) = delete;

  static void UnpackInBackground(const std::shared_ptr<PixelStrip>& strip);
  /// Unpacks the pixels, unless another thread has begun to. Thread-safe.
  void Unpack();
  bool IsTaken() const { return _isTaken; }  // whether a thread has begun to unpack it
  bool IsReady() const { return _isReady; }
  /// Returns the pixels from this row on. Unpacks them, or waits for them, if necessary. Returns null if that fails.
  const Colour32* Pixels(int row);

 private:
  /// Returns the number of pixels in a row of blocks.
  size_t RowSize() const {
    constexpr size_t BLOCK = CompressedPicture::BLOCK;
    return size_t(_picture->MipLevels()[Copy].Columns) * BLOCK * BLOCK;
  }

  const CompressedPictureRef _picture;
  std::vector<Colour32> _pixels;
  std::atomic<bool> _isTaken = false, _isReady = false;
};
using PixelStripRef = std::shared_ptr<PixelStrip>;

}  // namespace Engine
