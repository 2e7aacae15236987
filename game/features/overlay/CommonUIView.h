#pragma once
#include "game/features/overlay/CountdownHeaders.h"
#include "game/features/overlay/SystemWindows.h"
#include "game/features/overlay/YRLoading.h"
#include "game/features/overlay/YRMiniLoading.h"
#include "game/features/overlay/YRToast.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRItemWindow.h"
#include "game/ui/windows/YRConfirmWindow.h"
#include "game/ui/windows/YRWebView.h"

namespace Halvo {

/// All that may lie over any other screen.
class CommonUIView final : public BaseView {
 public:
  WeakRef<Halvo::ReloadView> ReloadView;
  WeakRef<YRLoading> Loading;
  WeakRef<YRItemWindow> ItemWindow;
  WeakRef<PCItemTransferView> PcItemTransferView;
  WeakRef<Halvo::LevelUpView> LevelUpView;
  WeakRef<Halvo::ResourceDownLoadConfirmWindow> ResourceDownLoadConfirmWindow;
  WeakRef<MaintenanceView> Maintenance;
  WeakRef<ForceUpdateWindow> ForceUpdate;
  WeakRef<Halvo::InquiryView> InquiryView;
  WeakRef<YRConfirmWindow> ReviewConfirmWindow, LeaveConfirm;
  WeakRef<Halvo::SystemRequirementsAlertWindow> SystemRequirementsAlertWindow;
  WeakRef<AccountStoppedView> AccountStoppedError;
  WeakRef<YRWebView> AuthWebView;  // where players log in; none until it is wanted

  void Initialize(const std::string& sceneName) override;

  // ---- waiting. Who wants to load asks first; while somebody else loads the answer is no.
  bool StandbyAppAwakeLoading();
  bool StandbyLoading();
  void StartLoading(TipsType tipsType, bool doMotion, float alpha);
  void HideLoading(bool doMotion);
  /// As long as anybody holds it, it stays.
  void HoldLoading(TipsType tipsType, bool doMotion);
  void ReleaseLoading(bool doMotion);
  /// Somebody else will hide it.
  void HandOverLoading() { _loadingHolds = std::max(0, _loadingHolds - 1); }
  void ForgetLoadingHolds() { _loadingHolds = 0; }
  bool IsLoadingHeld() const { return _loadingHolds > 0; }
  /// From the start to the hiding.
  bool IsActiveLoading() const { return _isActiveLoading; }
  /// What is being done. As long as that changes, something goes on; else the player is offered to load the game anew.
  void SetWorkingText(const std::string& text);
  void UpdateDownloadState(const std::string& state);
  void StandbyMiniLoading();
  void StartMiniLoading() { _miniLoading->StartAnimation(); }
  void HideMiniLoading();
  bool IsActiveMiniLoading() const { return _miniLoading->IsActive(); }

  // ---- short messages
  void ShowErrorToast(std::string message);
  void ShowToast(std::string message);
  void HideErrorToast() { _toast->HideImmediate(); }
  void SetAndroidReviewConfirmWindow();

  // ---- web pages
  void OpenLink(const std::string& url);
  void CreateZamuAuthPage();
  void HideZamuLoginPage();

  // ---- pictures
  /// The element alone, three times as large. It stays on the canvas for such pictures.
  TextureRef CreateSaveImageToLocal(BaseUIComponent& target, int w, int h);
  /// All that the screen shows.
  Task<> CaptureRawForLocalSave(TextureRef texture);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, ReloadView, Loading, ItemWindow, PcItemTransferView, LevelUpView, ResourceDownLoadConfirmWindow,
           Maintenance, ForceUpdate, InquiryView, ReviewConfirmWindow, SystemRequirementsAlertWindow,
           AccountStoppedError, LeaveConfirm, _miniLoading, _toast);
  }

 private:
  void PlaceToast(float y);
  bool Standby();
  void NoteProgress();
  void OfferReload();
  void LogLoadingTime() const;

  WeakRef<YRMiniLoading> _miniLoading;
  WeakRef<YRToast> _toast;
  bool _isActiveLoading = false;
  int _loadingHolds = 0;
  std::string _progress;
  ScopedSubscription _progressPatience;
  bool _isReloadOffered = false;
  double _loadingTime = 0;  // when somebody last began to wait
};

}  // namespace Halvo
