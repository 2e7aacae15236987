#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Lets a screen follow the device into portrait, and brings the game back to landscape.
class RotateUtility {
 public:
  static void AllowPortrait();
  static void DenyPortrait();
  static void SetPortrait();
  static void SetLandscapeLeft();
  static void SetLandscapeRight();
  static void SetLandscapeAutoRotation();
};

/// Tells the scenes that move their UI for it that an area is about to open.
class UIMotionUtility {
 public:
  static void SetMainPresenter(WeakRef<IMainPresenter> mainPresenter) { _mainPresenter = std::move(mainPresenter); }
  static bool IsSelfArea() { return _mainPresenter && _mainPresenter->IsSelfArea(); }
  static void WillEnterArea(bool isSelfArea);
  static void PipeWakeIfNotRunning(const ProjectScene& to, MethodName method, std::vector<CallValue> args = {}) {
    _mainPresenter->PipeScene({to, std::move(method), std::move(args)}, true);
  }
  static void Pipe(const ProjectScene& to, MethodName method, std::vector<CallValue> args = {}) {
    _mainPresenter->PipeScene({to, std::move(method), std::move(args)}, false);
  }

 private:
  static inline WeakRef<IMainPresenter> _mainPresenter;
};

}  // namespace Halvo
