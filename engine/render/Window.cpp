#include "engine/render/Window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/async/Lifecycle.h"
#include "engine/base/Uptime.h"
#include "engine/data/Resources.h"
#include "engine/device/LocalDevice.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Gpu.h"
#include "engine/render/TextureSource.h"

namespace Engine {
namespace {

constexpr double FRAME = 1.0 / 30;
// Seconds per frame while minimised: the longest frame with which the game's clock keeps up.
constexpr double HIDDEN_FRAME = 0.1;
// Seconds per frame behind a loading screen. Loading takes many frames, since it goes on with one reply or file in
// each, but few of them are drawn.
constexpr double LOADING_FRAME = 1.0 / 240;
constexpr int SMALLEST_WIDTH = 426, SMALLEST_HEIGHT = 240;
// Seconds of each frame for uploading textures: few, so that frames stay short, but more behind a loading screen.
constexpr double UPLOADING = FRAME / 60, BUSY_UPLOADING = FRAME / 2;
constexpr Colour BARS = Colour::Rgb(0x4A3020);  // beside the screen, if the window has another aspect ratio

std::atomic<Vec2> size{Vec2{1136, 640}};  // atomic, since loading threads read it
Gpu::Size windowSize{1, 1};
Vec2 initialSize;            // size of the window when it was opened, for its aspect ratio
Box screenArea{0, 0, 1, 1};  // where the screen lies in the window, in pixels from the lower left
Margins insets;
float dpi = 160;

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isHidden = false, isQuitting = false, isAsleep = false;
/// Everything that determines the window's picture. If it is the same as for the last frame, nothing is drawn.
struct Shown {
  Vec2 pixels;
  Colour background;
  uint64_t changes = 0;  // Gpu::Changes()
  bool good = false;     // false if the window may have lost its picture
};
Painter painters[2];
Painter *painter = &painters[0], *shownPainter = &painters[1];
Shown shown;
Queue capturing;  // tasks that wait for the picture of this frame
Picture captured;

class Capture final : public Detail::SuspendedWaiter {
 public:
  Picture await_resume() const { return captured; }

 private:
  void Suspend() override { capturing.Add(*this); }
};
struct DrawnFrame {
  auto operator co_await() const { return Capture(); }
};

[[noreturn]] void Fail(const std::string& what) {
  const std::string text = what + ": " + SDL_GetError();
  Window::Close();
  throw std::runtime_error(text);
}

/// Returns whether SDL has chosen a driver without a display, as it does if there is no better one.
bool IsHeadless(std::string_view driver) { return driver == "offscreen" || driver == "dummy" || driver == "evdev"; }

/// Passes the window's properties to engine/device, which can then change some of them.
void ConnectDevice() {
  auto& port = WindowPort::Instance();
  const auto text = [](GLenum name) {
    const auto* value = glGetString(name);
    return std::string(value ? reinterpret_cast<const char*>(value) : "unknown");
  };
  port.Graphics = text(GL_RENDERER);
  port.GraphicsVendor = text(GL_VENDOR);
  port.GraphicsVersion = text(GL_VERSION);
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &port.LargestTexture);
  port.Dpi = dpi;
  port.Resize = [](int width, int height, bool fullScreen) {
    Screen::SetSize({float(width), float(height)});
    Window::SetFullScreen(fullScreen);
  };
  port.StayAwake = [](bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); };
  port.SetClipboardText = [](const std::string& copied) { SDL_SetClipboardText(copied.c_str()); };
  port.GetClipboardText = [] {
    const std::unique_ptr<char, void (*)(void*)> copied(SDL_GetClipboardText(), SDL_free);
    return std::string(copied ? copied.get() : "");
  };
}

