#pragma once
#include "engine/async/Event.h"
#include "engine/data/Picture.h"

union SDL_Event;

namespace Engine {

/// The area that the game draws on. Touches, cameras and insets use its pixels.
class Screen {
 public:
  /// Returns the size in pixels, also without a window. A window may have more pixels: then the picture is scaled up.
  static Vec2 Size();
  static void SetSize(Vec2 pixels);
  /// Returns the margins that a notch, round corners or the system cover, in pixels.
  static Margins Insets();
  static float Dpi();
};

/// The game's window, or a screen in memory if there is no display.
///
/// The screen keeps the aspect ratio that the window was opened with, since layouts count on it and hide pages just
/// beside the visible area. If the window's ratio changes, the screen is centred in it, as large as possible.
class Window {
 public:
  struct Settings {
    std::string Title;
    int Width = 1136, Height = 640;  // in pixels
    bool Hidden = false;             // draws into memory
    bool Resizable = true;
    Margins Insets;  // see Screen::Insets()
    float Dpi = 160;
    Colour InitialColour = Colour::Rgb(0x8ECFE9);  // fills the window until the first frame
  };

  /// Throws a runtime_error if there is no display or no OpenGL ES 3.0.
  static void Open(const Settings& settings);
  static void Close();
  static bool IsOpen();

  /// Maximum time for which the exit waits for ShutdownBlockers.
  static constexpr int SHUTDOWN_TIMEOUT_SECONDS = 2;

  /// Runs the game at 30 frames per second until the player closes the window or Quit() is called.
  static void Run();
  /// Returns the time between two frames. It is longer while the window is minimised, and shorter while a loading
  /// screen is shown.
  static double SecondsPerFrame();
  static void Quit();
  static bool IsQuitting();
  /// Called when the player closes the window. Returns true to keep it open and ask the player first. If the player
  /// closes it again instead of answering, returns false. Not called when the system ends the program.
  static inline Callback<bool()> InterceptClose;

  /// Raised for each event of the system, in order, at the start of a frame.
  static const Event<SDL_Event>& Events();
  /// Raised with the screen's new size when the player has resized the window. Whoever has reduced the screen's size
  /// must do so again.
  static const Event<Vec2>& Resized();
  /// Convert between positions in the window, 0 to 1 from its upper left, and pixels of the screen. Positions beside
  /// the screen give pixels outside of it.
  static Vec2 ToScreen(Vec2 part);
  static Vec2 FromScreen(Vec2 pixel);
  static void SetTitle(const std::string& title);
  static void SetIcon(const Picture& icon);
  static void SetFullScreen(bool on);
  /// Returns the last frame.
  static Picture Screenshot();
};

}  // namespace Engine
