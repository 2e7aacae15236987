#pragma once
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// Downloads that are needed before an area can be shown. Asks the player about large ones, and shows the progress.
///
///   if (PlaceDownload::IsMuch(bytes) && !co_await _download.Ask(Main(), "2.5MB", "AreaEnter")) co_return false;
///   _download.Show(Main(), bytes);
class PlaceDownload final : SceneCalls {
 public:
  static constexpr double MEGABYTE = 1024 * 1024;
  /// Returns whether the player must be asked before.
  static bool IsMuch(int64_t bytes) { return double(bytes) > MEGABYTE; }

  /// Shows the question and returns the player's answer. The question closes if the caller is cancelled.
  Task<bool> Ask(IMainPresenter& main, std::string size, std::string way);
  void Answer(bool agrees) { _answer.TrySet(agrees); }

  /// Shows the progress until everything has been downloaded or Hide() is called. The device stays awake meanwhile.
  void Show(IMainPresenter& main, int64_t bytes);
  void Hide();

 private:
  IMainPresenter& Main() const override { return *_main; }
  void ShowProgress() const;

  WeakRef<IMainPresenter> _main;
  AsyncResult<bool> _answer;
  ScopedSubscription _loaded, _size;
  Owner _owner;
};

}  // namespace Halvo
