// BbsPresenter: the tabs and their lists.
#include "game/features/board/BbsPresenter.h"
#include "game/features/board/BbsText.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

static constexpr int PAGE = 30;

std::string BbsPresenter::SelfCode() const {
  const auto self = Main().GetSelfAvatarData();
  return self ? self->Code : std::string();
}

void BbsPresenter::BindLists() {
  BbsGlobalBbsContainer& global = _view->GlobalBbsContainer();
  global.SelectTopic = [this](const BbsTopicData& topic) { SelectGlobalTopic(topic); };
  global.OnTappedTopicReloadButton = [this] { RequestTopicList(); };
  Bind(global.TimelineScroll());
  Bind(_view->SelfBbsContainer());

  BbsNotificationContainer& notifications = _view->NotificationContainer();
  notifications.OnTappedReloadButton = [this] { RequestNotifications(BbsPage::Newer, true); };
  notifications.OnTappedMoreNotificationButton = [this] { RequestNotifications(BbsPage::Older, false); };
  notifications.OnTappedReturnButton = [this](const auto& data) {
    if (data->Post) ShowDetail(data->Post->Reply);
  };
  notifications.OnTappedPostButton = [this](const auto& data) {
    if (data->Post) ShowDetail(data->Post->Original);
  };
  notifications.OnTappedUserButton = [this](const std::string& code) { ShowProfile(code); };
}

void BbsPresenter::Bind(BbsTimeline& timeline) {
  const bool isGlobal = &timeline != &_view->SelfBbsContainer();
  timeline.Callbacks = Taps();
  timeline.OnTappedReloadButton = [this, isGlobal] { RequestPosts(isGlobal, BbsPage::Newer, true); };
  timeline.OnTappedMorePostButton = [this, isGlobal] { RequestPosts(isGlobal, BbsPage::Older, false); };
  timeline.OnTappedWriteButton = [this, isGlobal] { EditPost("", isGlobal ? _selectedGlobalTopicId : BoardTopic()); };
}

// ---- Tabs

bool BbsPresenter::Select(BbsTabButton& tab) {
  if (tab.IsSelected()) return false;
  for (BbsTabButton* one : {&_view->GlobalBbsTab(), &_view->SelfBbsTab(), &_view->NotificationTab()}) {
    one->Selected(one == &tab);
  }
  _view->GlobalBbsContainer().Hide();
  _view->SelfBbsContainer().Hide();
  _view->NotificationContainer().Hide();
  _view->SetWaiting(true);
  return true;
}

void BbsPresenter::SelectGlobalBbsTab() {
  if (Select(_view->GlobalBbsTab())) ShowGlobalTopicList();
}

void BbsPresenter::ShowGlobalTopicList() {
  _view->UpdateTitle({.Text = "何について話す？"});
  _view->GlobalBbsContainer().Show();
  _view->GlobalBbsContainer().TopContainer().Show();
  _view->GlobalBbsContainer().TimelineScroll().Hide();
  const bool isMissing = !_model->TopicListData || _model->TopicListData->List.empty();
  _view->SetWaiting(isMissing);
  if (isMissing) RequestTopicList();
}

/// Shows the posts of a topic, or keeps the topic list open until the topic's first page has arrived.
void BbsPresenter::SelectGlobalTopic(const BbsTopicData& topic) {
  _selectedGlobalTopicId = topic.TopicId;
  const bool isListed = _model->Global.HasTopic(topic.TopicId);
  if (isListed) {
    ShowGlobalBbsContainer();
    if (!topic.IsNew) return;
  } else {
    _model->Global = {};
    _view->UpdateTitle({});
    _view->GlobalBbsContainer().TimelineScroll().Reset();
  }
  RequestPosts(true, BbsPage::Newer, true);
}

void BbsPresenter::TopicIsRead(const std::string& topicId) {
  if (!_model->TopicListData) return;
  for (auto& topic : _model->TopicListData->List) {
    if (topic->TopicId != topicId || !std::exchange(topic->IsNew, false)) continue;
    _view->GlobalBbsContainer().UpdateTopic(*topic);
  }
}

void BbsPresenter::ShowGlobalBbsContainer() {
  _view->UpdateTitle({.Text = _model->Global.Data()->Topic, .HasBackButton = true});
  _view->SetWaiting(false);
  _view->GlobalBbsContainer().TopContainer().Hide();
  _view->GlobalBbsContainer().TimelineScroll().Show();
}

void BbsPresenter::SelectSelfBbsTab() {
  if (!Select(_view->SelfBbsTab())) return;
  if (_model->Self.Data()) ShowSelfBbsContainer();
  else RequestPosts(false, BbsPage::Newer, true);
}

void BbsPresenter::ShowSelfBbsContainer() {
  const bool isOwn = IsOwnBoard();
  _view->UpdateTitle({.Text = _model->Self.Data() ? _model->Self.Data()->Topic : "",
                      .IsEditable = isOwn,
                      .OwnerCode = isOwn ? "" : _model->OwnerUserCode,
                      .Name = _model->OwnerUserName,
                      .IsBoard = true});
  _view->SetWaiting(false);
  _view->SelfBbsContainer().Show();
}

void BbsPresenter::SelectNotificationTab() {
  if (Select(_view->NotificationTab())) ShowNotifications();
}

/// Shows the known notifications at once and requests newer ones.
void BbsPresenter::ShowNotifications() {
  BbsTabButton& tab = _view->NotificationTab();
  if (!_model->HasNotifications || tab.HasNotification()) RequestNotifications(BbsPage::Newer, true);
  if (_model->HasNotifications) ShowNotificationContainer();
  tab.UpdateNotification(0);
}

