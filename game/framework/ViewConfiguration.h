#pragma once
#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Sizes of screen and canvases. Screens are designed for 568 x 320 canvas units.
class ViewConfiguration {
 public:
  static constexpr Vec2 BaseReferenceResolution{568, 320};
  static constexpr float BaseReferenceResolutionWidth = 568, BaseReferenceResolutionHeight = 320;
  static constexpr int NPCTalkSpeed = 3000;
  static constexpr float SkelScale = 100 / 3.f;  // scale of skeletons on canvases

  static inline Vec2 CanvasSize = BaseReferenceResolution;
  static inline Vec2 CanvasScale{1, 1};
  static inline float EffectCanvasScale = 1;

  // Returns rendered pixels, as in touches and all other screen positions.
  static float ScreenWidth();
  static float ScreenHeight();
  static Vec2 AreaCameraZoomCenter();
  static float CanvasWidth() { return CanvasSize.x; }
  static float CanvasHeight() { return CanvasSize.y; }
  /// Converts a distance from pixels to canvas units.
  static float ToCanvas(float pixels) { return pixels * CanvasWidth() / ScreenWidth(); }
  static Vec2 ToCanvas(Vec2 pixels) { return pixels * CanvasSize / Vec2{ScreenWidth(), ScreenHeight()}; }
  static float CanvasScaleX() { return CanvasScale.x; }
  static float CanvasScaleY() { return CanvasScale.y; }

  static float CurrentDpi();  // returns at most 400
  static float DpiRate();     // the device's DPI divided by CurrentDpi()
  static int DevicePixelRatio();

  // Margins that a notch or round corners cover, in canvas units.
  static float SafeAreaLeft();
  static float SafeAreaRight();
  static float SafeAreaTop() { return 0; }
  static float SafeAreaBottom();
  static float SafeAreaWidth() { return CanvasWidth() - SafeAreaLeft() - SafeAreaRight(); }
  static float SafeAreaHeight() { return CanvasHeight() - SafeAreaTop() - SafeAreaBottom(); }
  static bool IsNotch();
  static float SafeAreaFeelingLeft() { return SafeAreaLeft() * 0.1f; }
  static float SafeAreaFeelingRight() { return SafeAreaRight() * 0.5f; }
  static constexpr float NotchAddDuration = 0;
};

/// Sets the rendering resolution: that of the device, or less to save memory and on very large screens.
class ResolutionSettings {
 public:
  static void Initialize();
  static void UpdateQualitySetting(bool forceLow);
  /// Returns the rendering resolution for a screen of `native` pixels.
  static Vec2 SizeFor(Vec2 native, bool low);
  static int NativeScreenWidth();
  static int NativeScreenHeight();
  static bool HighResolution();
};

}  // namespace Halvo
