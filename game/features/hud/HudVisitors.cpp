#include "game/features/hud/HudVisitors.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/UserKey.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/GardenPanels.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/Profile.h"
#include "game/ui/windows/ReportReasons.h"

namespace Halvo {

static bool Succeeded(const IResponse* reply) {
  const auto* const success = dynamic_cast<const SuccessData*>(reply);
  return success && success->Success;
}

void HudVisitors::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, loader);
  _userMiniProfileView->Initialize(loader);
  _chatVisitorListView->Initialize(loader);
  _chatUserConductView->Initialize(loader);
  _chatReportWindow->Initialize(loader);

  VisitorActions actions;
  actions.OnTappedReport = [this](User user) {
    _chatReportWindow->UpdateData(*user);
    ShowPopup(*_chatReportWindow);
  };
  actions.OnTappedRequestFriend = [this](User user) {
    if (user->IsFriendReceive) {
      return Confirm(Conduct::AcceptFriend, user, [this, code = user->Code] { AcceptFriend(code); });
    }
    const bool isRequest = !user->IsFriend;
    Confirm(isRequest ? Conduct::RequestFriend : Conduct::RemoveFriend, user,
            [this, code = user->Code, isRequest] { RequestFriend(code, isRequest); });
  };
  actions.OnTappedUserBlock = [this](User user) {
    const bool isBlock = !user->IsBlocking;
    Confirm(isBlock ? Conduct::UserBlock : Conduct::UserUnblock, user,
            [this, code = user->Code, isBlock] { RequestUserBlock(code, isBlock); });
  };
  actions.OnTappedUserKick = [this](User user) {
    Confirm(Conduct::UserKick, user, [this, code = user->Code] { RequestUserKick(code, false); });
  };
  actions.OnTappedFavorite = [this](std::string code, bool adds) { RequestFavorite(code, adds); };
  actions.OnTappedThumbnail = [this](std::string code) { ShowProfile(std::move(code)); };
  _userMiniProfileView->Actions = actions;
  actions.OnTappedAreaEnter = [this](std::string code) { RequestAreaEnter(code); };
  _chatVisitorListView->Actions = actions;
  _chatVisitorListView->CloseButton->OnClick([this] { HideVisitorList(); });

  _chatUserConductView->CancelButton->OnClick([this] { HidePopup(*_chatUserConductView); });
  _chatUserConductView->HintButton->OnClick(
      [this] { PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", "blocklist_sp", false, 0); });
  _chatUserConductCompleteView->CancelButton->OnClick([this] { HidePopup(*_chatUserConductCompleteView); });
  _chatReportWindow->CloseButton->OnClick([this] { HidePopup(*_chatReportWindow); });
  _chatReportWindow->ExcuteButton->OnClick([this] { SendReport(); });
}

void HudVisitors::Publish(MethodTable& methods) {
  using Reply = std::shared_ptr<IResponse>;
  methods.Add("ShowUserMiniProfile", *this, &HudVisitors::ShowUserMiniProfile);
  methods.Add("HideUserMiniProfile", [this] { _userMiniProfileView->Hide(); });
  methods.Add("UpdateChatVisitorList", *this, &HudVisitors::RequestAreaUserProfileList);
  methods.Add("AskAnew", *this, &HudVisitors::AskAnew);
  methods.Add("OnBroadcastAreaUserKick", *this, &HudVisitors::OnBroadcastAreaUserKick);
  methods.Add("OnRequestFriend", [this](Reply reply, const std::string& code, bool fromProfile) {
    OnFriend(true, reply.get(), code, fromProfile);
  });
  methods.Add("OnRemoveFriend", [this](Reply reply, const std::string& code, bool fromProfile) {
    OnFriend(false, reply.get(), code, fromProfile);
  });
  methods.Add("OnUserBlock", [this](Reply reply, const std::string& code, bool fromProfile) {
    OnUserBlock(reply.get(), code, fromProfile);
  });
  methods.Add("OnAddFavorite", [this](Reply reply, const std::string& code) { OnFavorite(true, reply.get(), code); });
  methods.Add("OnRemoveFavorite",
              [this](Reply reply, const std::string& code) { OnFavorite(false, reply.get(), code); });
}

// ---- Visitor list

void HudVisitors::OpenVisitorList() {
  if (LocalPreferences::HideOtherUser.Get()) {
    ShowErrorToast("お庭での他トブは、設定で非表示になっています。");
  }
  CloseAllPanels(Main());  // panels would cover the list
  if (!_list.IsOpen()) _listLock = ScreenLock(BASE_CANVAS, ModalOpener::DIM);
  RequestAreaUserProfileList();
}

void HudVisitors::RefreshVisitorList() {
  if (_chatVisitorListView->IsActive()) RequestAreaUserProfileList();
}

void HudVisitors::AskAnew() {
  Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, nullptr);  // pushes about news may have been missed
  RefreshVisitorList();
  const auto show = [this](const User& user) {
    if (_userMiniProfileView->Code() == user->Code) _userMiniProfileView->UpdateData(CanKick(), user);
  };
  if (!_userMiniProfileView->IsActive()) return;
  Send(AreaUserProfileGetCommand{.Code = _userMiniProfileView->Code()}, {*this, show});
}

