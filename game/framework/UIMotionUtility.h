#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Lets the screen rotate to portrait together with the device, and returns it to landscape.
class RotateUtility {
 public:
  static void AllowPortrait();
  static void DenyPortrait();
  static void SetPortrait();
  static void SetLandscapeLeft();
  static void SetLandscapeRight();
  static void SetLandscapeAutoRotation();
};

/// Notifies the scenes that animate their UI when another area is about to open.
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
