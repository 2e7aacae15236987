#include "game/features/board/BbsPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {
namespace {

using Canvas = SceneCanvas::Bbs;

constexpr int TERMS_OF_SERVICE = 10, BOARD_SETTINGS = 14;  // pages of the settings, by SettingType

}  // namespace

void BbsPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenBbs", *this, &BbsPresenter::OpenBbs);
  methods.Add("ToggleSelfBbs", *this, &BbsPresenter::ToggleSelfBbs);
  methods.Add("CloseBbs", *this, &BbsPresenter::CloseBbs);
  methods.Add("OnUserBlock", *this, &BbsPresenter::OnUserBlock);
  methods.Add("AskAnew", [this] {
    CheckLostPost();
    ReloadUncertainPosts();
  });
}

void BbsPresenter::OnInitialize() {
  _model = std::make_unique<BbsModel>();
  _view->Initialize(SceneName());
  BindLists();
  BindWindows();
  _view->GlobalBbsTab().OnClick([this] { SelectGlobalBbsTab(); });
  _view->SelfBbsTab().OnClick([this] { SelectSelfBbsTab(); });
  _view->NotificationTab().OnClick([this] { SelectNotificationTab(); });
  _view->BackButton().OnClick([this] { ShowGlobalTopicList(); });
  _view->OnTappedUserButton = [this](const std::string& code) { ShowProfile(code); };
  _view->EditTitle = [this](const std::string& title) { SaveTitle(title); };
  _view->CloseButton().OnClick([this] {
    if (IsOpen()) CloseBbs(false, true);
  });
  _view->SettingButton().OnClick([this] { PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", BOARD_SETTINGS); });
  Hints::Connect(_view->HintButton(), Main(), "board", Canvas::Base);
}

void BbsPresenter::Close() {
  BasePresenter::Close();
  for (ScopedSubscription* running : {&_opening, &_showing}) running->Cancel();
  for (Throttle* waiting : {&_topicRequests, &*_postRequests, &_notificationRequests}) waiting->Cancel();
  CloseWindows();
  _model.reset();
}

void BbsPresenter::BindWindows() {
  const auto openTerms = [this] { PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", TERMS_OF_SERVICE); };
  BbsRuleWindow& rules = _view->RuleWindow();
  _view->RuleButton().OnClick([this, &rules] { _rule.Open(rules, Canvas::Base); });
  rules.TermOfServiceButton().OnClick(openTerms);
  rules.CancelButton().OnClick([this] { Refuse(); });
  rules.CloseButton().OnClick([this, &rules] { rules.ConfirmButton().IsActive() ? Refuse() : _rule.Close(); });

  BbsInformationWindow& information = _view->InformationWindow();
  information.TermOfServiceButton().OnClick(openTerms);
  information.OpenLink = [this](const std::string& url) {
    if (url.empty()) PipeWakeIfNotRunning(ProjectScene::CommonUI(), "OpenStaffBlog");
    else PipeWakeIfNotRunning(ProjectScene::CommonUI(), "OpenLink", url);  // opens http and https addresses only
  };
  information.CancelButton().OnClick([this] {
    _information.Close();
    Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
  });

  BbsWriteWindow& write = _view->WriteWindow();
  write.ExecuteButton().OnClick([this] { SendPost(); });
  write.EditButton().OnClick([&write] { write.InputField().Focus(); });
  write.CloseButton().OnClick([this] { _write.Close(); });

  _view->PostDetailWindow().PostContainer().Callbacks = PostCallbacks();
  _view->PostDetailWindow().CloseButton().OnClick([this] { _detail.Close(); });
  _view->ReportWindow().ExcuteButton().OnClick([this] { SendReport(); });
  _view->ReportWindow().CloseButton().OnClick([this] { _report.Close(); });
  _view->DeleteConfirmWindow().OnCancel = [this] { _delete.Close(); };
  _view->ActionCompleteWindow().CloseButton().OnClick([this] { _complete.Close(); });
  _view->LikeList().CloseButton().OnClick([this] { _likes.Close(); });
  _view->LikeList().OnTappedUserButton = [this](const std::string& code) { ShowProfile(code); };
  _view->LikeList().OnTappedMoreButton = [this](const std::string& post) { RequestLikes(post, BbsPage::Older); };
}

// ---- Opening

void BbsPresenter::OpenBbs(const std::string& userCode, const std::string& userName, const std::string& type) {
  if (Main().IsLoadedScene(ProjectScene::Profile())) Pipe(ProjectScene::Profile(), "HideAndCloseProfile");
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::OtherUI);
  const Opening opening{userCode, userName, type};
  if (!_model->IsAvailable || !_model->AgreementGetData) _opening = Start(*this, CheckBeforeFirstOpening(opening));
  else if (!_model->AgreementGetData->Agreed) ShowInitialRuleWindow(opening);
  else Enter(opening);
}

void BbsPresenter::ToggleSelfBbs(int notification) {
  if (IsOpen()) {
    CloseBbs(false, true);
    return;
  }
  _view->NotificationTab().UpdateNotification(notification);
  const auto self = Main().GetSelfAvatarData();
  if (self) OpenBbs(self->Code, self->Name, "");
}

Task<> BbsPresenter::CheckBeforeFirstOpening(Opening opening) {
  try {
    if (!co_await CheckAvailable()) co_return;
    _model->AgreementGetData = co_await Send(BbsAgreementGetCommand());
  } catch (...) {
    Leave();
    HideLoading();
    throw;  // shows the error to the player
  }
  if (!_model->AgreementGetData->Agreed) co_return ShowInitialRuleWindow(opening);
  _view->RuleWindow().HideConfirmButton();
  Enter(opening);
}

Task<> BbsPresenter::CheckAgain() { co_await CheckAvailable(); }

Task<bool> BbsPresenter::CheckAvailable() {
  const ScreenLock lock(Canvas::Middle);
  const auto reply = co_await Send(BbsCheckAvailableCommand());
  _model->IsAvailable = reply->IsAvailable;
  Pipe(ProjectScene::InformationUI(), "UpdateBbsIconStatus", reply->IsAvailable);
  if (!reply->IsAvailable) ShowUnavailable(reply->Detail);
  co_return reply->IsAvailable;
}

void BbsPresenter::ShowUnavailable(const std::shared_ptr<BbsCheckAvailableDetailData>& detail) {
  Leave();
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  _view->InformationWindow().UpdateData(detail);
  _information.Open(_view->InformationWindow(), Canvas::Middle);
  HideLoading();
}

void BbsPresenter::ShowInitialRuleWindow(const Opening& opening) {
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  _view->RuleWindow().ConfirmButton().OnClick([this, opening] { _opening = Start(*this, Agree(opening)); });
  _rule.Open(_view->RuleWindow(), Canvas::Base);
  HideLoading();
}

Task<> BbsPresenter::Agree(Opening opening) {
  const ScreenLock lock(Canvas::Front);
  const auto reply = co_await Send(BbsAgreementAgreeCommand());
  _model->AgreementGetData->Agreed = reply->Agreed;
  if (!reply->Agreed) co_return;
  _view->RuleWindow().HideConfirmButton();
  _rule.Close();
  Enter(opening);
}

void BbsPresenter::Refuse() {
  _rule.Close();
  Leave();
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
}

/// Closes the board. If it wasn't open yet, only resets the avatar's status, the area's mode and the icon.
void BbsPresenter::Leave() {
  if (IsOpen()) {
    CloseBbs(false, true);
    return;
  }
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  Pipe(ProjectScene::Area(), "SetNormalMode");
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "ChangeSelectIcon", "bbs", false, false);
}

void BbsPresenter::Enter(const Opening& opening) {
  constexpr float AFTER_LOADING = 0.2f;
  const bool isTheirs = _model->OwnerUserCode == opening.UserCode,
             isSame = isTheirs && _model->OwnerUserName == opening.UserName;  // the title shows the owner's name
  if (isTheirs && IsOpen()) return;
  CloseWindows();
  _model->OwnerUserCode = opening.UserCode;
  _model->OwnerUserName = opening.UserName;
  if (!isSame) ResetAll();
  for (BbsTabButton* tab : {&_view->GlobalBbsTab(), &_view->SelfBbsTab(), &_view->NotificationTab()}) {
    IsOwnBoard() ? tab->Show() : tab->Hide();
  }
  Pipe(ProjectScene::Apprise(), "CloseView", true, false);
  PipeWakeIfNotRunning(ProjectScene::Quest(), "CloseQuestView", true, false);
  Pipe(ProjectScene::Abundance(), "CloseAbundance", true, false);
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "ChangeSelectIcon", "bbs", true, false);

  const auto show = [this, type = opening.Type] {
    Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
    _view->ShowUIMotion([this, type] { ShowFirstTab(type); });
  };
  if (!Ask(ProjectScene::CommonUI(), "IsActiveLoading", false)) return show();
  HideLoading();
  _showing = After(*this, AFTER_LOADING, show);
}