void HudVisitors::HideVisitorList() {
  _listLoading.Cancel();
  _listLock.Release();
  _list.Close();
}

void HudVisitors::WillEnterArea() {
  HideVisitorList();
  _kickedUser.clear();
  _profileLoading.Cancel();
  _userMiniProfileView->Hide();
  // A report stays open: it may be about the player who has just kicked this one.
  for (BaseUIComponent* popup :
       std::initializer_list<BaseUIComponent*>{_chatUserConductView.Get(), _chatUserConductCompleteView.Get()}) {
    if (popup->IsActive()) HidePopup(*popup);
  }
}

bool HudVisitors::IsHere(const std::string& code) const {
  return Ask(ProjectScene::Area(), "GetSyncAreaAvatarDic", OrderedMap<CallValue>()).Has(ToUserKey(code));
}

Task<> HudVisitors::ListVisitors() {
  auto people = co_await Try(Send(AreaUserProfileListCommand()));
  const ScreenLock awaited = std::move(_listLock);
  _chatVisitorListView->UpdateData(CanKick(), people.Take()->List,
                                   [this](const std::string& code) { return IsHere(code); });
  _list.Open(*_chatVisitorListView, BASE_CANVAS);
}

Task<> HudVisitors::LoadMiniProfile(std::string code) {
  const auto profile = co_await Send(AreaUserProfileGetCommand{.Code = ToUserCode(std::move(code))});
  _userMiniProfileView->UpdateData(CanKick(), profile);
  _userMiniProfileView->ShowUIMotion(UserMiniProfileView::SECONDS);
}

void HudVisitors::RequestAreaEnter(const std::string& code) {
  Main().CloseScene(ProjectScene::Friends());
  Main().RequestAreaEnter(code, true);
  HideVisitorList();
}

// ---- Confirmations

void HudVisitors::Confirm(Conduct conduct, User user, Callback<void()> submit) {
  _chatUserConductView->UpdateData(conduct, *user);
  _chatUserConductView->SubmitButton->OnClick([this, submit] {
    _chatUserConductView->Hide();
    submit();
  });
  ShowPopup(*_chatUserConductView);
}

void HudVisitors::Complete(Conduct conduct) {
  _chatUserConductCompleteView->UpdateData(conduct);
  ShowPopup(*_chatUserConductCompleteView);
}

void HudVisitors::Tell(const std::string& code, Callback<void(ChatVisitorItemView&)> change) {
  auto* const row = _chatVisitorListView->IsActive() ? _chatVisitorListView->Row(code) : nullptr;
  if (row) change(*row);
  if (_userMiniProfileView->IsActive() && _userMiniProfileView->Code() == code) change(*_userMiniProfileView);
}

/// Returns an error handler that shows the error and unlocks the screen. After a refusal it reloads the players that
/// are shown, since something may have changed between them and the player.
Callback<void(const VeskClientException&)> HudVisitors::PopupFailed() {
  return {*this, [this](const VeskClientException& error) {
            RequestError(error, Main()).Report();
            UnlockBehindPopups(*_chatPopupLockLayer);
            if (!error.IsOutcomeUnknown()) AskAnew();
          }};
}

// ---- Friends

void HudVisitors::RequestFriend(const std::string& code, bool isRequestFriend) {
  const auto onReply = [this, code, isRequestFriend](auto& reply) {
    OnFriend(isRequestFriend, reply.get(), code, false);
  };
  if (!isRequestFriend) return Send(FriendRemoveCommand{.Code = code}, {*this, onReply}, PopupFailed());
  Send(FriendRequestCommand{.Code = code}, {*this, onReply},
       {*this, [this, code](const VeskClientException& error) {
          if (error.Key == "friend.alreadyReceive") Tell(code, [](ChatVisitorItemView& view) { view.ReceiveFriend(); });
          PopupFailed()(error);
        }});
}

/// Accepts a friend request, which the other player may have withdrawn meanwhile.
void HudVisitors::AcceptFriend(const std::string& code) {
  const auto onReply = [this, code](auto&) {
    Complete(Conduct::AcceptFriend);
    Tell(code, [](ChatVisitorItemView& view) { view.AcceptFriend(); });
  };
  Send(FriendApproveCommand{.Code = code}, {*this, onReply}, PopupFailed());
}

