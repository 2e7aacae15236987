#pragma once
#include "game/features/hud/ConductViews.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/VisitorViews.h"

namespace Halvo {

struct IResponse;

/// List of the players in the same area, and what the player can do to them: favourites, friends, blocking, kicking,
/// reports.
class HudVisitors final : public HudSubPresenter {
 public:
  using User = VisitorActions::User;

  Callback<void(std::string code)> ShowProfile;
  bool IsGod = false;  // operators may kick players anywhere

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  void OpenVisitorList();
  void HideVisitorList();
  /// Reloads the list if it is open.
  void RefreshVisitorList();
  UserMiniProfileView& MiniProfile() const { return *_userMiniProfileView; }
  /// Closes the list and its windows before the player changes areas. An open report stays.
  void WillEnterArea();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _userMiniProfileView, _chatVisitorListView, _chatPopupLockLayer, _chatReportWindow,
           _chatUserConductView, _chatUserConductCompleteView);
  }

 private:
  bool CanKick() const { return Main().IsSelfArea() || IsGod; }
  bool IsHere(const std::string& code) const;
  /// Reloads the open list or profile and the menu's marks after a reconnection, a refusal, or a request whose
  /// outcome is unknown.
  void AskAnew();
  void RequestAreaUserProfileList() { _listLoading = Start(*this, ListVisitors()); }
  Task<> ListVisitors();
  void ShowUserMiniProfile(std::string code) { _profileLoading = Start(*this, LoadMiniProfile(std::move(code))); }
  Task<> LoadMiniProfile(std::string code);
  void RequestAreaEnter(const std::string& code);

  void ShowPopup(BaseUIComponent& window) { OpenPopup(*_chatPopupLockLayer, window); }
  void HidePopup(BaseUIComponent& window) { ClosePopup(*_chatPopupLockLayer, window); }
  void Confirm(Conduct conduct, User user, Callback<void()> submit);
  void Complete(Conduct conduct);
  /// Applies a change to the player's row and to the small profile, if they are shown.
  void Tell(const std::string& code, Callback<void(ChatVisitorItemView&)> change);
  Callback<void(const VeskClientException&)> PopupFailed();

  void RequestFriend(const std::string& code, bool isRequestFriend);
  void AcceptFriend(const std::string& code);
  void OnFriend(bool isRequest, const IResponse* reply, const std::string& code, bool fromProfile);
  void RequestUserBlock(const std::string& code, bool isBlock);
  void OnUserBlock(const IResponse* reply, const std::string& code, bool fromProfile);
  void RequestUserKick(const std::string& code, bool fromBlock);
  void HideKick(const std::string& code);
  void OnBroadcastAreaUserKick(std::shared_ptr<AreaUserLeaveData> data);
  void RequestFavorite(const std::string& code, bool addFavorite);
  void OnFavorite(bool isAdded, const IResponse* reply, const std::string& code);
  void SendReport();

  WeakRef<UserMiniProfileView> _userMiniProfileView;
  WeakRef<ChatVisitorListView> _chatVisitorListView;
  WeakRef<BaseUIComponent> _chatPopupLockLayer;
  WeakRef<ChatReportWindow> _chatReportWindow;
  WeakRef<ChatUserConductView> _chatUserConductView;
  WeakRef<ChatUserConductCompleteView> _chatUserConductCompleteView;
  ModalOpener _list;
  ScreenLock _listLock;     // locks the screen until the list opens
  std::string _kickedUser;  // player who was kicked by hand, until the server confirms it
  ScopedSubscription _listLoading, _profileLoading;
};

}  // namespace Halvo
