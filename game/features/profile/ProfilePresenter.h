#pragma once
#include "game/core/names/AreaAvatarStatus.h"
#include "game/features/profile/ProfileModel.h"
#include "game/features/profile/ProfileView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Shows who a player is. On their own page players write what others read there, choose a title and make a picture to
/// share; from those of others they visit, befriend or block them.
class ProfilePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Profile().ToString(); }
  void OnInitialize() override;
  void Close() override;

  void Open(const std::string& code);
  /// Only the card to share. `via` is the scene that wants it.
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
  static constexpr float DIM = 0.7f;  // below a question
  using Profile = std::shared_ptr<UserProfileData>;

  // ---- opening and closing
  void OnRequestProfile(const Profile& reply);
  void SetOwner();
  Task<> WaitStart();
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void CancelOpen();
  void StartCloseProfile();
  void SetAvatarStatus(AreaAvatarStatus status);

  // ---- the player and whose page it is
  void ConnectRelation();
  void Confirm(ProfileBlockConfirmView& window, Callback<void()> submit);
  void RequestFavorite(bool adds);
  void RequestFriend(bool adds);
  Callback<void(const VeskClientException&)> RelationRefused();
  void RequestBlock(bool block);
  void LookAgain();
  void GoArea();
  void OpenBoard();

  // ---- what only the player's own page has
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
  TextureRef TakeCard();

  const std::string& Code() const { return _model.ProfileData->Code; }

  WeakRef<ProfileView> _view;
  ProfileModel _model;
  std::string _wanted;           // whose page is to be shown
  bool _isShowSequence = false;  // the loading screen is still before it
  ScopedSubscription _waitStart, _coming;
  ScreenLock _page, _honor, _reaction, _share;
  ModalOpener _question;
};

}  // namespace Halvo
