#pragma once
#include "game/features/hud/ConductViews.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/VisitorViews.h"

namespace Halvo {

struct IResponse;

/// Who is in the same garden, and what the player does about them: favourites, friends, blocks, sending away, reports.
class HudVisitors final : public HudSubPresenter {
 public:
  using User = VisitorActions::User;

  Callback<void(std::string code)> ShowProfile;
  bool IsGod = false;  // the player looks after the game, and may send people away anywhere

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  void OpenVisitorList();
  void HideVisitorList();
  /// Others have come or gone.
  void RefreshVisitorList();
  UserMiniProfileView& MiniProfile() const { return *_userMiniProfileView; }
  /// Who is here stays here.
  void WillEnterArea();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _userMiniProfileView, _chatVisitorListView, _chatPopupLockLayer, _chatReportWindow,
           _chatUserConductView, _chatUserConductCompleteView);
  }

 private:
  bool MaySendAway() const { return Main().IsSelfArea() || IsGod; }
  bool IsHere(const std::string& code) const;
  /// Somebody may have become a friend or a favourite, or not.
  void AskAnew();
  void RequestAreaUserProfileList() { _listing = Start(*this, ListVisitors()); }
  Task<> ListVisitors();
  void ShowUserMiniProfile(std::string code) { _looking = Start(*this, LookAt(std::move(code))); }
  Task<> LookAt(std::string code);
  void RequestAreaEnter(const std::string& code);

  void ShowPopup(BaseUIComponent& window) { OpenPopup(*_chatPopupLockLayer, window); }
  void HidePopup(BaseUIComponent& window) { ClosePopup(*_chatPopupLockLayer, window); }
  void Confirm(Conduct conduct, User user, Callback<void()> submit);
  void Complete(Conduct conduct);
  /// Tells the row and the small profile of this player, if they are shown.
  void Tell(const std::string& code, Callback<void(ChatVisitorItemView&)> change);
  Callback<void(const VeskClientException&)> PopupFailed();

  void RequestFriend(const std::string& code, bool isRequestFriend);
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
  ScreenLock _awaited;    // until it opens
  std::string _sentAway;  // by hand, and not heard of yet
  ScopedSubscription _listing, _looking;
};

}  // namespace Halvo
