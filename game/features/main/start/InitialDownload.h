#pragma once
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

class StartUIPresenter;

/// Downloads what every garden needs, after asking the player. New players watch the prologue meanwhile. After an
/// interruption, the next touch at the title starts the download again.
class InitialDownload {
 public:
  explicit InitialDownload(StartUIPresenter& presenter) : _presenter(presenter) {}

  /// `doCheck`: first updates the lists of files.
  void Begin(bool doCheck, bool isNew);
  /// Sets the player's answer to the question.
  void SetContinue(bool isContinued) { _continueDownload = isContinued; }
  /// Returns whether the player has declined, or the download has failed.
  bool IsCancelled() const { return _continueDownload == false; }

 private:
  Task<> Run(bool doCheck, bool isNew);
  /// Updates the lists of files.
  Task<> CheckLists();
  /// Asks the player unless the download is small. Returns whether to download.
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
