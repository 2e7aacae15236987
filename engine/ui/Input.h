#pragma once
// Fingers, mouse, wheel and keys. Positions are screen pixels from the lower left.
#include <string>
#include <vector>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"

namespace Engine {

/// A finger on the screen; the left mouse button is finger 0. It stands still for the whole frame.
struct Touch {
  enum Phase { Began, Moved, Stationary, Ended, Cancelled };
  int Finger = 0;
  Vec2 Position, Delta;  // the step since the frame before
  float DeltaTime = 0;   // seconds since the change before this one
  Phase State = Began;
};

/// Keys with a character are that character, in lower case: Key('a'). Others are numbered as SDL does.
enum class Key : int {
  // clang-format off
  Backspace = 8, Tab = 9, Enter = 13, Escape = 27, Delete = 127,
  Home = 0x4000004A, PageUp, End = 0x4000004D, PageDown, Right, Left, Down, Up,
  // clang-format on
};

/// What the window tells, or a test.
struct InputEvent {
  enum Kind { Press, Move, Release, Cancel, Hover, Wheel, KeyDown, KeyUp, Type, Compose, Back } Action = Press;
  int Finger = 0;
  Vec2 Position;
  float Notches = 0;  // of the wheel, away from the player
  Key Code{};
  bool Shift = false, Command = false;  // the key that makes shortcuts
  std::string Text;                     // typed, or being composed by an input method
  int From = 0, Count = 0;              // the characters of it that are being converted
};

/// Takes what is typed while it has the focus.
class TextInputListener {
 public:
  virtual void OnKey(const InputEvent& key) = 0;
  virtual void OnText(const std::string& typed) = 0;
  virtual void OnCompose(const InputEvent& word) = 0;
  /// Somebody else has the focus now, or nobody. Cancelled: by the back button or Escape.
  virtual void OnFocusLost(bool cancelled) = 0;
  /// It shows nobody what is typed: then an input method would only do harm.
  virtual bool IsSecret() const { return false; }

 protected:
  ~TextInputListener();
};

class Input {
 public:
  /// In the order in which they began, those over the UI too.
  static const std::vector<Touch>& Touches();
  static Vec2 Mouse();
  static bool IsKeyDown(Key key);
  /// The back button, or Escape.
  static const Event<>& Back();

  /// Played in the next frame, in order. What a finger does after it was put down or lifted waits for another frame,
  /// so that nobody misses a touch.
  static void QueueEvent(InputEvent event);
  /// Adds what the window tells.
  static void ListenToWindow();
  /// The system's input method, on phones with its keyboard. For a secret the keys count as they are, where the system
  /// tells that.
  static void ShowKeyboard(bool on, bool secret = false);

  /// Who takes what is typed. A press that does not set the focus takes it away.
  static TextInputListener* Focus();
  static void SetFocus(TextInputListener* typist);
  /// Where on the screen it is written, so that the system's input method shows its words beside that.
  static void SetTextInputArea(Box pixels);
  /// The text that the player copied last, in any program.
  static std::string ClipboardText();
};

}  // namespace Engine
