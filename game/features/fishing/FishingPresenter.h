#pragma once
#include "game/features/fishing/FishingModel.h"
#include "game/features/fishing/FishingView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/PlaceDownload.h"
#include "game/framework/WayOut.h"

namespace Halvo {

class FishingFishManager;
class FishingHud;
class FishingItems;
class FishingOpening;
class FishingWindows;

/// Presenter of a fishing spot: arriving, leaving, and all requests to the server.
class FishingPresenter final : public BasePresenter, public IFishingPresenter {
 public:
  std::string SceneName() const override { return "Fishing"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  /// Opens a spot. Also works while another spot is open.
  void OpenScene(std::shared_ptr<AreaEnterData> area);
  /// Requests the fish of this spot, because they may have changed. Waits until no fish is on the line, unless
  /// `immediate`.
  void RequestFishingAreaStatus(bool immediate);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view, _hud, _avatarView);
  }

 private:
  // ---- IFishingPresenter
  void ResetGardenArea() override;
  void HideFishingInfoScene() override;
  void SetLoadingText(std::string text) override;
  void HideLoading() override;
  Task<bool> CheckDownloadSize(std::string megabytes) override;
  void SetupDownloadState(int64_t bytes) override { _download.Show(Main(), bytes); }
  Task<> AwaitPictures(Task<> loading) override { return WithWayOut(Main(), std::move(loading)); }
  void HideDownloadState() override { _download.Hide(); }
  void StartAvatarSetting() override;
  void EndAvatarSetting() override;
  void UpdateAvatarSortingOrder() override;
  void EndAreaLoad() override;
  void ShowErrorToast(std::string message) override { BasePresenter::ShowErrorToast(std::move(message)); }
  int GetBaitCurrent() const override { return _model.BaitData->Current; }
  void ShowAbundanceWindow() override;
  Task<> RequestFishingFishNibble(std::string hash) override;
  Task<FishingCatch> RequestFishingCatch(std::string hash) override;
  Task<> RequestFishingCatchFailure(std::string hash) override;
  Task<> RequestFishingAreaStatusNow() override;

  // ---- Arriving and leaving
  Task<> Arrive(std::shared_ptr<AreaEnterData> area);
  void HideFishing();
  void GoHome(bool isCancel);
  void StartLeaving(bool isCancel);
  Task<> Leave(bool isCancel);
  FishingCatch Take(const FishingCatchSuccessData& caught);
  Task<> AskAreaStatus();

  FishingFishManager& Fish() const;
  FishingOpening& Opening() const;
  FishingItems& Items() const;
  FishingWindows& Windows() const;
  int AvatarOrder() const;

  WeakRef<FishingView> _view;
  WeakRef<FishingHud> _hud;
  WeakRef<FishingAvatarView> _avatarView;
  FishingModel _model;
  PlaceDownload _download;
  ScreenLock _below;
  TaskHandle _status;
  bool _fixRequestFishingAreaStatus = false;  // the fish were requested during this visit
  ScopedSubscription _arriving, _leaving;
};

}  // namespace Halvo