void HudVisitors::OnFriend(bool isRequest, const IResponse* reply, const std::string& code, bool fromProfile) {
  if (!Succeeded(reply)) {
    if (!fromProfile) UnlockBehindPopups(*_chatPopupLockLayer);
    return;
  }
  if (!fromProfile) Complete(isRequest ? Conduct::RequestFriend : Conduct::RemoveFriend);
  Tell(code, [isRequest](ChatVisitorItemView& view) { isRequest ? view.RequestFriend() : view.RemoveFriend(); });
}

// ---- Blocking

void HudVisitors::RequestUserBlock(const std::string& code, bool isBlock) {
  Send(UserBlockCommand{.Code = code, .Block = isBlock},
       {*this, [this, code](auto& reply) { OnUserBlock(reply.get(), code, false); }}, PopupFailed());
}

/// Called after a player was blocked or unblocked. In the own garden a blocked player is kicked, too.
void HudVisitors::OnUserBlock(const IResponse* reply, const std::string& code, bool fromProfile) {
  const auto* const data = dynamic_cast<const UserBlockData*>(reply);
  if (!data) return;
  const bool isBlocked = data->Block;
  Tell(code, [isBlocked](ChatVisitorItemView& view) { view.SetBlocking(isBlocked); });
  if (isBlocked && Main().IsSelfArea()) RequestUserKick(code, true);
  Pipe(ProjectScene::Bbs(), "OnUserBlock", code);
  if (fromProfile) return;
  // True if the player is being moved out of the garden, because its owner is now blocked.
  const bool isLeaving = !Ask(ProjectScene::Area(), "IsEndAreaEnterProcess", true);
  if (isLeaving) UnlockBehindPopups(*_chatPopupLockLayer);
  else Complete(isBlocked ? Conduct::UserBlock : Conduct::UserUnblock);
  if (Main().IsLoadedScene(ProjectScene::Friends())) Pipe(ProjectScene::Friends(), "UpdateFriendList");
}

// ---- Kicking, which the server confirms by a push to everybody in the area

void HudVisitors::RequestUserKick(const std::string& code, bool fromBlock) {
  _kickedUser = fromBlock ? "" : code;
  if (!fromBlock) UnlockBehindPopups(*_chatPopupLockLayer);
  SendOnly(AreaUserKickCommand{.Code = code});
  if (!IsHere(code)) HideKick(code);
}

/// Hides the kick button of a player who has left. Blocking and reporting stay possible.
void HudVisitors::HideKick(const std::string& code) {
  if (_userMiniProfileView->IsActive() && _userMiniProfileView->Code() == code) _userMiniProfileView->HideKick();
}

/// Called when a player was kicked. Players who left by themselves just before cause no push.
void HudVisitors::OnBroadcastAreaUserKick(std::shared_ptr<AreaUserLeaveData> data) {
  if (_chatVisitorListView->IsActive()) RequestAreaUserProfileList();
  if (!data) return;
  const std::string code(ToUserCode(data->Code));
  HideKick(code);
  if (code != _kickedUser) return;
  _kickedUser.clear();
  Complete(Conduct::UserKick);
}

// ---- Favourites and reports

void HudVisitors::RequestFavorite(const std::string& code, bool addFavorite) {
  const auto onReply = [this, code, addFavorite](auto& reply) { OnFavorite(addFavorite, reply.get(), code); };
  if (addFavorite) Send(FavoriteAddCommand{.Code = code}, {*this, onReply}, PopupFailed());
  else Send(FavoriteRemoveCommand{.Code = code}, {*this, onReply}, PopupFailed());
}

void HudVisitors::OnFavorite(bool isAdded, const IResponse* reply, const std::string& code) {
  if (!Succeeded(reply)) return;
  Tell(code, [isAdded](ChatVisitorItemView& view) { isAdded ? view.AddFavorite() : view.RemoveFavorite(); });
}

void HudVisitors::SendReport() {
  const std::string reason = _chatReportWindow->Reason(), comment = _chatReportWindow->Comment();
  if (reason == ReportReasons::NONE) return ShowErrorToast("通報の理由を選択してください");
  if (comment.empty()) return ShowErrorToast("追加コメントを入力してください");
  _chatReportWindow->Hide();
  Send(AreaUserReportCommand{.Code = _chatReportWindow->Code(), .Category = reason, .Text = comment},
       {*this,
        [this](auto& reply) {
          reply->Success ? Complete(Conduct::UserReport) : UnlockBehindPopups(*_chatPopupLockLayer);
        }},
       PopupFailed());
}

REGISTER_COMPONENT(HudVisitors);

}  // namespace Halvo
