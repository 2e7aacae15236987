#pragma once
#include <set>

#include "game/features/board/BbsModel.h"
#include "game/features/board/BbsView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/Throttle.h"

namespace Halvo {

/// Presenter of the bulletin board. Each player has a board on which others can write. The player's own board also has
/// tabs for global topics and for notifications.
class BbsPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Bbs"; }
  bool IsOpen() const override { return _view && _view->IsOpen(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  /// Opens a player's board. `type` selects the tab if it is the own board: "self", "notification", or anything else
  /// for the global topics.
  void OpenBbs(const std::string& userCode, const std::string& userName, const std::string& type);
  void ToggleSelfBbs(int notification);
  /// Closes the board and returns the seconds that its animation takes, or 0 if it wasn't open.
  float CloseBbs(bool doMotion, bool doResetSelfMode);
  /// Called after the player has blocked or unblocked another player.
  void OnUserBlock(const std::string& code);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Error = VeskClientException;
  using PostList = std::shared_ptr<BbsPostListData>;
  enum class Trigger { Player, Refresh };  // what has caused a request
  struct Opening {
    std::string UserCode, UserName, Type;
  };

  void BindLists();
  void BindWindows();
  void Bind(BbsTimeline& timeline);

  // ---- Opening
  Task<> CheckBeforeFirstOpening(Opening opening);
  Task<> CheckAgain();
  Task<bool> CheckAvailable();
  void ShowUnavailable(const std::shared_ptr<BbsCheckAvailableDetailData>& detail);
  void ShowInitialRuleWindow(const Opening& opening);
  Task<> Agree(Opening opening);
  void Refuse();
  void Enter(const Opening& opening);
  void ShowFirstTab(const std::string& type);
  void ResetAll();
  void CloseWindows();
  void Leave();
  void OnError(const Error& error);

  // ---- Tabs
  bool Select(BbsTabButton& tab);  // returns false if the tab was selected already
  void SelectGlobalBbsTab();
  void SelectSelfBbsTab();
  void SelectNotificationTab();
  void ShowNotifications();
  void ShowGlobalTopicList();
  void ShowGlobalBbsContainer();
  void ShowSelfBbsContainer();
  void ShowNotificationContainer();
  void SelectGlobalTopic(const BbsTopicData& topic);
  void MarkTopicRead(const std::string& topicId);

  // ---- Lists
  std::string SelfCode() const;
  bool IsOwnBoard() const { return _model->OwnerUserCode == SelfCode(); }
  std::string BoardTopic() const { return "land-" + _model->OwnerUserCode; }
  /// Sends a request. If it comes too soon, it waits, or is dropped if it only refreshes a list.
  void Request(Throttle& throttle, Trigger trigger, Callback<void()> send);
  /// Requests what is new in the list that is shown.
  void RefreshList();
  void RequestTopicList(Trigger trigger);
  void RequestPosts(bool isGlobal, BbsPage page, Trigger trigger);
  void OnPosts(bool isGlobal, const PostList& reply, BbsPage page);
  void RequestNotifications(BbsPage page, Trigger trigger);

  // ---- Posts
  BbsPostCallbacks PostCallbacks();
  void ForEachItem(const std::string& postId, const std::function<void(BbsPostItem&)>& call) const;
  void EditPost(const std::string& replyToPostId, const std::string& topicId);
  void SendPost();
  /// Requests the newest posts, to find out whether a post was saved whose reply was lost.
  void CheckLostPost();
  void OnPostCreated(const std::string& topicId);
  /// Shows the board's title again if the own board is open.
  void ShowOwnTitle();
  void SaveTitle(const std::string& title);
  void Like(const std::string& postId, bool wasLiked);
  void ReloadUncertainPosts();
  void ShowLikeList(const std::string& postId, int count);
  void RequestLikes(const std::string& postId, BbsPage page);
  void ReportPost(const std::shared_ptr<BbsPostData>& post);
  void SendReport();
  void ConfirmDeletePost(const std::shared_ptr<BbsPostData>& post);
  void DeletePost(const std::string& postId);
  /// Removes the post from all lists.
  void RemovePostFromLists(const std::string& postId);
  /// Shows an error about a post. Removes the post if it no longer exists.
  void OnPostError(const std::string& postId, const Error& error);
  void ShowDetail(const std::string& postId);
  void ShowProfile(const std::string& code);
  void Complete(std::string message);

  WeakRef<BbsView> _view;
  std::unique_ptr<BbsModel> _model;
  ScopedSubscription _opening, _showing;
  std::string _selectedGlobalTopicId;
  bool _isPostLost = false;
  std::set<std::string> _uncertainPosts;  // posts whose like or deletion got no reply, so that their state is unknown
  Throttle _topicRequests{10}, _notificationRequests{5};
  std::optional<Throttle> _postRequests{5.};
  ModalOpener _rule, _detail, _information, _write, _likes, _report, _delete, _complete;
  ScreenLock _postLock;  // locks the screen while a post is loaded or reported
};

}  // namespace Halvo