/// Selects the first tab. A board that is opened again keeps its tab.
void BbsPresenter::ShowFirstTab(const std::string& type) {
  for (const BbsTabButton* tab : {&_view->GlobalBbsTab(), &_view->SelfBbsTab(), &_view->NotificationTab()}) {
    if (tab->IsSelected()) return RefreshList();
  }
  if (!IsOwnBoard() || type == "self") SelectSelfBbsTab();
  else if (type == "notification") SelectNotificationTab();
  else SelectGlobalBbsTab();
}

void BbsPresenter::ResetAll() {
  for (BbsTabButton* tab : {&_view->GlobalBbsTab(), &_view->SelfBbsTab(), &_view->NotificationTab()}) tab->Unselect();
  _model->Reset();
  _selectedGlobalTopicId.clear();
  _view->UpdateTitle({});
  _view->SetWaiting(false);
  _view->GlobalBbsContainer().Hide();
  _view->SelfBbsContainer().Hide();
  _view->NotificationContainer().Hide();
  _view->SelfBbsContainer().Reset();
  _view->GlobalBbsContainer().TimelineScroll().Reset();
  _view->NotificationContainer().Reset();
  _view->LikeList().Reset();
}

/// Reloads all lists after a player was blocked or unblocked, since the server leaves out posts of blocked players.
void BbsPresenter::OnUserBlock(const std::string& code) {
  if (code == _model->OwnerUserCode) CloseBbs(false, true);
  const bool isSelf = _view->SelfBbsTab().IsSelected(), isNotification = _view->NotificationTab().IsSelected();
  BbsTopicData topic;
  if (_model->Global.Data() && !_view->GlobalBbsContainer().TopContainer().IsActive()) {
    topic.TopicId = _model->Global.Data()->TopicId;
  }
  const auto topics = _model->TopicListData;
  CloseWindows();
  ResetAll();
  _model->TopicListData = topics;
  _postRequests.emplace(5.);
  if (!IsOpen()) return;
  if (isNotification) return SelectNotificationTab();
  if (isSelf) return SelectSelfBbsTab();
  SelectGlobalBbsTab();
  if (!topic.TopicId.empty()) SelectGlobalTopic(topic);
}

