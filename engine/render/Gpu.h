#pragma once
// The renderer's device: the graphics card (GPU), through OpenGL ES 3.0. Only the files of this folder use it.
#include <optional>

#include "engine/data/Picture.h"

namespace Engine {

class Painter;

/// Holds the arrays of pictures that textures live in, and draws what painters have collected.
class Gpu {
 public:
  /// A context has become current, or is about to go. Tests may insist on blocks where they are slow.
  static void Start(bool blocks = false);
  static void Stop();
  static bool Ready();
  /// Another number for each card. What was on an older one is gone.
  static unsigned ContextId();
  static int LargestTexture();
  /// What all that is kept there takes.
  static size_t Bytes();
  /// Grows with each pixel that changes there.
  static uint64_t Changes();

  /// Pixels with their alpha multiplied in, the blocks of a PictureSheet, or how much there is of pure white.
  enum class Format { Pixels, Blocks, White };
  /// Else the card reads blocks as slowly as if they were unpacked each time.
  static bool TakesBlocks();
  /// There is one that takes none. On any thread.
  static bool NeedsPixels();
  struct Style {
    bool Points = false, Repeats = false, Mips = false;
  };
  /// An array for one picture, of pixels.
  static unsigned MakeArray(int width, int height, Style style);
  static void FreeArray(unsigned array);

  /// Square pages that many pictures share. What lies on them is drawn in one go, whichever of these it is.
  enum Shared : unsigned { STILL = 1, CHANGING, WHITE };
  static constexpr int MAX_LAYERS = 32;
  /// Stands in a batch for several of them.
  static constexpr unsigned MIXED = ~0u;
  /// How the layer of an array stands in a vertex, which has a byte for it.
  static constexpr int Page(unsigned array, int layer) {
    return array <= WHITE ? (int(array) - 1) * MAX_LAYERS + layer : layer;
  }
  static void MakeShared(Shared which, int size, int layers, Format form);

  /// So many arrays were made so far, which holds up a frame.
  static int ArraysCreated();
  static void Write(unsigned array, int layer, int x, int y, int width, int height, const void* data);
  /// With straight alpha. Nothing of blocks.
  static Picture Read(unsigned array, int layer, int x, int y, int width, int height);

  struct Size {
    int width = 0, height = 0;
    bool operator==(const Size&) const = default;
  };
  static Size SizeOf(unsigned array);
  /// Draws a picture of this size.
  static void Draw(const Painter& painter, Size size, Size window, Colour background);
  /// Enlarges it to this place in the window and colours the rest, if it is not as large as the window. A phone's
  /// display does that by itself. Bars of a few pixels would look like a fault: there its edge goes on.
  static void FillWindow(Box place, Size window, Colour rest);
  /// What was drawn last, before it filled the window.
  static Picture ReadScreen();
  /// Draws into a picture, on nothing.
  static Picture DrawPicture(const Painter& painter, int width, int height, Colour background);
  /// Does another part of what else the first such picture would wait for, longer than a frame.
  static void PreparePictures();
  /// The room for masks, in pixels. The first mask would make it, too.
  static void MakeMasks(int size, int rows);
  /// So many draw calls were needed for the last drawing.
  static int DrawCalls();
};

}  // namespace Engine