bool IsFullScreen() { return (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0; }

void UpdateSize() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  if (width <= 0 || height <= 0) return;
  const Gpu::Size before = std::exchange(windowSize, {width, height});
  if (before == windowSize) return;
  const float scale = std::min(float(width) / initialSize.x, float(height) / initialSize.y);
  const Vec2 screen{std::round(initialSize.x * scale), std::round(initialSize.y * scale)};
  screenArea = {std::floor((float(width) - screen.x) / 2), std::floor((float(height) - screen.y) / 2), screen.x,
                screen.y};
  Screen::SetSize(screen);
  WindowPort::Instance().Width = int(size.load().x);
  WindowPort::Instance().Height = int(size.load().y);
  if (before.width > 0) World::Post([screen] { Window::Resized()(screen); });
}

/// Shrinks the window if a desktop has less space between its panels. The window's frame takes space, too.
void FitDesktop() {
  SDL_Rect desktop;
  if (isHidden || SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &desktop)) return;
  SDL_PumpEvents();  // one of the events tells SDL the width of the frame
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  const Vec2 available{float(desktop.w - left - right), float(desktop.h - top - bottom)};
  const float scale = std::min(available.x / initialSize.x, available.y / initialSize.y);
  if (scale >= 1 || scale <= 0) return;
  const Vec2 fitting = initialSize * scale;
  SDL_SetWindowSize(window, int(fitting.x), int(fitting.y));
  SDL_SetWindowPosition(window, desktop.x + left + int(available.x - fitting.x) / 2,
                        desktop.y + top + int(available.y - fitting.y) / 2);
}

/// Pauses the game while the window is minimised. Some systems report that by more than one event.
void SetAsleep(bool on) {
  if (std::exchange(isAsleep, on) != on) World::Post([on] { World::Pause(on); });
}

/// Quits unless InterceptClose wants to ask the player first. Then shows the window, which may be minimised.
void CloseOrAsk() {
  bool isAsked = false;
  CatchAndLog([&] { isAsked = Window::InterceptClose(); });
  if (!isAsked) return Window::Quit();
  SDL_ShowWindow(window);
  SDL_RaiseWindow(window);
}

/// Handles events that concern the program. The game is notified later in the frame, together with other external
/// events.
void HandleEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT: Window::Quit(); break;
    case SDL_KEYDOWN:
      if (event.key.keysym.sym == SDLK_F11 && !event.key.repeat) {
        Window::SetFullScreen(!IsFullScreen());
      }
      break;
    case SDL_APP_WILLENTERBACKGROUND: SetAsleep(true); break;
    case SDL_APP_DIDENTERFOREGROUND: SetAsleep(false); break;
    case SDL_APP_LOWMEMORY: World::Post([] { World::LowMemory()(); }); break;
    case SDL_WINDOWEVENT:
      shown.good = false;  // the window may have been covered or resized
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) UpdateSize();
      if (event.window.event == SDL_WINDOWEVENT_CLOSE) World::Post(CloseOrAsk);
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) SetAsleep(true);
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) SetAsleep(false);
      if (event.window.event == SDL_WINDOWEVENT_MAXIMIZED) SetAsleep(false);
      if (event.window.event == SDL_WINDOWEVENT_SHOWN) SetAsleep(false);  // some systems send no other event
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) World::Post([] { World::Focus(true); });
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) World::Post([] { World::Focus(false); });
      break;
    default: break;
  }
}

void PollEvents() {
  if (!window) return;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    HandleEvent(event);
    Window::Events()(event);
  }
}

void FillScreen(Colour colour) {
  const Vec2 all = size;
  painter->Begin({{}, all});
  painter->Quad({}, {0, 0, all.x, all.y}, colour);
}

/// Returns whether the painter's picture differs from the one in the window. If so, it becomes `shownPainter`.
bool IsNew(Vec2 pixels, Colour background) {
  const bool same = shown.good && capturing.Empty() && shown.pixels == pixels && shown.background == background &&
                    shown.changes == Gpu::Changes() && shownPainter->SameAs(*painter);
  if (same) return false;
  std::swap(shownPainter, painter);
  shown.pixels = pixels;
  shown.background = background;
  shown.good = true;
  return true;
}

