#pragma once
#include "game/features/main/start/AvatarCreation.h"
#include "game/features/main/start/InitialDownload.h"
#include "game/features/main/start/StartUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Title and first start: download, prologue, terms, avatar and migration. The root presenter calls it, and receives
/// the player's decisions.
class StartUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::StartUI().ToString(); }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- For its parts
  using BasePresenter::Pipe;
  using BasePresenter::PipeWakeIfNotRunning;
  IMainPresenter& Root() const { return Main(); }
  Halvo::ContentLoader& Content() const { return *ContentLoader(); }
  void Execute(std::shared_ptr<ServerRequestCommand> command) { Main().ExecuteCommand(std::move(command)); }
  StartUIView& View() const { return *_view; }
  TitleView& Title() { return CreateTitle(); }
  AvatarCreation& Creation() { return _creation; }
  /// Shows the title's buttons again without its opening animation.
  void ReShowTitle() { Title().ShowUIMotion("reShow"); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  TitleView& CreateTitle();
  void ShowUIMotion(std::string key);
  void HideTitleView();
  void CloseFirstSteps();
  void ShowStartView();
  void ShowZamuLoginPage(bool isStart);
  void SuccessMolnAuth(bool isStart);

  // ---- The touch that starts the game
  Task<> OnClickStartButton();
  Task<> BeginGame();
  void Login(std::string userStatus);
  void MorningSE();

  // ---- Windows that lock the title
  void Open(BaseUIComponent& window);
  void CloseWindow(BaseUIComponent& window);
  void ShowTermsOfServiceView();
  void SubmitTerms();
  void ShowMigration();
  void HideMigration();
  void CloseAccountLink();
  void ConnectWindows();
  void ConnectMigration();
  void ConnectAccountLink();
  Task<> ExcuteAccountLinkPrepare(bool overwrite, Callback<void()> completeHandler);
  Task<> ExcuteAccountLinkMigration();
  void ShowFailedSignIn(const std::exception_ptr& error);

  WeakRef<StartUIView> _view;
  InitialDownload _download{*this};
  AvatarCreation _creation{*this};
  bool _isErrorAppOpen = false;  // whether the next touch repeats the start-up
  bool _hasAgreed = false;       // whether the player has accepted the terms before the download was complete
  ScopedSubscription _starting, _morningSeObserver;
};

/// Former start scene. Nothing opens it.
class StartPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Start().ToString(); }
  void OnInitialize() override;

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  WeakRef<BaseView> _view;
};

}  // namespace Halvo
