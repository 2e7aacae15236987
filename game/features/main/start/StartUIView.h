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

/// All windows before the first garden.
class StartUIView final : public BaseView {
 public:
  void Initialize(const std::string& sceneName) override;
  /// Returns the present title or creates one.
  TitleView& CreateTitleView();
  /// Frees the title's memory once the player is in a garden.
  void DestroyTitleView();
  TitleView* StartView() const { return _startView.Get(); }
  void ShowInitDownload();
  /// Shows the download bar below the pictures.
  void PlayPrologue();
  /// Creates a new hidden view. AvatarCreation destroys it once the player is registered.
  AvatarCreateView& CreateAvatarCreateView();

  // ---- Single instances, created when first needed
  SelectAccountLinkView& CreateSelectAccountLinkView();
  void HideSelectAccountLinkView();
  TutorialGuidanceView& CreateTutorialGuidanceView();
  void ShowTutorialGuidanceView(std::string text);
  void HideTutorialGuidanceView();
  /// Covers the screen with an invisible button.
  void ShowTouchScreen();
  void HideTouchScreen();
  Callback<void(const Pointer&)> TouchScreenEventHandler;

  PrologueView& Prologue() const { return *_prologueView; }
  GameStartView& GameStart() const { return *_gameStartView; }
  FailGameStartView& FailGameStart() const { return *_failGameStartView; }
  /// Null before it is created and after the registration.
  AvatarCreateView* AvatarCreate() const { return _avatarCreateView.Get(); }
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
  float _downloadY = 0;  // position of the download bar outside the prologue
};

}  // namespace Halvo
