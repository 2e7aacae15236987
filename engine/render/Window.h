#pragma once
#include "engine/async/Event.h"
#include "engine/data/Picture.h"

union SDL_Event;

namespace Engine {

/// What the game is drawn on. Its pixels are those of touches, cameras and the safe area.
class Screen {
 public:
  /// With or without a window. It may have fewer pixels than the window that it fills.
  static Vec2 Size();
  static void SetSize(Vec2 pixels);
  /// Edges that a notch, round corners or the system cover, in pixels.
  static Margins Insets();
  static float Dpi();
};

/// The window, or a screen in memory where there is no display.
///
/// Scenes reckon with one canvas for all their life, and what they put away waits just beside it. So the screen keeps
/// the shape that the window was opened with. A window of another one shows it in its middle, as large as it can.
class Window {
 public:
  struct Settings {
    std::string Title;
    int Width = 1136, Height = 640;  // in pixels
    bool Hidden = false;             // draws into memory
    bool Resizable = true;
    Margins Insets;  // see Screen
    float Dpi = 160;
    Colour InitialColour = Colour::Rgb(0x8ECFE9);  // seen at once, until there is something to draw
  };

  /// Throws a runtime_error if there is nothing to draw with.
  static void Open(const Settings& settings);
  static void Close();
  static bool IsOpen();

  /// So many seconds the program waits at its end for what is still on its way.
  static constexpr int SHUTDOWN_TIMEOUT_SECONDS = 2;

  /// Plays 30 frames a second until the player closes the window or somebody calls Leave.
  static void Run();
  static void Quit();
  static bool IsQuitting();
  /// Whether the player, who closes the window, is asked something first. He may close it again instead of an answer,
  /// and then this must say no. Nobody is asked when the system ends the program.
  static inline Callback<bool()> InterceptClose;

  /// What the system tells, at the start of a frame, in order.
  static const Event<SDL_Event>& Events();
  /// The player has made it larger or smaller, and the screen now has so many pixels. Who wants fewer says so again.
  static const Event<Vec2>& Resized();
  /// From a part of the window, counted from its upper left, to a pixel of the screen, and back. What is on the bars
  /// lands beside the screen.
  static Vec2 ToScreen(Vec2 part);
  static Vec2 FromScreen(Vec2 pixel);
  static void SetTitle(const std::string& title);
  static void SetIcon(const Picture& icon);
  static void SetFullScreen(bool on);
  /// What was drawn last.
  static Picture Screenshot();
};

}  // namespace Engine
