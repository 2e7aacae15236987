#pragma once
#include "game/framework/SceneCalls.h"

namespace Halvo {

/// What has to come before a place can be shown: the player is asked if it is much, and sees how far it has come.
///
///   if (PlaceDownload::IsMuch(bytes) && !co_await _download.Ask(Main(), "2.5MB", "AreaEnter")) co_return false;
///   _download.Show(Main(), bytes);
class PlaceDownload final : SceneCalls {
 public:
  static constexpr double MEGABYTE = 1024 * 1024;
  /// Less than this comes without a question.
  static bool IsMuch(int64_t bytes) { return double(bytes) > MEGABYTE; }

  /// What the player says. The question goes with whoever asks it: nobody would hear the answer.
  Task<bool> Ask(IMainPresenter& main, std::string size, std::string way);
  void Answer(bool agrees) { _answer.TrySet(agrees); }

  /// Until all is there, or until it is hidden. The screen stays awake.
  void Show(IMainPresenter& main, int64_t bytes);
  void Hide();

 private:
  IMainPresenter& Main() const override { return *_main; }
  void Tell() const;

  WeakRef<IMainPresenter> _main;
  AsyncResult<bool> _answer;
  ScopedSubscription _loaded, _size;
  Owner _owner;
};

}  // namespace Halvo
