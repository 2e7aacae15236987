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
  global.OnTappedTopicReloadButton = [this] { RequestTopicList(Trigger::Player); };
  Bind(global.TimelineScroll());
  Bind(_view->SelfBbsContainer());

  BbsNotificationContainer& notifications = _view->NotificationContainer();
  notifications.OnTappedReloadButton = [this] { RequestNotifications(BbsPage::Newer, Trigger::Player); };
  notifications.OnTappedMoreNotificationButton = [this] { RequestNotifications(BbsPage::Older, Trigger::Player); };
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
  timeline.Callbacks = PostCallbacks();
  timeline.OnTappedReloadButton = [this, isGlobal] { RequestPosts(isGlobal, BbsPage::Newer, Trigger::Player); };
  timeline.OnTappedMorePostButton = [this, isGlobal] { RequestPosts(isGlobal, BbsPage::Older, Trigger::Player); };
  timeline.OnTappedWriteButton = [this, isGlobal] { EditPost("", isGlobal ? _selectedGlobalTopicId : BoardTopic()); };
}

void BbsPresenter::Request(Throttle& throttle, Trigger trigger, Callback<void()> send) {
  if (trigger == Trigger::Refresh) throttle.RunIfFree(std::move(send));
  else if (!throttle.Run(*this, std::move(send))) _view->SetWaiting(true);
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

void BbsPresenter::RefreshList() {
  const bool isTopicList = _view->GlobalBbsContainer().TopContainer().IsActive();
  if (_view->NotificationTab().IsSelected()) ShowNotifications();
  else if (_view->SelfBbsTab().IsSelected()) RequestPosts(false, BbsPage::Newer, Trigger::Refresh);
  else if (isTopicList) RequestTopicList(Trigger::Refresh);
  else RequestPosts(true, BbsPage::Newer, Trigger::Refresh);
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
  RequestTopicList(isMissing ? Trigger::Player : Trigger::Refresh);
}

/// Shows the posts of a topic, or keeps the topic list open until the topic's first page has arrived.
void BbsPresenter::SelectGlobalTopic(const BbsTopicData& topic) {
  _selectedGlobalTopicId = topic.TopicId;
  if (_model->Global.HasTopic(topic.TopicId)) {
    ShowGlobalBbsContainer();
    // A topic that is marked as new has posts that the player expects.
    return RequestPosts(true, BbsPage::Newer, topic.IsNew ? Trigger::Player : Trigger::Refresh);
  }
  _model->Global = {};
  _view->UpdateTitle({});
  _view->GlobalBbsContainer().TimelineScroll().Reset();
  RequestPosts(true, BbsPage::Newer, Trigger::Player);
}

void BbsPresenter::MarkTopicRead(const std::string& topicId) {
  if (!_model->TopicListData) return;
  for (auto& topic : _model->TopicListData->List) {
    if (topic->TopicId != topicId || !std::exchange(topic->IsNew, false)) continue;
    _view->GlobalBbsContainer().UpdateTopic(topic);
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
  const bool isKnown = _model->Self.Data() != nullptr;
  if (isKnown) ShowSelfBbsContainer();
  RequestPosts(false, BbsPage::Newer, isKnown ? Trigger::Refresh : Trigger::Player);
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

/// Shows the known notifications at once and requests newer ones, which the player expects if the tab has a badge.
void BbsPresenter::ShowNotifications() {
  BbsTabButton& tab = _view->NotificationTab();
  const bool isExpected = !_model->HasNotifications || tab.HasNotification();
  if (_model->HasNotifications) ShowNotificationContainer();
  RequestNotifications(BbsPage::Newer, isExpected ? Trigger::Player : Trigger::Refresh);
  tab.UpdateNotification(0);
}

void BbsPresenter::ShowNotificationContainer() {
  _view->UpdateTitle({.Text = "通知"});
  _view->SetWaiting(false);
  _view->NotificationContainer().Show();
}

// ---- Topics

void BbsPresenter::RequestTopicList(Trigger trigger) {
  Request(_topicRequests, trigger, [this] {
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

void BbsPresenter::RequestPosts(bool isGlobal, BbsPage page, Trigger trigger) {
  BbsPostListCommand command{.TopicId = isGlobal ? _selectedGlobalTopicId : BoardTopic(), .Size = PAGE};
  if (page == BbsPage::Older) command.MaxId = (isGlobal ? _model->Global : _model->Self).MaxId;
  Request(*_postRequests, trigger, [this, isGlobal, page, command] {
    const auto show = [this, isGlobal, page, topic = *command.TopicId](const PostList& reply) {
      for (auto& post : reply->List) {
        if (post->TopicId.empty()) post->TopicId = topic;
      }
      if (reply->TopicId == topic) OnPosts(isGlobal, reply, page);
    };
    const auto fail = [this, isGlobal](const Error& error) {
      OnError(error);
      if (!isGlobal && !IsOwnBoard() && error.Key == "bbs.notPermitted") {
        CloseBbs(false, true);  // an empty board would invite the guest to write
        return;
      }
      // Show a list from which the player can try again.
      if (!isGlobal && _view->SelfBbsTab().IsSelected()) ShowSelfBbsContainer();
      if (isGlobal && _view->GlobalBbsTab().IsSelected()) {
        _model->Global.Data() ? _view->SetWaiting(false) : ShowGlobalTopicList();
      }
    };
    Send(command, {*this, show}, {*this, fail});
  });
}

/// Ignores replies for a board or topic that is no longer open.
void BbsPresenter::OnPosts(bool isGlobal, const PostList& reply, BbsPage page) {
  if (reply->TopicId != (isGlobal ? _selectedGlobalTopicId : BoardTopic())) return;
  BbsPosts& posts = isGlobal ? _model->Global : _model->Self;
  BbsTimeline& timeline = isGlobal ? _view->GlobalBbsContainer().TimelineScroll() : _view->SelfBbsContainer();
  const bool isFirst = !posts.HasTopic(reply->TopicId);
  posts.Set(reply);
  if (isGlobal && page == BbsPage::Newer) MarkTopicRead(reply->TopicId);
  BbsWriteWindow& window = _view->WriteWindow();
  const BbsWriteWindow::Draft draft = window.CurrentDraft();
  const auto isSent = [&](const auto& post) {
    return !timeline.GetPostItem(post->PostId) && post->User && post->User->Code == SelfCode() &&
           BbsText::DecodeHtml(post->Body) == draft.Text && reply->TopicId == draft.TopicId;
  };
  const bool hasDraft = std::ranges::any_of(reply->List, isSent);
  const bool isContinued = timeline.AddPostData(SelfCode(), !isGlobal && IsOwnBoard(), *reply, page);
  if (!isContinued && !reply->List.empty()) posts.MaxId = reply->List.front()->PostId;
  if (!window.IsActive() && page == BbsPage::Newer) {
    if (hasDraft) {  // the post was saved, only the reply to it was lost
      window.Reset();
      _isPostLost = false;
    } else if (_isPostLost && reply->TopicId == draft.TopicId) {
      EditPost(draft.ReplyToPostId, draft.TopicId);
      ShowErrorToast("ことばが とどきませんでした。\nもういちど おくってね");
    }
  }
  const bool isShown = (isGlobal ? _view->GlobalBbsTab() : _view->SelfBbsTab()).IsSelected();
  if (!isShown) return;
  if (!isFirst) return _view->SetWaiting(false);
  isGlobal ? ShowGlobalBbsContainer() : ShowSelfBbsContainer();
}

// ---- Notifications

void BbsPresenter::RequestNotifications(BbsPage page, Trigger trigger) {
  BbsNotificationListCommand command{.Size = PAGE};
  if (page == BbsPage::Older) command.MaxId = _model->NotificationMaxId;
  Request(_notificationRequests, trigger, [this, page, command] {
    const auto show = [this, page](const std::shared_ptr<BbsNotificationListData>& reply) {
      _model->HasNotifications = true;
      const bool isContinued = _view->NotificationContainer().AddNotificationData(*reply, page);
      if (!isContinued && !reply->List.empty()) _model->NotificationMaxId = reply->List.front()->NotificationId;
      if (_view->NotificationTab().IsSelected()) ShowNotificationContainer();
    };
    const auto fail = [this](const Error& error) {
      OnError(error);
      if (_view->NotificationTab().IsSelected()) ShowNotificationContainer();
    };
    Send(command, {*this, show}, {*this, fail});
  });
}

}  // namespace Halvo