/// Creates the shared textures for masks and for textures that change. Their first use would take longer than a frame
/// otherwise.
void CreateSharedTextures() {
  const Vec2 pixels = size;
  Gpu::MakeMasks(painter->MaskSize(), int(std::min(pixels.x, pixels.y)));
  Texture(Picture(1, 1)).EnsureUploaded();
}

/// Returns whether this frame may be left out, as most are behind a loading screen.
bool IsTooSoon(bool isLoading) {
  using Time = std::chrono::steady_clock;
  static Time::time_point last;
  const auto now = Time::now();
  const bool isSoon = isLoading && capturing.Empty() && now - last < std::chrono::duration<double>(FRAME);
  if (!isSoon) last = now;
  return isSoon;
}

void Draw() {
  if (!window) return;
  const bool isLoading = Assets::HasHighPriority();  // a loading screen is shown, so long frames don't matter
  if (IsTooSoon(isLoading)) return;
  Texture::UploadSome(isLoading ? BUSY_UPLOADING : UPLOADING);
  if (isLoading) Gpu::PreparePictures();
  if (capturing.Empty() && SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) return;  // the window isn't visible
  const Vec2 pixels = size;
  painter->Clear();
  std::optional<Colour> background;
  for (const Camera* camera : Camera::All()) {
    if (!camera->Active()) continue;
    if (!background) background = camera->ClearColour.value_or(Colour{0, 0, 0, 1});
    else if (camera->ClearColour) FillScreen(*camera->ClearColour);
    DrawList::Paint(*camera, nullptr, pixels, *painter);
  }
  painter->Finish();
  CompressedTextureSource::UnpackAhead();  // what was found missing while painting
  const Colour clear = background.value_or(Colour{0, 0, 0, 1});
  if (!IsNew(pixels, clear)) return;
  Gpu::Draw(*shownPainter, {int(pixels.x), int(pixels.y)}, windowSize, clear);
  if (!isHidden) Gpu::FillWindow(screenArea, windowSize, BARS);
  shown.changes = Gpu::Changes();
  Queue waiting;
  while (Waiter* one = capturing.Pop()) waiting.Add(*one);
  if (!waiting.Empty()) captured = Window::Screenshot();
  SDL_GL_SwapWindow(window);
  while (Waiter* one = waiting.Pop()) one->Wake();
  captured = {};
}

}  // namespace

Vec2 Screen::Size() { return size; }
void Screen::SetSize(Vec2 pixels) {
  const auto good = [](float length) { return std::clamp(std::round(length), 1.f, float(Picture::MAX_SIZE)); };
  size = Vec2{good(pixels.x), good(pixels.y)};
  Atlas::Refine();
}
Margins Screen::Insets() { return insets; }
float Screen::Dpi() { return dpi; }

void Window::Open(const Settings& settings) {
  if (window) return;
  isHidden = settings.Hidden;
  if (isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  else SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  windowSize = {};
  initialSize = {float(settings.Width), float(settings.Height)};
  insets = settings.Insets;
  dpi = settings.Dpi;
  SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");           // SDL_QUIT then only comes from the system
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");           // otherwise a long composition arrives in pieces
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");             // otherwise the machine never locks or sleeps
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // otherwise the desktop loses its effects
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) Fail("there is no display");
  if (!settings.Hidden && !std::getenv("SDL_VIDEODRIVER") && IsHeadless(SDL_GetCurrentVideoDriver())) {
    SDL_SetError("no window system answers");
    Fail("there is no display");
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (settings.Resizable ? SDL_WINDOW_RESIZABLE : 0);
  window = SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.Width,
                            settings.Height, flags);
  if (!window) Fail("the window can't be opened");
  context = SDL_GL_CreateContext(window);
  if (!context) Fail("there is no OpenGL ES 3.0");
  SDL_SetWindowMinimumSize(window, std::min(SMALLEST_WIDTH, settings.Width),
                           std::min(SMALLEST_HEIGHT, settings.Height));
  FitDesktop();
  UpdateSize();
  shown = {};
  glClearColor(settings.InitialColour.r, settings.InitialColour.g, settings.InitialColour.b,
               1);  // fills the window while the rest is being prepared
  glClear(GL_COLOR_BUFFER_BIT);
  SDL_GL_SwapWindow(window);
  Gpu::Start();
  CreateSharedTextures();
  ConnectDevice();
  static const bool joined = [] {
    World::AddFrameFunction(Stage::Input, PollEvents);
    World::AddFrameFunction(Stage::Draw, Draw);
    return true;
  }();
  (void)joined;
}

