// Converts the events of the SDL window to input events.
#include <SDL2/SDL.h>

#include "engine/render/Window.h"
#include "engine/scene/World.h"
#include "engine/ui/Input.h"
#include "engine/ui/XKeys.h"

namespace Engine {

namespace {

constexpr SDL_FingerID MOUSE = -1, NOBODY = -2;

/// SDL's ids of the fingers, by our finger number. The mouse counts as a finger.
std::vector<SDL_FingerID> fingers;

int NumberOf(SDL_FingerID id, bool leaves) {
  auto place = std::ranges::find(fingers, id);
  if (place == fingers.end()) place = std::ranges::find(fingers, NOBODY);
  if (place == fingers.end()) place = fingers.insert(place, id);
  *place = leaves ? NOBODY : id;
  return int(place - fingers.begin());
}

Vec2 MousePixel(Uint32 windowId, int x, int y) {
  int width = 0, height = 0;
  SDL_GetWindowSize(SDL_GetWindowFromID(windowId), &width, &height);
  return width > 0 && height > 0 ? Window::ToScreen({float(x) / float(width), float(y) / float(height)}) : Vec2();
}

/// Returns false outside of the screen, where hidden parts of the UI lie that must not be touched.
bool IsOnScreen(Vec2 at) {
  const Vec2 screen = Screen::Size();
  return at.x >= 0 && at.y >= 0 && at.x <= screen.x && at.y <= screen.y;
}

void AddFinger(InputEvent::Kind what, SDL_FingerID id, Vec2 at) {
  if (what == InputEvent::Press && !IsOnScreen(at)) return;
  Input::QueueEvent({.Action = what, .Finger = NumberOf(id, what == InputEvent::Release), .Position = at});
}

void AddFinger(InputEvent::Kind what, const SDL_TouchFingerEvent& finger) {
  AddFinger(what, finger.fingerId, Window::ToScreen({finger.x, finger.y}));
}

/// Returns whether a held key counts only once: otherwise it would also answer the question that appears next.
bool CountsOnce(SDL_Keycode code) {
  return code == SDLK_AC_BACK || code == SDLK_ESCAPE || code == SDLK_RETURN || code == SDLK_TAB;
}

void AddKey(const SDL_KeyboardEvent& key) {
  const bool down = key.type == SDL_KEYDOWN;
  const SDL_Keycode code = key.keysym.sym == SDLK_KP_ENTER ? SDLK_RETURN : key.keysym.sym;
  if (key.repeat && CountsOnce(code)) return;
  if (code == SDLK_AC_BACK) {
    if (down) Input::QueueEvent({.Action = InputEvent::Back});
    return;
  }
  Input::QueueEvent({.Action = down ? InputEvent::KeyDown : InputEvent::KeyUp,
                     .Code = Key(code),
                     .Shift = (key.keysym.mod & KMOD_SHIFT) != 0,
                     .Command = (key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0});
}

void Type(std::string text) { Input::QueueEvent({.Action = InputEvent::Type, .Text = std::move(text)}); }

void Compose(const auto& word) {
  Input::QueueEvent({.Action = InputEvent::Compose, .Text = word.text, .From = word.start, .Count = word.length});
}

/// Cancels all touches. After the window has lost the focus, SDL may not report that fingers are lifted. Events that
/// are still queued are cancelled, too.
void CancelFingers() {
  for (int i = 0; i < int(fingers.size()); ++i) Input::QueueEvent({.Action = InputEvent::Cancel, .Finger = i});
  fingers.clear();
}

/// Ends editing, so that the text is committed and sent before the program exits.
void EndWriting() {
  World::Post([] { Input::SetFocus(nullptr); });
}

void HandleEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
      AddFinger(event.type == SDL_MOUSEBUTTONDOWN ? InputEvent::Press : InputEvent::Release, MOUSE,
                MousePixel(event.button.windowID, event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION: {
      if (event.motion.which == SDL_TOUCH_MOUSEID) break;
      const Vec2 at = MousePixel(event.motion.windowID, event.motion.x, event.motion.y);
      if (event.motion.state & SDL_BUTTON_LMASK) AddFinger(InputEvent::Move, MOUSE, at);
      else Input::QueueEvent({.Action = InputEvent::Hover, .Position = at});
      break;
    }
    case SDL_MOUSEWHEEL: {
      int x = 0, y = 0;
      SDL_GetMouseState(&x, &y);
      const Vec2 at = MousePixel(event.wheel.windowID, x, y);
      const float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
      if (IsOnScreen(at))
        Input::QueueEvent({.Action = InputEvent::Wheel, .Position = at, .Notches = event.wheel.preciseY * sign});
      break;
    }
    case SDL_FINGERDOWN: AddFinger(InputEvent::Press, event.tfinger); break;
    case SDL_FINGERMOTION: AddFinger(InputEvent::Move, event.tfinger); break;
    case SDL_FINGERUP: AddFinger(InputEvent::Release, event.tfinger); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: AddKey(event.key); break;
    case SDL_TEXTINPUT: Type(event.text.text); break;
    case SDL_SYSWMEVENT:  // enabled only while a secret is typed
      if (std::string typed = TextFromX11Key(*event.syswm.msg); !typed.empty()) Type(std::move(typed));
      break;
    case SDL_TEXTEDITING: Compose(event.edit); break;
    case SDL_TEXTEDITING_EXT:  // a composition of more than 32 bytes
      Compose(event.editExt);
      SDL_free(event.editExt.text);
      break;
    case SDL_QUIT: EndWriting(); break;
    case SDL_WINDOWEVENT:  // SDL starts with text input enabled, although no field has the focus
      if (event.window.event == SDL_WINDOWEVENT_SHOWN && !Input::Focus()) SDL_StopTextInput();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) CancelFingers();
      if (event.window.event == SDL_WINDOWEVENT_CLOSE) EndWriting();
      break;
    case SDL_APP_WILLENTERBACKGROUND: CancelFingers(); break;
    default: break;
  }
}

}  // namespace

void Input::ListenToWindow() {
  static ScopedSubscription following;
  following = Window::Events().Subscribe(World::GlobalOwner(), HandleEvent);
}

void Input::ShowKeyboard(bool on, bool secret) {
  if (!Window::IsOpen()) return;
  const char* const driver = SDL_GetCurrentVideoDriver();
  const bool isPlain = on && secret && driver && driver == std::string_view("x11");
  SDL_EventState(SDL_SYSWMEVENT, isPlain ? SDL_ENABLE : SDL_DISABLE);
  if (!on || isPlain) return SDL_StopTextInput();
  SDL_StartTextInput();
  // Some input methods commit the ended composition only now. It is dropped, since its field already has the text.
  SDL_PumpEvents();
  for (SDL_Event late; SDL_PeepEvents(&late, 1, SDL_GETEVENT, SDL_TEXTEDITING, SDL_TEXTEDITING_EXT) > 0;) {
    if (late.type == SDL_TEXTEDITING_EXT) SDL_free(late.editExt.text);
  }
}

std::string Input::ClipboardText() {
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Input::SetTextInputArea(Box pixels) {
  SDL_Window* const window = Window::IsOpen() ? SDL_GetKeyboardFocus() : nullptr;
  if (!window) return;
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const Vec2 size{float(width), float(height)}, from = Window::FromScreen({pixels.x, pixels.Max().y}) * size,
                                                to = Window::FromScreen({pixels.Max().x, pixels.y}) * size;
  const SDL_Rect place{int(from.x), int(from.y), int(to.x - from.x) + 1, int(to.y - from.y)};
  SDL_SetTextInputRect(&place);
}

}  // namespace Engine
