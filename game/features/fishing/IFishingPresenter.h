#pragma once
#include "engine/async/Task.h"
#include "game/protocol/commands/Fishing.h"

namespace Halvo {

/// What the server says of a pull.
struct FishingCatch {
  std::shared_ptr<FishingFishData> Fish, AbundanceFish;  // the second one in a bumper time
  DataList<DropData> Drops;
  DataList<QuestCompleteData> HiddenQuests, Quests;
};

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

  // ---- fishing. Each task ends, also if no answer comes. The hash is that of the fish's sign
  virtual int GetBaitCurrent() const = 0;
  virtual void ShowAbundanceWindow() = 0;
  virtual Task<> RequestFishingFishNibble(std::string hash) = 0;
  /// Without a fish if it got away.
  virtual Task<FishingCatch> RequestFishingCatch(std::string hash) = 0;
  virtual Task<> RequestFishingCatchFailure(std::string hash) = 0;
  /// What swims here now. Asked at most once in each visit.
  virtual Task<> RequestFishingAreaStatusNow() = 0;
};

}  // namespace Halvo
