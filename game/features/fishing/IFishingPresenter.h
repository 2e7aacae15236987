#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// What a fishing spot asks of its presenter, who alone talks to the server and to other scenes.
class IFishingPresenter {
 public:
  virtual ~IFishingPresenter() = default;

  // ---- coming and going
  virtual void ResetGardenArea() = 0;
  virtual void HideFishingInfoScene() = 0;
  virtual void SetLoadingText(std::string text) = 0;
  virtual void HideLoading() = 0;
  /// Whether the player agrees to load so many megabytes.
  virtual Task<bool> CheckDownloadSize(std::string megabytes) = 0;
  virtual void SetupDownloadState(int64_t bytes) = 0;
  virtual void HideDownloadState() = 0;
  virtual void StartAvatarSetting() = 0;
  virtual void EndAvatarSetting() = 0;
  virtual void UpdateAvatarSortingOrder() = 0;
  virtual void EndAreaLoad() = 0;
  virtual void ShowErrorToast(std::string message) = 0;

  // ---- things that help
  virtual int GetBaitCurrent() = 0;
  virtual void EndChumCountDown() = 0;
  virtual void ShowAbundanceWindow() = 0;

  // ---- the pull. All end, also if no answer comes. The hash is that of the fish's sign.
  virtual Task<> RequestFishingFishNibble(std::string hash) = 0;
  /// Hands the catch to the view first. False if there is none.
  virtual Task<bool> RequestFishingCatch(std::string hash) = 0;
  virtual Task<> RequestFishingCatchFailure(std::string hash) = 0;
  /// What swims here now. At once, or when the line is out of the water.
  virtual Task<> AwaitFishingAreaStatus() = 0;
};

}  // namespace Halvo
