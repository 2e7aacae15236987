#pragma once
// The graphics card, through OpenGL ES 3.0. Only the files of this folder use it.
#include <optional>

#include "engine/data/Picture.h"

namespace Engine {

class Painter;

/// Holds the arrays of pictures that textures live in, and draws what painters have collected.
class Card {
 public:
  /// A context has become current, or is about to go.
  static void Start();
  static void Stop();
  static bool Ready();
  /// Another number for each card. What was on an older one is gone.
  static unsigned Age();
  static int LargestTexture();
  /// Grows with each pixel that changes there.
  static uint64_t Changes();

  struct Style {
    bool Points = false, Repeats = false, Mips = false;
  };
  static unsigned MakeArray(int width, int height, int layers, Style style);
  static void Grow(unsigned array, int layers);
  static void FreeArray(unsigned array);
  /// The pixels have their alpha multiplied in.
  static void Write(unsigned array, int layer, int x, int y, int width, int height, const Colour32* pixels);
  /// With straight alpha.
  static Picture Read(unsigned array, int layer, int x, int y, int width, int height);

  struct Size {
    int width = 0, height = 0;
    bool operator==(const Size&) const = default;
  };
  static Size SizeOf(unsigned array);
  /// Draws a picture of this size, which then fills the window.
  static void Draw(const Painter& painter, Size size, Size window, Colour background);
  /// What was drawn last, before it filled the window.
  static Picture ReadScreen();
  /// Draws into a picture, on nothing.
  static Picture DrawPicture(const Painter& painter, int width, int height, Colour background);
  /// So many draw calls were needed for the last drawing.
  static int Calls();
};

}  // namespace Engine
