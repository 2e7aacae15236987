#include "game/framework/MotionNotices.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"

namespace Halvo {

// ---- turning the screen

namespace {

constexpr double POLL_SECONDS = 0.1;

Slot following;
Orientation before = Orientation::Auto;  // it began

void Set(Orientation wanted) {
  Device& device = Device::Now();
  if (device.ScreenOrientation() != wanted) device.SetScreenOrientation(wanted);
  const ScreenFacts screen = device.Screen();
  const bool upright = screen.Width < screen.Height;
  if (upright != (wanted == Orientation::Portrait))
    device.SetResolution(screen.Height, screen.Width, screen.FullScreen);
}

void Follow() {
  switch (Device::Now().HeldAs()) {
    case Orientation::Portrait:
    case Orientation::PortraitUpsideDown: return Set(Orientation::Portrait);
    case Orientation::LandscapeLeft:
    case Orientation::LandscapeRight: return Set(Device::Now().HeldAs());
    default: return;
  }
}

}  // namespace

void RotateUtility::SetPortrait() { Set(Orientation::Portrait); }
void RotateUtility::SetLandscapeLeft() { Set(Orientation::LandscapeLeft); }
void RotateUtility::SetLandscapeRight() { Set(Orientation::LandscapeRight); }
void RotateUtility::SetLandscapeAutoRotation() { Set(Orientation::Auto); }

void RotateUtility::AllowPortrait() {
  before = Device::Now().ScreenOrientation();
  following = Every(World::Root(), POLL_SECONDS, Follow);
}

void RotateUtility::DenyPortrait() {
  if (!following.Active()) return;
  following.End();
  const Orientation held = Device::Now().HeldAs();
  const bool known = held == Orientation::LandscapeLeft || held == Orientation::LandscapeRight;
  Set(known ? held : before == Orientation::LandscapeRight ? before : Orientation::LandscapeLeft);
  AfterFrames(World::Root(), 1, SetLandscapeAutoRotation);
}

// ---- notices

void UIMotionUtility::WillEnterArea(bool isSelfArea) {
  PipeWakeIfNotRunning(ProjectScene::Area(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::AreaUI(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "WillEnterArea", {isSelfArea});
}

}  // namespace Halvo
