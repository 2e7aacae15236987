#pragma once
#include "game/core/services/VeskJobQueue.h"
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Jobs that lock and unlock touches on the whole screen within a job queue.
class LockScreenJob final : public VeskJob {
 public:
  explicit LockScreenJob(IMainPresenter& mainPresenter) : _mainPresenter(mainPresenter) {}
  void Execute() override {
    _mainPresenter.PipeScene({ProjectScene::CommonUI(), "LockLocalScreen"}, false);
    Complete();
  }

 private:
  IMainPresenter& _mainPresenter;  // outlives all jobs
};

class UnlockScreenJob final : public VeskJob {
 public:
  explicit UnlockScreenJob(IMainPresenter& mainPresenter) : _mainPresenter(mainPresenter) {}
  void Execute() override {
    _mainPresenter.PipeScene({ProjectScene::CommonUI(), "UnlockLocalScreen"}, false);
    Complete();
  }

 private:
  IMainPresenter& _mainPresenter;
};

}  // namespace Halvo
