#pragma once
#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Screens are laid out for 568 x 320 units. These values tell what that becomes on this device.
class ViewConfiguration {
 public:
  static constexpr Vec2 BaseReferenceResolution{568, 320};
  static constexpr float BaseReferenceResolutionWidth = 568, BaseReferenceResolutionHeight = 320;
  static constexpr int NPCTalkSpeed = 3000;
  static constexpr float SkelScale = 100 / 3.f;  // of skeletons among the UI

  static inline Vec2 CanvasSize = BaseReferenceResolution;
  static inline Vec2 CanvasScale{1, 1};
  static inline float EffectCanvasScale = 1;

  // In the pixels that are drawn. Touches and places on the screen count in them, too.
  static float ScreenWidth();
  static float ScreenHeight();
  static Vec2 AreaCameraZoomCenter();
  static float CanvasWidth() { return CanvasSize.x; }
  static float CanvasHeight() { return CanvasSize.y; }
  /// A distance on the screen, as what lies on a canvas has to go it.
  static float ToCanvas(float pixels) { return pixels * CanvasWidth() / ScreenWidth(); }
  static Vec2 ToCanvas(Vec2 pixels) { return pixels * CanvasSize / Vec2{ScreenWidth(), ScreenHeight()}; }
  static float CanvasScaleX() { return CanvasScale.x; }
  static float CanvasScaleY() { return CanvasScale.y; }

  static float CurrentDpi();  // at most 400
  static float DpiRate();     // what is above that
  static int DevicePixelRatio();

  // What a notch and round corners take from each edge, in canvas units.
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

/// How many pixels the game draws: those of the device, fewer to save memory or where there are very many.
class ResolutionSettings {
 public:
  static void Initialize();
  static void UpdateQualitySetting(bool forceLow);
  /// What a screen of this size is drawn at.
  static Vec2 SizeFor(Vec2 native, bool low);
  static int NativeScreenWidth();
  static int NativeScreenHeight();
  static bool HighResolution();
};

}  // namespace Halvo