// ---- Closing

float BbsPresenter::CloseBbs(bool, bool doResetSelfMode) {
  // Area and avatar are notified when the board begins to open, so closing it then must revert that, too.
  const bool wasOpen = IsOpen(), isComing = _opening.Active() || _showing.Active() || _rule.IsOpen();
  if (_opening.Active()) HideLoading();
  _opening.Cancel();
  _showing.Cancel();
  _rule.Close();
  if (!wasOpen && !isComing) return 0;
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "ChangeSelectIcon", "bbs", false, false);
  CloseWindows();
  _view->HideUIMotion();
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "SetNormalMode");
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  return wasOpen ? _view->GetHideDuration() : 0;
}

void BbsPresenter::CloseWindows() {
  for (ModalOpener* window : {&_rule, &_detail, &_information, &_write, &_likes, &_report, &_delete, &_complete})
    window->Close();
  _view->WriteWindow().SaveDraft();  // only now the text field has the word that was still being composed
  _postLock.Release();
}

void BbsPresenter::OnError(const Error& error) {
  const bool isAway = error.Key == "bbs.unavailable" || error.Key == "bbs.suspended";
  if (isAway && IsOpen()) _opening = Start(*this, CheckAgain());
  else RequestError(error, Main()).Report();
}

REGISTER_COMPONENT(BbsPresenter);

}  // namespace Halvo
