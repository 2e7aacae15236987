#include "game/features/profile/ProfilePresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Input.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/Logger.h"
#include "game/framework/UIMotionUtility.h"
#include "game/protocol/commands/Friends.h"

namespace Halvo {

void ProfilePresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &ProfilePresenter::Open);
  methods.Add("OpenShareViewOnly", *this, &ProfilePresenter::OpenShareViewOnly);
  methods.Add("HideAndCloseProfile", *this, &ProfilePresenter::HideAndCloseProfile);
  methods.Add("CheckOpenToClose", *this, &ProfilePresenter::CheckOpenToClose);
  methods.Add("OnCloseHonor", *this, &ProfilePresenter::OnCloseHonor);
  methods.Add("OnSaveHonor", *this, &ProfilePresenter::OnSaveHonor);
  methods.Add("IsUnfinished", [this] {
    const ProfileReactionView& lines = _view->ProfileReactionView();
    if (_view->ProfileShareView().IsActive()) return true;  // players may have dressed up just for this picture
    if (IsOpen() && Input::Focus()) return true;
    return lines.IsActive() && _model.ReactionData && _model.AnyChangeReactionGetData(*lines.EditedReactions());
  });
  methods.Add("AskAnew", [this] {  // the relation or the player's name may have changed
    if (_model.ProfileData && !_reaction.Active()) ReloadProfile();
  });
}

void ProfilePresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->CloseButton().OnClick([this] { StartCloseProfile(); });
  ConnectRelation();
  ConnectOwn();
  ConnectShare();
  HideUIMotion(false);
}

void ProfilePresenter::Close() {
  RotateUtility::DenyPortrait();
  _waitStart.Cancel();
  BasePresenter::Close();
}

void ProfilePresenter::SetAvatarStatus(AreaAvatarStatus status) {
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", status);
}

// ---- Opening

void ProfilePresenter::Open(const std::string& code) {
  _isShowSequence = true;
  if (Ask(ProjectScene::Area(), "HasAreaReloadData", false)) return CancelOpen();
  _isOpen = true;
  _requestedCode = code;
  const auto fail = [this, code](const VeskClientException& error) {
    if (code != _requestedCode) return;
    RequestError(error, Main()).Report();
    CancelOpen();
  };
  Send(UserProfileGetCommand{.Code = code},
       {*this,
        [this, code](const Profile& reply) {
          if (code == _requestedCode) OnRequestProfile(reply);
        }},
       {*this, fail});
}

void ProfilePresenter::OnRequestProfile(const Profile& reply) {
  if (Ask(ProjectScene::Area(), "HasAreaReloadData", false)) return CancelOpen();
  _model.ProfileData = reply;
  _view->SelfView().UpdateData(reply);
  SetOwner();
  _waitStart = Start(*this, WaitStart());
}

void ProfilePresenter::SetOwner() {
  const auto self = Main().GetSelfAvatarData();
  if (_model.ProfileData->IsSelf && self && self->Code == Code()) _view->SelfView().SelfSetting(!Main().IsTutorial());
  else _view->SelfView().OtherSetting();
}

/// Shows the profile once its avatar has loaded, or after 10 seconds without it.
Task<> ProfilePresenter::WaitStart() {
  constexpr double TIMEOUT = 10;
  const auto avatar = std::make_shared<AvatarData>();
  avatar->Code = Code();
  avatar->Name = _model.ProfileData->Name;
  avatar->Body = _model.ProfileData->Body;
  avatar->Direction = Direction::FrontRight;
  _avatarLoading = Start(*this, _view->AvatarView().SetAvatar(avatar));
  const auto isThere = [this] { return !_avatarLoading.Active(); };
  co_await Try(WithTimeout(TIMEOUT, Until(isThere)));
  ShowUIMotion();
  co_await Seconds(0.2);
  _view->SelfView().ShowTalk();
  _isShowSequence = false;
}

