// ProfilePresenter: what only the player's own profile offers, such as editing texts, the title and the share card.
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/FirstSteps.h"
#include "game/features/profile/ProfilePresenter.h"
#include "game/framework/EnsureSuccess.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/UIMotionUtility.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

static int OrderOf(SceneCanvas::Profile canvas) {
  return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Profile().ToString(), int(canvas));
}

void ProfilePresenter::ConnectOwn() {
  ProfileSelfView& self = _view->SelfView();
  self.OnEndEditNickName = [this](const std::string& name) { Start(*this, Rename(name)); };
  self.OnEndEditSelfIntroduction = [this](const std::string& text) {
    Start(*this, Write(UserDescriptionUpdateCommand{.Description = text}, &UserProfileData::Description, text));
  };
  self.OnClickDressup = [this] { OpenDressup(); };
  self.OnClickLocked = [this] { ShowErrorToast(LOCKED_DURING_TUTORIAL); };
  self.ChangeHonorButton().OnClick([this] { OpenHonor(); });
  self.TalkEditButton().OnClick([this] { OpenReaction(); });
  _view->ProfileReactionView().Preview = [this](std::string message) {
    _view->SelfView().SetTalkText(std::move(message));
  };
  _view->ProfileReactionView().Close = [this] { CloseReaction(); };

  // Moves the speech balloon along with the avatar.
  const auto speakAt = [this](BaseUIComponent& speaker, Vec2 position) {
    YRImage& balloon = _view->SelfView().TalkBalloon();
    balloon.AddTo(speaker);
    balloon.SetPosition(position);
    balloon.Show();
  };
  ProfileAvatarView& avatar = _view->AvatarView();
  avatar.OnCompleteNormalMode = [this, speakAt] {
    speakAt(_view->AvatarView().AvatarContainer(), {-50, 216});
    _view->SelfView().ShowTalk();
  };
  avatar.OnCompleteReactionMode = [this, speakAt] { speakAt(_view->ProfileReactionView(), {164, -52}); };
}

/// Saves a text. If the server refuses it, a name is set back, while an introduction stays to be corrected.
template <class T> Task<> ProfilePresenter::Write(T command, std::string UserProfileData::*which, std::string text) {
  const Profile profile = _model.ProfileData;
  auto written = co_await Try(EnsureSuccess(Send(std::move(command)), Main()));
  if (written) profile.get()->*which = text;
  else if (!IsOutcomeUnknown(written.Error)) _view->SelfView().RevertNickName(text);
  written.Take();
}

/// Renames the player, also in the data from which the board takes its title.
Task<> ProfilePresenter::Rename(std::string name) {
  co_await Write(UserNameUpdateCommand{.Name = name}, &UserProfileData::Name, name);
  if (const auto self = Main().GetSelfAvatarData()) self->Name = name;
}

void ProfilePresenter::OpenDressup() {
  StartCloseProfile();
  SetAvatarStatus(AreaAvatarStatus::Dressup);
  OpenBehindLoading({ProjectScene::Dressup(), ""}, TipsType::None);
}

void ProfilePresenter::OpenHonor() {
  _view->SelfView().HideNewHonorBalloon();
  _honor = ScreenLock(SceneCanvas::Profile::Base, DIM);
  PipeWakeIfNotRunning(ProjectScene::Honor(), "OpenHonor");
}

// ---- Phrases of the avatar

void ProfilePresenter::OpenReaction() {
  _reaction = ScreenLock(SceneCanvas::Profile::Base);
  _view->CloseButton().Hide();
  _view->SelfView().HideTalk();
  _view->AvatarView().UpdateAvatarOrder(OrderOf(SceneCanvas::Profile::OptionAvatar));
  _view->AvatarView().SetReactionMode();
  Start(*this, LoadReaction());
}

Task<> ProfilePresenter::LoadReaction() {
  try {
    if (!_model.ActionListData) _model.ActionListData = co_await Send(UserActionListCommand());
    if (!_model.ReactionData) {
      _model.ReactionData = co_await Send(UserReactionGetCommand());
      _view->ProfileReactionView().UpdateData(*_model.ReactionData);
    }
  } catch (const RequestError&) {
    HideReactionView();
    throw;
  }
  _view->ProfileReactionView().Show();
}

void ProfilePresenter::CloseReaction() {
  const auto written = _view->ProfileReactionView().EditedReactions();
  if (!_model.AnyChangeReactionGetData(*written)) return HideReactionView();
  YRConfirmWindow& confirm = _view->ProfileReactionConfirmView();
  confirm.OnExcute = [this, written] {
    _question.Close();
    HideReactionView();
    Start(*this, SaveReaction(written));
  };
  confirm.OnCancel = [this] {
    _question.Close();
    _view->ProfileReactionView().UpdateData(*_model.ReactionData);
    HideReactionView();
  };
  confirm.OnBack = [this] { _question.Close(); };
  _question.Open(confirm, SceneCanvas::Profile::OptionAvatar);
}

