#pragma once
#include "game/core/names/AreaAvatarStatus.h"
#include "game/features/profile/ProfileModel.h"
#include "game/features/profile/ProfileView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of a player's profile. In their own profile players edit what others read, choose a title and make a
/// picture to share. From others' profiles they visit, befriend or block the owner.
class ProfilePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Profile().ToString(); }
  void OnInitialize() override;
  void Close() override;

  void Open(const std::string& code);
  /// Opens only the share card, for the scene `via`.
  void OpenShareViewOnly(const std::string& userCode, std::string via);
  void HideAndCloseProfile();
  void CheckOpenToClose();
  void OnCloseHonor() { _honor.Release(); }
  void OnSaveHonor(HonorItemView::Title title) { _view->SelfView().UpdateHonor(std::move(title)); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr float DIM = 0.7f;  // opacity of the shade behind a confirmation
  using Profile = std::shared_ptr<UserProfileData>;

  // ---- Opening and closing
  void OnRequestProfile(const Profile& reply);
  void SetOwner();
  Task<> WaitStart();
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void CancelOpen();
  void StartCloseProfile();
  void SetAvatarStatus(AreaAvatarStatus status);

  // ---- Relation between the player and the profile's owner
  void ConnectRelation();
  void Confirm(ProfileBlockConfirmView& window, Callback<void()> submit);
  void RequestFavorite(bool adds);
  void RequestFriend(bool adds);
  void AcceptFriend();
  Callback<void(const VeskClientException&)> OnRelationError();
  void RequestBlock(bool block);
  void ReloadProfile();
  void GoArea();
  void OpenBoard();

  // ---- The player's own profile
  void ConnectOwn();
  template <class T> Task<> Write(T command, std::string UserProfileData::*which, std::string text);
  Task<> Rename(std::string name);
  void OpenDressup();
  void OpenHonor();
  void OpenReaction();
  Task<> LoadReaction();
  void CloseReaction();
  Task<> SaveReaction(std::shared_ptr<UserReactionGetData> written);
  void HideReactionView();
  void ConnectShare();
  void ShowShare(const std::string& code);
  void HideShare();
  Task<> Share();
  Task<> SaveCard();
  TextureRef RenderCard();

  const std::string& Code() const { return _model.ProfileData->Code; }

  WeakRef<ProfileView> _view;
  ProfileModel _model;
  std::string _requestedCode;    // code of the player whose profile was requested last
  bool _isShowSequence = false;  // whether the loading screen still covers the profile
  ScopedSubscription _waitStart, _avatarLoading;
  ScreenLock _page, _honor, _reaction, _share;
  ModalOpener _question;
};

}  // namespace Halvo
