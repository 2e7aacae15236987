#pragma once
// Access to the graphics processor (GPU) through OpenGL ES 3.0. Besides this folder, only measures use it.
#include <optional>

#include "engine/data/Picture.h"

namespace Engine {

class Painter;

/// Holds the texture arrays, and draws what painters have collected.
class Gpu {
 public:
  /// Start() is called once an OpenGL context is current, Stop() before it is destroyed. Tests set `blocks` to use
  /// compressed blocks on software renderers, too.
  static void Start(bool blocks = false);
  static void Stop();
  static bool Ready();
  /// Returns another number for each OpenGL context. What was uploaded to an earlier context is lost.
  static unsigned ContextId();
  static int LargestTexture();
  /// Returns the bytes of all textures and render targets.
  static size_t Bytes();
  /// Returns a counter that rises with each change of a texture.
  static uint64_t Changes();

  /// Pixels: RGBA with premultiplied alpha. Blocks: compressed, as in a CompressedPicture. White: only the alpha of
  /// white pixels.
  enum class Format { Pixels, Blocks, White };
  /// Returns whether the GPU reads compressed blocks quickly. Software renderers don't: they unpack them.
  static bool TakesBlocks();
  /// Returns whether there is a GPU that needs unpacked pixels instead of compressed blocks. Thread-safe.
  static bool NeedsPixels();
  /// Creates an array with one layer of unpacked pixels.
  static unsigned MakeArray(int width, int height);
  static void FreeArray(unsigned array);

  /// Arrays of square pages that many textures share: compressed pictures, textures that change, and glyphs. Batches
  /// with textures from several of them need only one draw call.
  enum Shared : unsigned { STILL = 1, CHANGING, WHITE };
  static constexpr int MAX_LAYERS = 32;
  /// Value of `Painter::Batch::texture` if the batch uses several shared arrays.
  static constexpr unsigned MIXED = ~0u;
  /// Returns the page number that vertices store in one byte. Each shared array has a range of its own.
  static constexpr int Page(unsigned array, int layer) {
    return array <= WHITE ? (int(array) - 1) * MAX_LAYERS + layer : layer;
  }
  static void MakeShared(Shared which, int size, int layers, Format format);

  /// Returns how many arrays were created so far. Creating one may delay a frame.
  static int ArraysCreated();
  static void Write(unsigned array, int layer, int x, int y, int width, int height, const void* data);
  /// Returns a part of a layer, with straight alpha. Empty for compressed blocks.
  static Picture Read(unsigned array, int layer, int x, int y, int width, int height);

  struct Size {
    int width = 0, height = 0;
    bool operator==(const Size&) const = default;
  };
  static Size SizeOf(unsigned array);
  /// Draws a frame of `size` pixels, for a window of `window` pixels.
  static void Draw(const Painter& painter, Size size, Size window, Colour background);
  /// Scales the last frame to `place` in the window and fills the rest with a colour. Does nothing if frame and window
  /// have the same size. Bars of a few pixels would look like a fault, so the frame's edges are stretched over them
  /// instead.
  static void FillWindow(Box place, Size window, Colour rest);
  /// Returns the last frame, before it was scaled to the window.
  static Picture ReadScreen();
  /// Draws into a new picture.
  static Picture DrawPicture(const Painter& painter, int width, int height, Colour background);
  /// Prepares one more shader program for DrawPicture(), whose first call would take longer than a frame otherwise.
  /// Called in each frame of a loading screen.
  static void PreparePictures();
  /// Creates the texture for masks, or enlarges it. Otherwise the first mask does that.
  static void MakeMasks(int size, int rows);
  /// Returns the number of draw calls in the last frame or picture.
  static int DrawCalls();
};

}  // namespace Engine