void ProfilePresenter::ShowUIMotion() {
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  HideLoading(false);
  _page = ScreenLock(SceneCanvas::Profile::Back);
  _view->Show();
  const auto& word = _model.ProfileData->Word;
  if (word && !word->Action.empty()) _view->AvatarView().PlayAction(word->Action);
}

// ---- Closing

void ProfilePresenter::StartCloseProfile() {
  SetAvatarStatus(AreaAvatarStatus::Normal);
  HideUIMotion(true);
}

void ProfilePresenter::HideUIMotion(bool doMotion) {
  if (doMotion) HideAndCloseProfile();
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
  _isOpen = false;
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
}

void ProfilePresenter::HideAndCloseProfile() {
  _waitStart.Cancel();
  _avatarLoading.Cancel();
  _page.Release();
  if (_honor.Active()) Main().CloseScene(ProjectScene::Honor());
  _view->Hide();
  _view->AvatarView().HideAvatar();
  Main().CloseScene(ProjectScene::Profile());
}

void ProfilePresenter::CancelOpen() {
  if (_isShowSequence) HideLoading(false);
  StartCloseProfile();
}

void ProfilePresenter::CheckOpenToClose() {
  if (IsOpen()) CancelOpen();
}

// ---- Relation between the player and the profile's owner

