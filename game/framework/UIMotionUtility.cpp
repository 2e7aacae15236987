#include "game/framework/UIMotionUtility.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"

namespace Halvo {

// ---- rotating the screen

namespace {

constexpr double POLL_SECONDS = 0.1;

ScopedSubscription following;
Orientation before = Orientation::Auto;  // orientation before AllowPortrait()

void Set(Orientation wanted) {
  Device& device = Device::Current();
  if (device.ScreenOrientation() != wanted) device.SetScreenOrientation(wanted);
  const ScreenInfo screen = device.Screen();
  const bool upright = screen.Width < screen.Height;
  if (upright != (wanted == Orientation::Portrait))
    device.SetResolution(screen.Height, screen.Width, screen.FullScreen);
}

void Follow() {
  switch (Device::Current().PhysicalOrientation()) {
    case Orientation::Portrait:
    case Orientation::PortraitUpsideDown: return Set(Orientation::Portrait);
    case Orientation::LandscapeLeft:
    case Orientation::LandscapeRight: return Set(Device::Current().PhysicalOrientation());
    default: return;
  }
}

}  // namespace

void RotateUtility::SetPortrait() { Set(Orientation::Portrait); }
void RotateUtility::SetLandscapeLeft() { Set(Orientation::LandscapeLeft); }
void RotateUtility::SetLandscapeRight() { Set(Orientation::LandscapeRight); }
void RotateUtility::SetLandscapeAutoRotation() { Set(Orientation::Auto); }

void RotateUtility::AllowPortrait() {
  before = Device::Current().ScreenOrientation();
  following = Every(World::GlobalOwner(), POLL_SECONDS, Follow);
}

void RotateUtility::DenyPortrait() {
  if (!following.Active()) return;
  following.Cancel();
  const Orientation held = Device::Current().PhysicalOrientation();
  const bool known = held == Orientation::LandscapeLeft || held == Orientation::LandscapeRight;
  Set(known ? held : before == Orientation::LandscapeRight ? before : Orientation::LandscapeLeft);
  AfterFrames(World::GlobalOwner(), 1, SetLandscapeAutoRotation);
}

// ---- entering an area

void UIMotionUtility::WillEnterArea(bool isSelfArea) {
  PipeWakeIfNotRunning(ProjectScene::Area(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::AreaUI(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "WillEnterArea");
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "WillEnterArea", {isSelfArea});
}

}  // namespace Halvo
