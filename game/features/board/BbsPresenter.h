#pragma once
#include <set>

#include "game/features/board/BbsModel.h"
#include "game/features/board/BbsView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/Throttle.h"

namespace Halvo {

/// The bulletin board. Each player has one, on which others write; on their own they also find topics for everybody,
/// and what others have done to their posts.
class BbsPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Bbs"; }
  bool IsOpen() const override { return _view && _view->IsOpen(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  /// The type says with which tab the own board begins: "self", "notification", or else the topics for everybody.
  void OpenBbs(const std::string& userCode, const std::string& userName, const std::string& type);
  void ToggleSelfBbs(int notification);
  /// Gives the seconds that it takes.
  float CloseBbs(bool doMotion, bool doResetSelfMode);
  /// The player has blocked somebody, or does no longer.
  void OnUserBlock(const std::string& code);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Error = VeskClientException;
  using PostList = std::shared_ptr<BbsPostListData>;
  struct Opening {
    std::string UserCode, UserName, Type;
  };

  void BindLists();
  void BindWindows();
  void Bind(BbsTimeline& timeline);

  // ---- opening
  Task<> CheckFirst(Opening opening);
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

  // ---- tabs
  bool Select(BbsTabButton& tab);  // false if it is selected already
  void SelectGlobalBbsTab();
  void SelectSelfBbsTab();
  void SelectNotificationTab();
  void ShowNotifications();
  void ShowGlobalTopicList();
  void ShowGlobalBbsContainer();
  void ShowSelfBbsContainer();
  void ShowNotificationContainer();
  void SelectGlobalTopic(const BbsTopicData& topic);
  void TopicIsRead(const std::string& topicId);

  // ---- lists
  std::string SelfCode() const;
  bool IsOwnBoard() const { return _model->OwnerUserCode == SelfCode(); }
  std::string BoardTopic() const { return "land-" + _model->OwnerUserCode; }
  void RequestTopicList();
  void RequestPosts(bool isGlobal, BbsPage page, bool toTop);
  void OnPosts(bool isGlobal, const PostList& reply, BbsPage page, bool toTop);
  void RequestNotifications(BbsPage page, bool toTop);

  // ---- what is done with posts
  BbsPostCallbacks Taps();
  void ForEachItem(const std::string& postId, const std::function<void(BbsPostItem&)>& call) const;
  void EditPost(const std::string& replyToPostId, const std::string& topicId);
  void SendPost();
  /// Nobody has answered to it, but it may be on the board.
  void LookForLostPost();
  void OnPostCreated(const std::string& topicId);
  /// That others see.
  void ShowOwnTitle();
  void SaveTitle(const std::string& title);
  void Like(const std::string& postId, bool wasLiked);
  void LookAtUnsurePosts();
  void ShowLikeList(const std::string& postId, int count);
  void RequestLikes(const std::string& postId, BbsPage page);
  void ReportPost(const std::shared_ptr<BbsPostData>& post);
  void SendReport();
  void ConfirmDeletePost(const std::shared_ptr<BbsPostData>& post);
  void DeletePost(const std::string& postId);
  /// Takes it out of all lists.
  void ForgetPost(const std::string& postId);
  /// For what failed about one post, which may be gone by now.
  void OnPostError(const std::string& postId, const Error& error);
  void ShowDetail(const std::string& postId);
  void ShowProfile(const std::string& code);
  void Complete(std::string message);

  WeakRef<BbsView> _view;
  std::unique_ptr<BbsModel> _model;
  ScopedSubscription _opening, _showing;
  std::string _selectedGlobalTopicId;
  bool _isPostLost{}, _isTitleUnsure{};
  std::set<std::string> _unsure;  // posts that may be liked or deleted by now, or not: the answer is missing
  Throttle _topicRequests{10}, _notificationRequests{5};
  std::optional<Throttle> _postRequests{5.};
  ModalOpener _rule, _detail, _information, _write, _likes, _report, _delete, _complete;
  ScreenLock _fetching;  // a post that will be shown alone
};

}  // namespace Halvo
