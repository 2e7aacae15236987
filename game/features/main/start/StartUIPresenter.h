#pragma once
#include "game/features/main/start/AvatarCreation.h"
#include "game/features/main/start/InitialDownload.h"
#include "game/features/main/start/StartUIView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// The title and the first steps: download, story, terms, avatar and migration. The root presenter says what has come
/// about, and hears what the player decides.
class StartUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::StartUI().ToString(); }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- what its parts need
  using BasePresenter::Pipe;
  using BasePresenter::PipeWakeIfNotRunning;
  IMainPresenter& Root() const { return Main(); }
  Halvo::ContentLoader& Content() const { return *ContentLoader(); }
  void Execute(std::shared_ptr<ServerRequestCommand> command) { Main().ExecuteCommand(std::move(command)); }
  StartUIView& View() const { return *_view; }
  TitleView& Title() { return CreateTitle(); }
  AvatarCreation& Creation() { return _creation; }
  /// With its buttons, as it was.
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

  // ---- the touch that begins the game
  Task<> OnClickStartButton();
  Task<> BeginGame();
  void Login(std::string userStatus);
  void MorningSE();

  // ---- windows over the title; each keeps touches from it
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

  WeakRef<StartUIView> _view;
  InitialDownload _download{*this};
  AvatarCreation _creation{*this};
  bool _isErrorAppOpen = false;  // the next touch looks for the server again
  bool _hasAgreed = false;       // to the terms, before anything was loaded
  ScopedSubscription _starting, _morningSeObserver;
};

/// The older scene of the start. Nothing opens it.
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