void Window::Close() {
  Gpu::Stop();
  if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
  if (!window) return;
  SDL_DestroyWindow(std::exchange(window, nullptr));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return window != nullptr; }

double Window::SecondsPerFrame() {
  if (isAsleep) return HIDDEN_FRAME;
  return Assets::HasHighPriority() ? LOADING_FRAME : FRAME;
}

void Window::Run() {
  using Steady = std::chrono::steady_clock;
  isQuitting = false;
  Ticks last = Time::Uptime();  // counts on while the device sleeps
  auto next = Steady::now();
  const auto play = [&] {
    const auto now = Steady::now();
    const Ticks before = std::exchange(last, Time::Uptime());
    World::Step(std::chrono::duration<double>(last - before).count());
    const std::chrono::duration<double> frame(SecondsPerFrame());
    next = std::max(next + std::chrono::duration_cast<Steady::duration>(frame), now);
    std::this_thread::sleep_until(next);
  };
  while (!isQuitting) play();
  if (ShutdownBlocker::Any()) SDL_HideWindow(window);  // for the player, the game has ended
  for (const auto end = Steady::now() + std::chrono::seconds(SHUTDOWN_TIMEOUT_SECONDS);
       ShutdownBlocker::Any() && Steady::now() < end;)
    play();
  World::Quit();
}

void Window::Quit() { isQuitting = true; }
bool Window::IsQuitting() { return isQuitting; }

const Event<Vec2>& Window::Resized() {
  static const Event<Vec2> resized;
  return resized;
}

Vec2 Window::ToScreen(Vec2 part) {
  const Vec2 pixel{part.x * float(windowSize.width), (1 - part.y) * float(windowSize.height)};
  return (pixel - screenArea.Min()) / screenArea.Size() * size;
}

Vec2 Window::FromScreen(Vec2 pixel) {
  const Vec2 at = pixel / size * screenArea.Size() + screenArea.Min();
  return {at.x / float(windowSize.width), 1 - at.y / float(windowSize.height)};
}

const Event<SDL_Event>& Window::Events() {
  static const Event<SDL_Event> events;
  return events;
}

void Window::SetIcon(const Picture& icon) {
  if (!window || icon.Empty()) return;
  Picture upright(icon.Width, icon.Height);
  for (int y = 0; y < icon.Height; ++y) std::copy_n(&icon.At(0, icon.Height - 1 - y), icon.Width, &upright.At(0, y));
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(upright.Pixels.data(), upright.Width, upright.Height,
                                                                  32, upright.Width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

void Window::SetTitle(const std::string& title) {
  if (window) SDL_SetWindowTitle(window, title.c_str());
}

void Window::SetFullScreen(bool on) {
  static bool wasLarge = false;  // SDL itself doesn't restore the maximised state
  WindowPort::Instance().FullScreen = on;
  if (!window || IsFullScreen() == on) return;
  if (on) wasLarge = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
  SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!on && wasLarge) SDL_MaximizeWindow(window);
}

Picture Window::Screenshot() { return Gpu::Ready() ? Gpu::ReadScreen() : Picture(); }

Task<Picture> CaptureScreen() {
  if (Window::IsOpen()) co_return co_await DrawnFrame();
  co_await NextFrame(1, Phase::EndOfFrame);
  co_return Picture(int(size.load().x), int(size.load().y));  // blank: nothing was drawn
}

}  // namespace Engine