void BbsPresenter::ShowNotificationContainer() {
  _view->UpdateTitle({.Text = "通知"});
  _view->SetWaiting(false);
  _view->NotificationContainer().Show();
}

// ---- Topics

void BbsPresenter::RequestTopicList() {
  _topicRequests.Run(*this, [this] {
    const auto show = [this](const std::shared_ptr<BbsTopicListData>& reply) {
      _model->TopicListData = reply;
      _view->GlobalBbsContainer().UpdateData(*reply);
      if (_view->GlobalBbsTab().IsSelected()) _view->SetWaiting(false);
    };
    const auto fail = [this](const Error& error) {
      OnError(error);
      if (_view->GlobalBbsTab().IsSelected()) _view->SetWaiting(false);
    };
    Send(BbsTopicListCommand(), {*this, show}, {*this, fail});
  });
}

// ---- Posts

void BbsPresenter::RequestPosts(bool isGlobal, BbsPage page, bool toTop) {
  const BbsPosts& posts = isGlobal ? _model->Global : _model->Self;
  BbsPostListCommand command{.TopicId = isGlobal ? _selectedGlobalTopicId : BoardTopic(), .Size = PAGE};
  (page == BbsPage::Newer ? command.SinceId : command.MaxId) = page == BbsPage::Newer ? posts.SinceId : posts.MaxId;
  _postRequests->Run(*this, [this, isGlobal, page, toTop, command] {
    const auto show = [this, isGlobal, page, toTop, topic = *command.TopicId](const PostList& reply) {
      for (auto& post : reply->List) {
        if (post->TopicId.empty()) post->TopicId = topic;
      }
      if (reply->TopicId == topic) OnPosts(isGlobal, reply, page, toTop);
    };
    const auto fail = [this, isGlobal](const Error& error) {
      OnError(error);
      // Show a list from which the player can try again.
      if (!isGlobal && _view->SelfBbsTab().IsSelected()) ShowSelfBbsContainer();
      if (isGlobal && _view->GlobalBbsTab().IsSelected() && !_model->Global.Data()) ShowGlobalTopicList();
    };
    Send(command, {*this, show}, {*this, fail});
  });
}

/// Ignores replies for a board or topic that is no longer open.
void BbsPresenter::OnPosts(bool isGlobal, const PostList& reply, BbsPage page, bool toTop) {
  if (reply->TopicId != (isGlobal ? _selectedGlobalTopicId : BoardTopic())) return;
  BbsPosts& posts = isGlobal ? _model->Global : _model->Self;
  BbsTimeline& timeline = isGlobal ? _view->GlobalBbsContainer().TimelineScroll() : _view->SelfBbsContainer();
  const bool isFirst = !posts.HasTopic(reply->TopicId);
  posts.Set(reply, page);
  if (isGlobal && page == BbsPage::Newer) TopicIsRead(reply->TopicId);
  if (!isGlobal && IsOwnBoard() && std::exchange(_isTitleUnsure, false)) {
    posts.Data()->Topic = reply->Topic;
    ShowOwnTitle();
  }
  if (isFirst || page == BbsPage::Older) timeline.UpdateMoreButton(reply->HasOlder);
  timeline.AddPostData(SelfCode(), !isGlobal && IsOwnBoard(), reply->List, page, isFirst);
  if (toTop && !isFirst && !reply->List.empty()) timeline.MoveToTop();
  BbsWriteWindow& window = _view->WriteWindow();
  const auto isSent = [&, draft = window.CurrentDraft()](const auto& post) {
    return post->User && post->User->Code == SelfCode() && BbsText::DecodeHtml(post->Body) == draft.Text &&
           reply->TopicId == draft.TopicId;
  };
  if (!window.IsActive() && page == BbsPage::Newer) {
    const BbsWriteWindow::Draft draft = window.CurrentDraft();
    if (std::ranges::any_of(reply->List, isSent)) {  // the post was saved, only the reply to it was lost
      window.Reset();
      _isPostLost = false;
    } else if (_isPostLost && reply->TopicId == draft.TopicId) {
      EditPost(draft.ReplyToPostId, draft.TopicId);
      ShowErrorToast("ことばが とどきませんでした。\nもういちど おくってね");
    }
  }
  if (!isFirst) return;
  if (isGlobal && _view->GlobalBbsTab().IsSelected()) ShowGlobalBbsContainer();
  if (!isGlobal && _view->SelfBbsTab().IsSelected()) ShowSelfBbsContainer();
}

// ---- Notifications

void BbsPresenter::RequestNotifications(BbsPage page, bool toTop) {
  BbsNotificationListCommand command{.Size = PAGE};
  if (page == BbsPage::Newer) command.SinceId = _model->Notifications.SinceId;
  else command.MaxId = _model->Notifications.MaxId;
  _notificationRequests.Run(*this, [this, page, toTop, command] {
    const auto show = [this, page, toTop](const std::shared_ptr<BbsNotificationListData>& reply) {
      const bool isFirst = !_model->HasNotifications;
      BbsNotificationContainer& list = _view->NotificationContainer();
      _model->SetNotificationsData(*reply, page);
      if (isFirst || page == BbsPage::Older) list.UpdateMoreButton(reply->HasOlder);
      list.AddNotificationData(reply->List, page, isFirst);
      if (toTop && !isFirst) list.MoveToTop();
      if (isFirst && _view->NotificationTab().IsSelected()) ShowNotificationContainer();
    };
    const auto fail = [this](const Error& error) {
      OnError(error);
      if (_view->NotificationTab().IsSelected()) ShowNotificationContainer();
    };
    Send(command, {*this, show}, {*this, fail});
  });
}

}  // namespace Halvo
