#pragma once
#include "engine/async/Task.h"
#include "game/protocol/commands/Fishing.h"

namespace Halvo {

/// Result of pulling in a fish.
struct FishingCatch {
  std::shared_ptr<FishingFishData> Fish, AbundanceFish;  // caught fish, and a second one in bonus times; or null
  DataList<DropData> Drops;
  DataList<QuestCompleteData> HiddenQuests, Quests;
};

/// Requests of the fishing view to its presenter, which alone talks to the server and to other scenes.
class IFishingPresenter {
 public:
  virtual ~IFishingPresenter() = default;

  // ---- Arriving and leaving
  virtual void ResetGardenArea() = 0;
  virtual void HideFishingInfoScene() = 0;
  virtual void SetLoadingText(std::string text) = 0;
  virtual void HideLoading() = 0;
  /// Asks the player whether to download so many megabytes.
  virtual Task<bool> CheckDownloadSize(std::string megabytes) = 0;
  virtual void SetupDownloadState(int64_t bytes) = 0;
  virtual void HideDownloadState() = 0;
  /// Awaits files of the spot. Throws a PlayerLeft if the player doesn't want to wait.
  virtual Task<> AwaitPictures(Task<> loading) = 0;
  virtual void StartAvatarSetting() = 0;
  virtual void EndAvatarSetting() = 0;
  virtual void UpdateAvatarSortingOrder() = 0;
  virtual void EndAreaLoad() = 0;
  virtual void ShowErrorToast(std::string message) = 0;

  // ---- Fishing. Each task ends even without a reply. `hash` identifies the fish
  virtual int GetBaitCurrent() const = 0;
  virtual void ShowAbundanceWindow() = 0;
  virtual Task<> RequestFishingFishNibble(std::string hash) = 0;
  /// Returns an empty result if the fish has escaped.
  virtual Task<FishingCatch> RequestFishingCatch(std::string hash) = 0;
  virtual Task<> RequestFishingCatchFailure(std::string hash) = 0;
  /// Requests the fish that are at the spot now. Ignored after the first time in a visit.
  virtual Task<> RequestFishingAreaStatusNow() = 0;
};

}  // namespace Halvo
