#pragma once
#include "engine/render/Texture.h"

namespace Engine {

/// Texture pages on the GPU that all compressed pictures share. When they are full, the pictures that were drawn least
/// recently are evicted.
class DynamicAtlas {
 public:
  struct Entry {
    Texture::GpuRegion Region;  // `Array` is 0 while the entry has no place
    int Width = 0, Height = 0;
    float Scale = 1;       // size of this copy relative to the original picture
    int UploadedRows = 0;  // rows of blocks that are uploaded so far
    unsigned LastUse = 0;  // number of the last frame that drew the entry
    ~Entry() { Free(*this); }
  };

  /// Gives the entry a place. Returns false if not enough can be evicted now.
  static bool Allocate(Entry& entry, int width, int height, float unit);
  static void Free(Entry& entry);
  static void MarkUsed(Entry& entry) { entry.LastUse = frame; }
  /// Starts a new frame. This may move entries, which then have to be uploaded again.
  static void NextFrame();
  /// Creates the pages anew, without entries, if the OpenGL context has changed.
  static void UpdateContext();

 private:
  static void Compact();
  static inline unsigned frame = 1;
};

}  // namespace Engine
