#pragma once
#include "game/content/HighPriorityLoading.h"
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

/// View of everything that can be shown above the other scenes.
class CommonUIView final : public BaseView {
 public:
  WeakRef<Halvo::ReloadView> ReloadView;
  WeakRef<YRLoading> Loading;
  WeakRef<SilenceView> Silence;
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
  WeakRef<YRWebView> AuthWebView;  // login page, null until it is needed

  void Initialize(const std::string& sceneName) override;

  // ---- Loading screen. Call a Standby function before loading; it returns false while another scene is loading.
  bool StandbyAppAwakeLoading();
  bool StandbyLoading();
  void StartLoading(TipsType tipsType, bool doMotion, float alpha);
  void HideLoading(bool doMotion);
  /// Shows the loading screen until every caller has released it.
  void HoldLoading(TipsType tipsType, bool doMotion);
  void ReleaseLoading(bool doMotion);
  /// Ends a hold without hiding the screen. Another scene will hide it.
  void HandOverLoading() { _loadingHolds = std::max(0, _loadingHolds - 1); }
  void ForgetLoadingHolds() { _loadingHolds = 0; }
  bool IsLoadingHeld() const { return _loadingHolds > 0; }
  /// Returns whether the loading screen was started and not hidden since.
  bool IsActiveLoading() const { return _loading.has_value(); }
  /// Lets the player leave what is loading while the content host is silent, until the owner of `leave` is destroyed.
  void OfferWayOut(Callback<void()> leave) { _waysOut.push_back(std::move(leave)); }
  /// Shows what is being done. If neither this text nor the download state changes for 40 seconds, the player can
  /// reload the game.
  void SetWorkingText(const std::string& text);
  void UpdateDownloadState(const std::string& state);
  void StandbyMiniLoading();
  void StartMiniLoading() { _miniLoading->StartAnimation(); }
  void HideMiniLoading();
  bool IsActiveMiniLoading() const { return _miniLoading->IsActive(); }

  // ---- Short messages
  void ShowErrorToast(std::string message);
  void ShowToast(std::string message);
  void HideErrorToast() { _toast->HideImmediate(); }
  void SetAndroidReviewConfirmWindow();

  // ---- Web pages
  void OpenLink(const std::string& url);
  void CreateZamuAuthPage();
  void HideZamuLoginPage();

  // ---- Pictures
  /// Renders only this element at three times its size. It is moved to the canvas for such pictures and stays there.
  TextureRef CreateSaveImageToLocal(BaseUIComponent& target, int w, int h);
  /// Copies the whole screen into `texture`.
  Task<> CaptureRawForLocalSave(TextureRef texture);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, ReloadView, Loading, Silence, ItemWindow, PcItemTransferView, LevelUpView,
           ResourceDownLoadConfirmWindow, Maintenance, ForceUpdate, InquiryView, ReviewConfirmWindow,
           SystemRequirementsAlertWindow, AccountStoppedError, LeaveConfirm, _miniLoading, _toast);
  }

 private:
  void PlaceToast(float y);
  bool Standby();
  void OnProgress();
  void OfferReload();
  void ShowSilence();
  bool CanLeave();
  void LogLoadingTime() const;

  WeakRef<YRMiniLoading> _miniLoading;
  WeakRef<YRToast> _toast;
  std::optional<HighPriorityLoading> _loading;  // exists while the loading screen is active
  int _loadingHolds = 0;
  std::string _progress;
  ScopedSubscription _progressTimeout, _silenceCheck, _repeatPause;
  std::vector<Callback<void()>> _waysOut;  // of all who are waiting, the latest last
  bool _isReloadOffered = false;
  double _loadingTime = 0;  // when the loading screen was last started
};

}  // namespace Halvo
