#pragma once
#include "engine/render/Texture.h"

namespace Engine {

/// A texture atlas that drops what was seen least recently: the pages on the card that still pictures share. They are
/// made once; when they are full, those leave that nobody has seen for the longest time.
class DynamicAtlas {
 public:
  struct Entry {
    Texture::GpuRegion Spot;  // the array is 0 while it has no place
    int Width = 0, Height = 0;
    float Unit = 1;     // so large is a pixel of the picture here
    int Rows = 0;       // that have been written so far
    unsigned Seen = 0;  // the last frame
    ~Entry() { Free(*this); }
  };

  /// False if there is no room for it in this moment.
  static bool Allocate(Entry& guest, int width, int height, float unit);
  static void Free(Entry& guest);
  static void MarkUsed(Entry& guest) { guest.Seen = frame; }
  /// Between two frames some may get another place, and have to be written again.
  static void NextFrame();
  /// All places are lost if there is another card.
  static void Check();

 private:
  static void Tidy();
  static inline unsigned frame = 1;
};

}  // namespace Engine
