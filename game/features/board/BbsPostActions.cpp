// BbsPresenter: writing, liking, reporting and deleting posts.
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"
#include "engine/render/text/Markup.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsPresenter.h"
#include "game/ui/windows/ReportReasons.h"

namespace Halvo {

using Canvas = SceneCanvas::Bbs;

BbsPostCallbacks BbsPresenter::PostCallbacks() {
  using Post = BbsPostCallbacks::Post;
  return {.Reply = [this](const Post& post) { EditPost(post->PostId, post->TopicId); },
          .Report = [this](const Post& post) { ReportPost(post); },
          .Delete = [this](const Post& post) { ConfirmDeletePost(post); },
          .ShowLikes = [this](const std::string& post, int count) { ShowLikeList(post, count); },
          .Like = [this](const std::string& post, bool isLiked) { Like(post, isLiked); },
          .User = [this](const std::string& code) { ShowProfile(code); }};
}

/// Calls a function for each view of a post: in the lists and in the detail window.
void BbsPresenter::ForEachItem(const std::string& postId, const std::function<void(BbsPostItem&)>& call) const {
  BbsPostItem& alone = _view->PostDetailWindow().PostContainer();
  if (alone.Id() == postId) call(alone);
  for (BbsTimeline* list : {&_view->SelfBbsContainer(), &_view->GlobalBbsContainer().TimelineScroll()}) {
    if (BbsPostItem* const item = list->GetPostItem(postId)) call(*item);
  }
}

void BbsPresenter::Complete(std::string message) {
  _view->ActionCompleteWindow().UpdateText(std::move(message));
  _complete.Open(_view->ActionCompleteWindow(), Canvas::Middle);
}

void BbsPresenter::RemovePostFromLists(const std::string& postId) {
  _view->SelfBbsContainer().RemovePost(postId);
  _view->GlobalBbsContainer().TimelineScroll().DeletedPost(postId);
}

void BbsPresenter::OnPostError(const std::string& postId, const Error& error) {
  if (error.Key == "bbs.postNotFound") RemovePostFromLists(postId);
  OnError(error);
}

// ---- Writing

void BbsPresenter::EditPost(const std::string& replyToPostId, const std::string& topicId) {
  BbsWriteWindow& window = _view->WriteWindow();
  window.StartEdit(replyToPostId, topicId);
  window.SetSending(false);
  _write.Open(window, Canvas::Middle);
  window.InputField().Focus();
  _isPostLost = false;
}

/// Sends the written post. The window keeps the text until the server has saved it.
void BbsPresenter::SendPost() {
  BbsWriteWindow& window = _view->WriteWindow();
  const BbsWriteWindow::Draft draft = window.CurrentDraft();
  if (Unicode::IsBlank(draft.Text)) {
    window.Reset();
    return _write.Close();
  }
  BbsPostCreateCommand command{.TopicId = draft.TopicId, .Body = draft.Text};
  if (!draft.ReplyToPostId.empty()) command.ReplyTo = draft.ReplyToPostId;
  const auto done = [this, &window, draft] {
    window.SetSending(false);
    if (window.CurrentDraft() == draft) {
      window.Reset();
      _write.Close();
    }
    if (IsOpen()) OnPostCreated(draft.TopicId);
  };
  const auto fail = [this, &window, draft](const Error& error) {
    window.SetSending(false);
    _isPostLost = error.IsOutcomeUnknown();
    if (_isPostLost) _write.Close();  // the board's next page shows whether the post was saved
    if (error.Key == "bbs.postNotFound" && window.CurrentDraft() == draft) window.ClearReplyTarget();
    OnPostError(draft.ReplyToPostId, error);
  };
  window.SetSending(true);
  Send(command, {*this, done}, {*this, fail});
}

void BbsPresenter::CheckLostPost() {
  if (!IsOpen()) return;
  if (_view->SelfBbsTab().IsSelected()) RequestPosts(false, BbsPage::Newer, Trigger::Player);
  else if (_view->GlobalBbsTab().IsSelected() && _model->Global.Data()) {
    RequestPosts(true, BbsPage::Newer, Trigger::Player);
  }
}

/// Requests the new post and informs the player that it was saved.
void BbsPresenter::OnPostCreated(const std::string& topicId) {
  // Skips the pause between requests, since the notifications tab doesn't show that one waits.
  if (_view->NotificationTab().IsSelected()) _postRequests.emplace(5.);
  if (_view->SelfBbsTab().IsSelected() || _model->Self.HasTopic(topicId))
    RequestPosts(false, BbsPage::Newer, Trigger::Player);
  else if (_model->Global.HasTopic(topicId)) RequestPosts(true, BbsPage::Newer, Trigger::Player);
  Complete("書き込みしました");
}

void BbsPresenter::ShowOwnTitle() {
  if (IsOwnBoard() && _view->SelfBbsTab().IsSelected()) ShowSelfBbsContainer();
}

void BbsPresenter::SaveTitle(const std::string& title) {
  const auto done = [this](const std::shared_ptr<BbsTopicSaveData>& reply) {
    if (_model->Self.HasTopic(reply->TopicId)) _model->Self.Data()->Topic = reply->Topic;
    ShowOwnTitle();
  };
  const auto fail = [this](const Error& error) {
    if (!error.IsOutcomeUnknown()) ShowOwnTitle();
    OnError(error);
  };
  Send(BbsTopicSaveCommand{.TopicId = "land-" + SelfCode(), .Topic = title}, {*this, done}, {*this, fail});
}

// ---- Likes

void BbsPresenter::Like(const std::string& postId, bool wasLiked) {
  const auto show = [this, postId](bool isLiked, bool isWaiting) {
    ForEachItem(postId, [&](BbsPostItem& item) {
      item.UpdateLike(isLiked);
      item.LockRequestLike(isWaiting);
    });
  };
  show(!wasLiked, true);
  const auto fail = [this, show, postId, wasLiked](const Error& error) {
    if (error.IsOutcomeUnknown()) _uncertainPosts.insert(postId);
    // If the reply was lost, the like stays as the player set it until the post is read again.
    show(error.IsOutcomeUnknown() ? !wasLiked : wasLiked, false);
    OnPostError(postId, error);
  };
  Send(BbsLikeCommand{.PostId = postId, .Like = !wasLiked},
       {*this, [show](const std::shared_ptr<BbsLikeData>& reply) { show(reply->Liked, false); }}, {*this, fail});
}

void BbsPresenter::ReloadUncertainPosts() {
  for (const std::string& postId : std::exchange(_uncertainPosts, {})) {
    const auto show = [this](const std::shared_ptr<BbsPostData>& post) {
      ForEachItem(post->PostId, [&](BbsPostItem& item) { item.UpdateLike(post->Liked, post->LikeCount); });
    };
    const auto fail = [this, postId](const Error& error) {
      if (error.IsOutcomeUnknown()) _uncertainPosts.insert(postId);
      else OnPostError(postId, error);
    };
    Send(BbsPostGetCommand{.PostId = postId}, {*this, show}, {*this, fail});
  }
}

void BbsPresenter::ShowLikeList(const std::string& postId, int count) {
  _likes.Open(_view->LikeList(), Canvas::Middle);
  if (_view->LikeList().PostId() != postId) {
    _model->LikeMaxId.reset();
    _view->LikeList().Reset();
    _view->LikeList().UpdateTotalCount(postId, count);
  }
  RequestLikes(postId, BbsPage::Newer);
}

void BbsPresenter::RequestLikes(const std::string& postId, BbsPage page) {
  constexpr int PAGE = 30;
  BbsPostLikeListCommand command{.PostId = postId, .Size = PAGE};
  if (page == BbsPage::Older) command.MaxId = _model->LikeMaxId;
  const auto show = [this, postId, page](const std::shared_ptr<BbsPostLikeListData>& reply) {
    BbsLikeList& list = _view->LikeList();
    if (postId != list.PostId()) return;  // the player has opened another post's likes
    list.UpdateTotalCount(postId, reply->Total);
    const bool isContinued = list.AddUserData(*reply, page);
    const auto oldest = std::ranges::find_if(reply->Likes, [](auto& like) { return like->User != nullptr; });
    if (!isContinued && oldest != reply->Likes.end()) _model->LikeMaxId = (*oldest)->User->Code;
  };
  Send(command, {*this, show}, {*this, [this, postId](const Error& error) { OnPostError(postId, error); }});
}

// ---- Reports

void BbsPresenter::ReportPost(const std::shared_ptr<BbsPostData>& post) {
  _view->ReportWindow().UpdateData(post);
  _report.Open(_view->ReportWindow(), Canvas::Middle);
}

void BbsPresenter::SendReport() {
  const BbsReportWindow& window = _view->ReportWindow();
  const std::string& reason = window.ResultPulldown().SelectedKay();
  if (reason == ReportReasons::NONE) return ShowErrorToast("通報の理由を選択してください");
  const std::string postId = window.PostContainer().Id();
  _report.Close();
  _postLock = ScreenLock(Canvas::Middle, ModalOpener::DIM);
  const auto done = [this] {
    if (!_postLock.Active()) return;  // the board was closed meanwhile
    _postLock.Release();
    Complete("<color=#FF7C79>通報しました</color>");
  };
  const auto fail = [this, postId](const Error& error) {
    _postLock.Release();
    OnPostError(postId, error);
  };
  Send(BbsPostReportCommand{.PostId = postId,
                            .Category = ParseNumber<int32_t>(reason).value_or(0),
                            .Text = window.Input().GetInputText()},
       {*this, done}, {*this, fail});
}

// ---- Deleting

void BbsPresenter::ConfirmDeletePost(const std::shared_ptr<BbsPostData>& post) {
  const bool isOwn = post->User && post->User->Code == SelfCode();
  const std::string whose = isOwn ? "自分" : EscapeMarkup(post->User ? post->User->Name : "") + "さん";
  YRConfirmWindow& window = _view->DeleteConfirmWindow();
  window.SetText(whose + "の\n<color=#FF7C79>書き込みを削除しますか？</color>");
  window.OnExcute = [this, postId = post->PostId] { DeletePost(postId); };
  _delete.Open(window, Canvas::Middle);
}

void BbsPresenter::DeletePost(const std::string& postId) {
  _delete.Close();
  _detail.Close();
  const auto fail = [this, postId](const Error& error) {
    if (error.IsOutcomeUnknown()) _uncertainPosts.insert(postId);
    OnPostError(postId, error);
  };
  Send(BbsPostDeleteCommand{.PostId = postId}, {*this, [this, postId] { RemovePostFromLists(postId); }}, {*this, fail});
}

// ---- Detail window and profiles

void BbsPresenter::ShowDetail(const std::string& postId) {
  _postLock = ScreenLock(Canvas::Base, ModalOpener::DIM);
  const auto show = [this](const std::shared_ptr<BbsPostData>& post) {
    if (!_postLock.Active()) return;  // the board was closed meanwhile
    _postLock.Release();
    BbsPostDetailWindow& window = _view->PostDetailWindow();
    window.PostContainer().HideOptionBalloon();
    window.PostContainer().UpdateData(SelfCode(), post->TopicId == "land-" + SelfCode(), post);
    ForEachItem(post->PostId, [&](BbsPostItem& item) { item.UpdateLike(post->Liked, post->LikeCount); });
    _detail.Open(window, Canvas::Base);
  };
  const auto fail = [this, postId](const Error& error) {
    _postLock.Release();
    OnPostError(postId, error);
  };
  Send(BbsPostGetCommand{.PostId = postId}, {*this, show}, {*this, fail});
}

void BbsPresenter::ShowProfile(const std::string& code) {
  const auto setStatus = [this](AreaAvatarStatus status) {
    Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", status);
  };
  setStatus(AreaAvatarStatus::OtherUI);
  OpenBehindLoading({ProjectScene::Profile(), "Open", {code}}, TipsType::None,
                    {*this, [setStatus] { setStatus(AreaAvatarStatus::Normal); }});
}

}  // namespace Halvo
