#pragma once
#include "game/features/main/start/AvatarCreateView.h"
#include "game/features/main/start/GameStartViews.h"
#include "game/features/main/start/InitDownloadView.h"
#include "game/features/main/start/MigrationView.h"
#include "game/features/main/start/PrologueView.h"
#include "game/features/main/start/StartWindows.h"
#include "game/features/main/start/TitleView.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/AccountLinkPopup.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// All that a player meets before the first garden.
class StartUIView final : public BaseView {
 public:
  void Initialize(const std::string& sceneName) override;
  /// The one that there is, or a new one.
  TitleView& CreateTitleView();
  /// In the garden nobody needs it.
  void DestroyTitleView();
  TitleView* StartView() const { return _startView.Get(); }
  void ShowInitDownload();
  /// With the download's bar at the foot of the pictures.
  void PlayPrologue();
  /// Hidden at first. Who has an avatar needs it no more; who begins anew gets another one.
  AvatarCreateView& CreateAvatarCreateView();

  // ---- made when somebody asks for them; each there is one of
  SelectAccountLinkView& CreateSelectAccountLinkView();
  void HideSelectAccountLinkView();
  TutorialGuidanceView& CreateTutorialGuidanceView();
  void ShowTutorialGuidanceView(std::string text);
  void HideTutorialGuidanceView();
  /// Takes every touch, and shows nothing.
  void ShowTouchScreen();
  void HideTouchScreen();
  Callback<void(const Pointer&)> TouchScreenEventHandler;

  PrologueView& Prologue() const { return *_prologueView; }
  GameStartView& GameStart() const { return *_gameStartView; }
  FailGameStartView& FailGameStart() const { return *_failGameStartView; }
  AvatarCreateView* AvatarCreate() const { return _avatarCreateView.Get(); }  // null while nobody needs it
  InitDownloadView& InitDownload() const { return *_initDownloadView; }
  MigrationView& Migration() const { return *_migration; }
  YRConfirmWindow& UnInstallAlertPanel() const { return *_unInstallAlertPanel; }
  YRConfirmWindow& LostGardenPanel() const { return *_lostGardenPanel; }
  AccountLinkPopup& AccountLink() const { return *_accountLinkPopup; }
  ATTConfirmView& ATTConfirm() const { return *_attConfirmView; }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _prologueView, _gameStartView, _failGameStartView, _initDownloadView, _migration);
    FIELDS(field, _unInstallAlertPanel, _lostGardenPanel, _accountLinkPopup, _attConfirmView);
  }

 private:
  WeakRef<TitleView> _startView;
  WeakRef<PrologueView> _prologueView;
  WeakRef<GameStartView> _gameStartView;
  WeakRef<FailGameStartView> _failGameStartView;
  WeakRef<AvatarCreateView> _avatarCreateView;
  WeakRef<InitDownloadView> _initDownloadView;
  WeakRef<MigrationView> _migration;
  WeakRef<YRConfirmWindow> _unInstallAlertPanel, _lostGardenPanel;
  WeakRef<AccountLinkPopup> _accountLinkPopup;
  WeakRef<ATTConfirmView> _attConfirmView;
  WeakRef<SelectAccountLinkView> _selectAccountLinkView;
  WeakRef<TutorialGuidanceView> _tutorialGuidanceView;
  WeakRef<YRBaseButton> _touchScreen;
  float _downloadY = 0;  // where the bar lies without the prologue
};

}  // namespace Halvo
