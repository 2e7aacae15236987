#pragma once
#include "game/core/services/MailerSupport.h"
#include "game/features/overlay/CommonUIView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of everything above the other scenes: the loading screen, short messages, and windows that any scene may
/// need. It stays open for the whole run, even through restarts.
class CommonUIPresenter final : public BasePresenter {
 public:
  using Canvases = SceneCanvas::CommonUI;

  std::string SceneName() const override { return ProjectScene::CommonUI().ToString(); }
  void OnInitialize() override;
  void Close() override { _pcMigrateCompleteData = nullptr; }
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) { FIELDS(field, _view, _countdowns); }

 private:
  void PublishWaiting(MethodTable& methods);
  void PublishWindows(MethodTable& methods);
  bool CanRestartNow() const;
  Task<> BeginDay();
  Task<> AskForStars();
  void BindWindows();
  void ConnectTips();

  // ---- Loading screen and waiting
  bool StandbyAppAwakeLoading();
  void SetLoadingText(const std::string& text);
  void ShowAllTipsForDebug();
  void ShowCallbackCommandLoading(uint32_t id, std::shared_ptr<ServerRequestCommand> command);
  void HideCallbackCommandLoader(uint32_t reqId);
  void LogWaitingResponseCommandList() const;
  void ShowErrorToast(const std::string& message);

  // ---- Windows
  /// Locks the canvas behind a window for as long as the window is shown.
  void Hold(BaseUIComponent& window, Canvases canvas, float alpha, bool fixedAlpha = false);
  void Release(const BaseUIComponent& window);
  void OpenWindow(BaseUIComponent& window, Canvases canvas, float alpha, bool fixedAlpha = false);
  void CloseWindow(BaseUIComponent& window);
  void ReleaseLocks();

  void Restart();
  void ShowReloadView(bool autoReload);
  void ShowItemWindow(std::shared_ptr<BaseItemData> data, Vec2 position);
  void PrepareShowLevelUp();
  void ShowLevelUp(std::shared_ptr<UserLevelupData> data);
  void CloseLevelUp(std::optional<int> staminaMax);
  void ShowSystemRequirements();
  void ShowInquiry(MailerSupport::ReqId reqId, const std::string& zovivuriId);
  void ShowLeaveConfirm(const char* question);
  bool IsGardenUnsaved() const;
  bool AskBeforeLoss();
  void ShowPcTransferView();
  void HidePcTransferView();
  void ShowResourceDownLoadConfirmWindow(const std::string& size, const std::string& type);
  void HideResourceDownLoadConfirmWindow();

  // ---- Web pages and pictures
  void OpenPage(std::string_view setting);
  void ShowZamuLoginPage(bool isStart);
  void CaptureRawForLocalSave(TextureRef texture);

  struct Lock {
    WeakRef<BaseUIComponent> Window;
    Canvases Canvas;
    float Alpha;
    bool FixedAlpha;
  };

  WeakRef<CommonUIView> _view;
  WeakRef<CountdownHeaders> _countdowns;
  std::shared_ptr<PcMigrateCompleteData> _pcMigrateCompleteData;
  std::map<uint32_t, std::shared_ptr<ServerRequestCommand>> _waitingResponseCommandList;
  std::map<uint32_t, ScreenLock>
      _commandLocks;  // lock the screen until the reply to a command that must not be sent twice
  std::vector<Lock> _locks;
  ScopedSubscription _levelUpTimeout, _dayEnd, _retryPause;
};

}  // namespace Halvo
