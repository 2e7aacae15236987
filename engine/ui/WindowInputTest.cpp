// Tests how events of the SDL window become input.
#include <SDL2/SDL_events.h>
#include <gtest/gtest.h>

#include "engine/render/Window.h"
#include "engine/scene/World.h"
#include "engine/ui/Input.h"

using namespace Engine;

/// Mesa's software driver sometimes leaks a texture.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

namespace {

void Finger(Uint32 type, SDL_FingerID id, float x, float y) {
  SDL_Event event{.type = type};
  event.tfinger.fingerId = id;
  event.tfinger.x = x;
  event.tfinger.y = y;
  Window::Events()(event);
  World::Step(0.03);
}

void Press(SDL_Keycode key) {
  SDL_Event event{.type = SDL_KEYDOWN};
  event.key.keysym.sym = key;
  Window::Events()(event);
  event.type = SDL_KEYUP;
  Window::Events()(event);
  World::Step(0.03);
}

/// Records the typed text.
struct TextRecorder : TextInputListener {
  std::string recorded;
  ~TextRecorder() { Input::SetFocus(nullptr); }
  void OnKey(const InputEvent&) override {}
  void OnText(const std::string& typed) override { recorded += typed; }
  void OnCompose(const InputEvent& word) override { recorded += "(" + word.Text + ")"; }
  void OnFocusLost(bool) override { recorded += "."; }
};

}  // namespace

TEST(WindowInput, FingersGetTheLowestFreeNumber) {
  Input::ListenToWindow();
  Finger(SDL_FINGERDOWN, 4711, 0.25f, 0.25f);
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].Finger, 0);
  EXPECT_EQ(Input::Touches()[0].Position, Screen::Size() * Vec2(0.25f, 0.75f));  // y counts from the lower edge
  Finger(SDL_FINGERDOWN, 12, 0.5f, 0.5f);
  EXPECT_EQ(Input::Touches()[1].Finger, 1);
  Finger(SDL_FINGERUP, 4711, 0.25f, 0.25f);
  World::Step(0.03);
  Finger(SDL_FINGERDOWN, 9, 0.5f, 0.5f);
  EXPECT_EQ(Input::Touches().back().Finger, 0);
  World::Step(0.03);
  Finger(SDL_APP_WILLENTERBACKGROUND, 0, 0, 0);
  for (const Touch& touch : Input::Touches()) EXPECT_EQ(touch.State, Touch::Cancelled);
  EXPECT_EQ(Input::Mouse(), Screen::Size() / 2);  // the mouse position stays as it was
  World::Step(0.03);
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(WindowInput, PressesOutsideOfTheScreenAreIgnored) {
  Input::ListenToWindow();
  Finger(SDL_FINGERDOWN, 1, 1.1f, 0.5f);
  EXPECT_TRUE(Input::Touches().empty());
  Finger(SDL_FINGERUP, 1, 0.9f, 0.5f);
  Finger(SDL_FINGERDOWN, 1, 1, 0);  // the last row and column of pixels still count
  EXPECT_EQ(Input::Touches().size(), 1u);
  Finger(SDL_FINGERUP, 1, 1.1f, 0.5f);
  EXPECT_EQ(Input::Touches().back().State, Touch::Ended) << "a finger may be lifted outside of the screen";
  World::Step(0.03);
}

TEST(WindowInput, TouchesEndWhenTheWindowLosesTheFocus) {
  Input::ListenToWindow();
  SDL_Event lost{.type = SDL_WINDOWEVENT}, background{.type = SDL_APP_WILLENTERBACKGROUND};
  lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  for (const SDL_Event& leaving : {lost, background}) {
    SDL_Event press{.type = SDL_FINGERDOWN};
    press.tfinger.fingerId = 3;
    Window::Events()(press);
    Window::Events()(leaving);  // the event arrives in the same frame
    for (int i = 0; i < 3; ++i) World::Step(0.03);
    EXPECT_TRUE(Input::Touches().empty());
  }
}

TEST(WindowInput, BackButtonAndEscapeRaiseTheSameEvent) {
  Input::ListenToWindow();
  int count = 0;
  Owner owner;
  Input::Back().Subscribe(owner, [&] { ++count; });
  Press(SDLK_ESCAPE);
  Press(SDLK_AC_BACK);
  EXPECT_EQ(count, 2);
  EXPECT_FALSE(Input::IsKeyDown(Key::Escape));
}

TEST(WindowInput, KeysThatAnswerQuestionsDontRepeat) {
  struct Counter : TextInputListener {
    int keys = 0;
    ~Counter() { Input::SetFocus(nullptr); }
    void OnKey(const InputEvent&) override { ++keys; }
    void OnText(const std::string&) override {}
    void OnCompose(const InputEvent&) override {}
    void OnFocusLost(bool) override {}
  };
  Input::ListenToWindow();
  const auto hold = [](SDL_Keycode code) {
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.sym = code;
    for (int i = 0; i < 3; ++i) {
      Window::Events()(event);
      event.key.repeat = 1;
    }
    World::Step(0.03);
  };
  int backs = 0;
  Owner owner;
  Input::Back().Subscribe(owner, [&] { ++backs; });
  hold(SDLK_ESCAPE);
  hold(SDLK_AC_BACK);
  EXPECT_EQ(backs, 2);
  for (const auto& [code, times] : {std::pair{SDLK_RETURN, 1}, {SDLK_KP_ENTER, 1}, {SDLK_TAB, 1}, {SDLK_LEFT, 3}}) {
    Counter counter;
    Input::SetFocus(&counter);
    hold(code);
    EXPECT_EQ(counter.keys, times) << SDL_GetKeyName(code);
  }
}

TEST(WindowInput, LongCompositionsAreComplete) {
  Input::ListenToWindow();
  const std::string word = "わたしのなまえはなかのです";
  SDL_Event composed{.type = SDL_TEXTEDITING_EXT};
  composed.editExt.text = SDL_strdup(word.c_str());
  TextRecorder recorder;
  Input::SetFocus(&recorder);
  Window::Events()(composed);
  World::Step(0.03);
  EXPECT_EQ(recorder.recorded, "(" + word + ")");
}

TEST(WindowInput, ClosingTheWindowCommitsTheText) {
  Input::ListenToWindow();
  SDL_Event typed{.type = SDL_TEXTINPUT}, quit{.type = SDL_QUIT}, close{.type = SDL_WINDOWEVENT};
  SDL_strlcpy(typed.text.text, "みず", sizeof typed.text.text);
  close.window.event = SDL_WINDOWEVENT_CLOSE;
  for (const SDL_Event& end : {quit, close}) {
    TextRecorder recorder;
    Input::SetFocus(&recorder);
    Window::Events()(typed);
    Window::Events()(end);  // the event arrives in the same frame
    World::Step(0.03);
    EXPECT_EQ(recorder.recorded, "みず.");
  }
}

TEST(WindowInput, LateTextIsDroppedWhenTheNextFieldOpens) {
  // The window stays open: once the driver is unloaded, memory that it never frees counts as a leak.
  Window::Open({.Hidden = true});
  Input::ListenToWindow();
  for (int i = 0; i < 2; ++i) World::Step(0.03);
  SDL_Event late{.type = SDL_TEXTINPUT};
  SDL_strlcpy(late.text.text, "みず", sizeof late.text.text);
  SDL_PushEvent(&late);
  TextRecorder recorder;
  Input::SetFocus(&recorder);
  for (int i = 0; i < 2; ++i) World::Step(0.03);
  EXPECT_EQ(recorder.recorded, "");
}
