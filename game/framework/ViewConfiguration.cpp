#include "game/framework/ViewConfiguration.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/render/Sprite.h"
#include "engine/render/Window.h"
#include "engine/scene/World.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {
namespace {

constexpr float PIXELS_PER_UNIT = 3;  // pixels per canvas unit, for the safe area of every device
constexpr Margins NOTCH{.Top = 0, .Right = 44, .Bottom = 21, .Left = 44};

Vec2 PresentSize() {
  const ScreenInfo screen = Device::Current().Screen();
  return {float(screen.Width), float(screen.Height)};
}

Margins SafeInsets() {
  if (LocalDebugPreferences::NotchMode.Get()) return NOTCH;
  const ScreenInfo screen = Device::Current().Screen();
  return {.Top = 0,
          .Right = (float(screen.Width) - screen.SafeArea.w - screen.SafeArea.x) / PIXELS_PER_UNIT,
          .Bottom = (float(screen.Height) - screen.SafeArea.h) / PIXELS_PER_UNIT,
          .Left = screen.SafeArea.x / PIXELS_PER_UNIT};
}

}  // namespace

float ViewConfiguration::ScreenWidth() { return Screen::Size().x; }
float ViewConfiguration::ScreenHeight() { return Screen::Size().y; }
Vec2 ViewConfiguration::AreaCameraZoomCenter() { return Vec2{ScreenWidth(), ScreenHeight()} * 0.5f; }

float ViewConfiguration::CurrentDpi() { return std::min(Device::Current().Screen().Dpi, 400.f); }
float ViewConfiguration::DpiRate() { return CurrentDpi() > 0 ? Device::Current().Screen().Dpi / CurrentDpi() : 1; }

int ViewConfiguration::DevicePixelRatio() {
  constexpr std::string_view FINE[]{"iPhone7,1",  "iPhone8,2",  "iPhone9,2",  "iPhone9,4",  "iPhone10,2", "iPhone10,3",
                                    "iPhone10,5", "iPhone10,6", "iPhone11,2", "iPhone11,4", "iPhone11,6"};
  return std::ranges::find(FINE, Device::Current().GetSystemInfo().Model) == std::end(FINE) ? 2 : 3;
}

float ViewConfiguration::SafeAreaLeft() { return SafeInsets().Left; }
float ViewConfiguration::SafeAreaRight() { return SafeInsets().Right; }
float ViewConfiguration::SafeAreaBottom() { return SafeInsets().Bottom; }
bool ViewConfiguration::IsNotch() { return SafeInsets() != Margins(); }

// ---- resolution

namespace {

constexpr Vec2 MAX_SCREEN{1900, 1080};
constexpr float LOWSPEC = 0.75f;

Vec2 native{};

float Clamp(float value, float min, float max) { return value < min ? min : std::min(value, max); }

}  // namespace

void ResolutionSettings::Initialize() {
  if (native.x == 0 || native.y == 0) native = PresentSize();
  static ScopedSubscription following;
  following = Window::Resized().Subscribe(World::GlobalOwner(), [](Vec2 size) {
    native = size;
    UpdateQualitySetting(false);
  });
  UpdateQualitySetting(false);
}

Vec2 ResolutionSettings::SizeFor(Vec2 native, bool low) {
  const Vec2 wanted = native * (low ? LOWSPEC : 1), min = native * LOWSPEC;
  const float width = Clamp(wanted.x, min.x, MAX_SCREEN.x), height = Clamp(wanted.y, min.y, MAX_SCREEN.y);
  float scale = wanted.x > width ? width / wanted.x : 1;
  if (height < wanted.y * scale) scale = std::min(1.f, height / wanted.y);
  return {std::nearbyint(wanted.x * scale), std::nearbyint(wanted.y * scale)};
}

void ResolutionSettings::UpdateQualitySetting(bool forceLow) {
  if (Device::Current().GetSystemInfo().Graphics.find("Tegra 3") != std::string::npos) {
    return Engine::Log::Warning("Tegra 3 ではこの機能は無効です。");
  }
  const bool isLow = LocalPreferences::LowMemoryMode.Get();
  Atlas::SetLowMemory(isLow);
  const Vec2 size = SizeFor(native, forceLow || isLow);
  if (size.x > 0 && size.y > 0)
    Device::Current().SetResolution(int(size.x), int(size.y), Device::Current().Screen().FullScreen);
}

int ResolutionSettings::NativeScreenWidth() { return int(native.x); }
int ResolutionSettings::NativeScreenHeight() { return int(native.y); }
bool ResolutionSettings::HighResolution() { return native.x > MAX_SCREEN.x || native.y > MAX_SCREEN.y; }

}  // namespace Halvo