/// Saves the phrases. If the server refuses them, the profile shows the old phrase again, while the editor keeps the
/// new ones. If the reply is lost, the editor loads them again next time.
Task<> ProfilePresenter::SaveReaction(std::shared_ptr<UserReactionGetData> written) {
  UserReactionSaveCommand command;
  command.ReactionData = *written;
  auto saved = co_await Try(EnsureSuccess(Send(std::move(command)), Main()));
  if (saved) _model.ReactionData = written;
  if (IsOutcomeUnknown(saved.Error)) {
    if (!_reaction.Active()) _model.ReactionData = nullptr;
  } else if (const auto known = _model.ReactionData) {
    _view->SelfView().SetTalkText(known->Word ? known->Word->Message : "");
  }
  saved.Take();
}

void ProfilePresenter::HideReactionView() {
  _view->ProfileReactionView().Hide();
  _view->CloseButton().Show();
  _reaction.Release();
  _view->AvatarView().UpdateAvatarOrder(OrderOf(SceneCanvas::Profile::Avatar));
  _view->AvatarView().SetNormalMode();
  _view->SelfView().HideTalk();
  if (_model.ReactionData) _view->SelfView().SetTalkText(_view->ProfileReactionView().Word());
}

// ---- Share card

void ProfilePresenter::ConnectShare() {
  _view->SelfView().ShareButton().OnClick([this] { ShowShare(Code()); });
  ProfileShareView& card = _view->ProfileShareView();
  card.ShareButton().OnClick([this] { Start(*this, Share()); });
  card.SaveButton().OnClick([this] { Start(*this, SaveCard()); });
  card.CloseButton().OnClick([this] { HideShare(); });
  card.FaqButton().OnClick([this] {
    Hints::Glitter(_view->ProfileShareView().FaqButton().Host(), SceneCanvas::Profile::Front);
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", std::string("option_sp"), false, 0.24f);
  });
}

void ProfilePresenter::OpenShareViewOnly(const std::string& userCode, std::string via) {
  _model.Via = std::move(via);
  _view->ProfileShareView().CloseButton().OnClick([this] {
    HideShare();
    Main().CloseScene(ProjectScene::Profile());
  });
  ShowShare(userCode);
  _view->OpenShareViewOnly();
}

void ProfilePresenter::ShowShare(const std::string& code) {
  _share = ScreenLock(SceneCanvas::Profile::Base);
  _view->ProfileShareView().Show(code);
  RotateUtility::AllowPortrait();
  if (_model.ProfileShareData) return;
  Send(ShareGetCommand{.Type = "profile"}, {*this, [this](const auto& reply) {
                                              _model.ProfileShareData = reply;
                                              _view->ProfileShareView().UpdateBackgroundList(*reply);
                                            }});
}

void ProfilePresenter::HideShare() {
  RotateUtility::DenyPortrait();
  _share.Release();
  _view->ProfileShareView().Hide();
}

TextureRef ProfilePresenter::RenderCard() {
  constexpr int WIDTH = 288, HEIGHT = 162;
  ProfileShareView& view = _view->ProfileShareView();
  const TextureRef card = Reciprocate(ProjectScene::CommonUI(), "CreateShareImage",
                                      WeakRef<BaseUIComponent>(view.BackgroundImage()), WIDTH, HEIGHT)
                              .Or(TextureRef());
  view.OnSaveUserImage();
  return card;
}

Task<> ProfilePresenter::Share() {
  YRThickButton& button = _view->ProfileShareView().ShareButton();
  button.Disable();
  const std::string message = _model.ProfileShareData ? _model.ProfileShareData->Message : "";
  if (!co_await NativePlatformManager::Instance().Share(RenderCard(), Main().GetZovivuriId(), message)) {
    ShowErrorToast("シェアに失敗しました");
  }
  button.Enable();
  const bool isDressedUp = _model.Via == ProjectScene::Dressup().ToString();
  Send(FrontLogCommand{.Type = isDressedUp ? "share_body_edit" : "share_profile"}, [] {});
}

Task<> ProfilePresenter::SaveCard() {
  YRThickButton& button = _view->ProfileShareView().SaveButton();
  button.Disable();
  co_await SavePicture(RenderCard());
  button.Enable();
}

}  // namespace Halvo
