#pragma once
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

class StartUIPresenter;

/// Fetches what every garden needs, once the player has agreed. New players see the story meanwhile. What is
/// interrupted begins again with the next touch.
class InitialDownload {
 public:
  explicit InitialDownload(StartUIPresenter& presenter) : _presenter(presenter) {}

  /// With doCheck it first looks whether there is anything new.
  void Begin(bool doCheck, bool isNew);
  /// The player's answer.
  void SetContinue(bool isContinued) { _continueDownload = isContinued; }
  /// The player has declined, or it has failed.
  bool IsCancelled() const { return _continueDownload == false; }

 private:
  Task<> Run(bool doCheck, bool isNew);
  /// Whether the game can go on with what there is then.
  Task<bool> Ask(bool doCheck);
  Task<> DownloadWithPrologue(int64_t size);
  Task<> DownloadAgain(int64_t size);
  Task<> Download(int64_t size);
  void ShowProgress();

  StartUIPresenter& _presenter;
  std::optional<bool> _continueDownload;
  ScopedSubscription _running;
};

}  // namespace Halvo