void ProfilePresenter::ConnectRelation() {
  ProfileSelfView& self = _view->SelfView();
  const auto askFriend = [this] {
    if (_model.ProfileData->IsFriendReceive) Confirm(_view->AcceptFriendConfirmView(), [this] { AcceptFriend(); });
    else Confirm(_view->RequestFriendConfirmView(), [this] { RequestFriend(true); });
  };
  self.RequestFriendButton().OnClick(askFriend);
  self.OnFriendButton = [this, askFriend](bool isFriend) {
    if (!isFriend) return askFriend();
    Confirm(_view->RemoveFriendConfirmView(), [this] { RequestFriend(false); });
  };
  self.OnFavoriteButton = [this](bool isFavorite) { RequestFavorite(!isFavorite); };
  self.BlockButton().OnClick([this] { Confirm(_view->BlockConfirmView(), [this] { RequestBlock(true); }); });
  self.UnblockButton().OnClick([this] { Confirm(_view->UnblockConfirmView(), [this] { RequestBlock(false); }); });
  _view->BlockFaqButton().OnClick(
      [this] { PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", std::string("blocklist_sp"), false, 0.f); });
  self.GoArea = [this] { GoArea(); };
  self.BbsButton().OnClick([this] { OpenBoard(); });
}

void ProfilePresenter::Confirm(ProfileBlockConfirmView& window, Callback<void()> submit) {
  window.UpdateData(Code(), _model.ProfileData->Name);
  window.CancelButton().OnClick([this] { _question.Close(); });
  window.SubmitButton().OnClick(std::move(submit));
  _question.Open(window, SceneCanvas::Profile::Base, DIM);
}

void ProfilePresenter::RequestFavorite(bool adds) {
  const auto onReply = [this, adds, code = Code()](const auto& reply) {
    if (reply->Success && code == Code()) adds ? _view->SelfView().Favorite() : _view->SelfView().UnFavorite();
    Pipe(ProjectScene::GlobalUI(), adds ? MethodName("OnAddFavorite") : MethodName("OnRemoveFavorite"),
         std::shared_ptr<IResponse>(reply), code);
  };
  if (adds) Send(FavoriteAddCommand{.Code = Code()}, {*this, onReply}, OnRelationError());
  else Send(FavoriteRemoveCommand{.Code = Code()}, {*this, onReply}, OnRelationError());
}

void ProfilePresenter::RequestFriend(bool adds) {
  _question.Close();
  const auto onReply = [this, adds, code = Code()](const auto& reply) {
    if (reply->Success && code == Code()) adds ? _view->SelfView().RequestFriend() : _view->SelfView().RemoveFriend();
    if (reply->Success && !adds) Pipe(ProjectScene::Friends(), "UpdateFriendList");
    Pipe(ProjectScene::GlobalUI(), adds ? MethodName("OnRequestFriend") : MethodName("OnRemoveFriend"),
         std::shared_ptr<IResponse>(reply), code, true);
  };
  if (adds) Send(FriendRequestCommand{.Code = Code()}, {*this, onReply}, OnRelationError());
  else Send(FriendRemoveCommand{.Code = Code()}, {*this, onReply}, OnRelationError());
}

/// Accepts the friend request of the profile's owner.
void ProfilePresenter::AcceptFriend() {
  _question.Close();
  const auto onReply = [this, code = Code()](const auto&) {
    if (code == Code()) _view->SelfView().AcceptFriend();
    ReloadProfile();
    Pipe(ProjectScene::Friends(), "UpdateFriendList");
    Pipe(ProjectScene::GlobalUI(), "AskAnew");
  };
  Send(FriendApproveCommand{.Code = Code()}, {*this, onReply}, OnRelationError());
}

/// Returns an error handler that tells the player and reloads the profile, since the owner may have changed the
/// relation.
Callback<void(const VeskClientException&)> ProfilePresenter::OnRelationError() {
  return {*this, [this](const VeskClientException& error) {
            RequestError(error, Main()).Report();
            if (!error.IsOutcomeUnknown()) ReloadProfile();
          }};
}

/// Blocks or unblocks the profile's owner. The confirmation stays open until the server has answered or the connection
/// is lost.
void ProfilePresenter::RequestBlock(bool block) {
  const auto fail = [this](const VeskClientException& error) {
    if (error.IsOutcomeUnknown()) _question.Close();
    RequestError(error, Main()).Report();
  };
  Send(UserBlockCommand{.Code = Code(), .Block = block},
       {*this,
        [this, code = Code()](const auto& reply) {
          if (code == Code()) reply->Block ? _view->SelfView().Block() : _view->SelfView().Unblock();
          if (code == Code() && !reply->Block) ReloadProfile();
          _question.Close();
          Pipe(ProjectScene::Friends(), "UpdateFriendList");
          Pipe(ProjectScene::GlobalUI(), "OnUserBlock", std::shared_ptr<IResponse>(reply), code, true);
        }},
       {*this, fail});
}

/// Reloads the profile with everything that depends on the relation.
void ProfilePresenter::ReloadProfile() {
  Send(UserProfileGetCommand{.Code = Code()}, {*this, [this](const Profile& reply) {
                                                 if (reply->Code != Code()) return;
                                                 _model.ProfileData = reply;
                                                 _view->SelfView().UpdateData(reply);
                                                 SetOwner();
                                               }});
}

void ProfilePresenter::GoArea() {
  // Seconds that the board's closing takes.
  const float seconds = Reciprocate(ProjectScene::Bbs(), "CloseBbs", true, true).Or(0.f);
  After(*this, seconds, [this] {
    Main().CloseScene(ProjectScene::Friends());
    Main().RequestAreaEnter(Code(), true);
    StartCloseProfile();
  });
}

/// Opens the owner's board, which closes the profile as soon as it is open.
void ProfilePresenter::OpenBoard() {
  Pipe(ProjectScene::Area(), "SetInformationMode");
  _page.Release();
  _view->Hide();
  SetAvatarStatus(AreaAvatarStatus::OtherUI);
  const auto giveUp = [this] {
    Pipe(ProjectScene::Area(), "SetNormalMode");
    StartCloseProfile();
  };
  OpenBehindLoading({ProjectScene::Bbs(), "OpenBbs", {Code(), _model.ProfileData->Name, std::string("self")}},
                    TipsType::None, {*this, giveUp});
}

REGISTER_COMPONENT(ProfilePresenter);

}  // namespace Halvo
