#include "game/features/board/BbsTimeline.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsText.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// Moves an element out of the phone's safe area.
static void KeepClear(BaseUIComponent& element, bool fromBelow) {
  const float up = fromBelow ? ViewConfiguration::SafeAreaBottom() : 0;
  element.SetPosition(element.X() - ViewConfiguration::SafeAreaRight(), element.Y() + up);
}

void BbsTimeline::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _posts.OnMoved = [this] { HideOptionBalloon(); };
  _posts.Initialize(*_scroll, *_scrollContent, *_moreButton,
                    {.Left = 44, .Top = 15, .Gap = 8, .BottomPadding = _writeButton->Height(), .EmptyView = _empty});
  _reloadButton->OnClick([this] {
    MoveToTop();
    OnTappedReloadButton();
  });
  _moreButton->OnClick([this] { OnTappedMorePostButton(); });
  _writeButton->OnClick([this] { OnTappedWriteButton(); });
  KeepClear(*_empty, true);
  KeepClear(*_reloadButton, false);
  KeepClear(*_writeButton, true);
}

BbsPostItem& BbsTimeline::Make() {
  auto& item = UIComponentFactory::Make<BbsPostItem>("board/Post");
  item.Initialize(_textureLoader);
  item.Callbacks = Callbacks;
  item.OnResized = [this] { _posts.LayOut(); };
  item.OnOptionOpened = [this, &item] {
    if (_openedOptionPost != WeakRef(item)) HideOptionBalloon();
    _openedOptionPost = item;
  };
  return item;
}

void BbsTimeline::AddPostData(const std::string& selfCode, bool isOwnTimeline, const DataList<BbsPostData>& list,
                              BbsPage page, bool toTop) {
  const bool isNewer = page == BbsPage::Newer;
  for (size_t i = 0; i < list.size(); ++i) {
    const auto& post = list[isNewer ? i : list.size() - 1 - i];
    BbsPostItem* item = GetPostItem(post->PostId);
    const bool isListed = item != nullptr;
    if (!isListed) item = &Make();
    item->UpdateData(selfCode, isOwnTimeline, post);
    if (!isListed) _posts.Add(*item, isNewer);
  }
  _posts.OnPageAdded(toTop);
}

void BbsTimeline::Reset() {
  _openedOptionPost = nullptr;
  _posts.Clear();
}

void BbsTimeline::HideOptionBalloon() {
  if (_openedOptionPost) _openedOptionPost->HideOptionBalloon();
  _openedOptionPost = nullptr;
}

void BbsTimeline::RemovePost(const std::string& postId) {
  BbsPostItem* const item = GetPostItem(postId);
  if (!item) return;
  if (_openedOptionPost == WeakRef(*item)) _openedOptionPost = nullptr;
  _posts.Remove(*item);
  _posts.LayOut();
}

void BbsTimeline::DeletedPost(const std::string& postId) {
  BbsPostItem* const item = GetPostItem(postId);
  if (!item) return;
  item->RemoveMessage();
  _posts.LayOut();
}

void BbsTimeline::Show() {
  BaseUIComponent::Show();
  _posts.LayOut();
}

// ---- Topics

void BbsGlobaTopicButton::UpdateData(const BbsTopicData& topic) {
  _topicId = topic.TopicId;
  _button->SetText(BbsText::ToPlainMarkup(topic.Topic));
  _lastUpdateTime->SetText(StringUtility::join("(最終更新日時 ", BbsText::FormatDate(topic.UpdatedAt), ")"));
  topic.IsNew ? _newIcon->Show() : _newIcon->Hide();
}

void BbsGlobalBbsContainer::Initialize(const WeakRef<ITextureLoader>& loader) {
  _timelineScroll->Initialize(loader);
  _timelineScroll->Hide();
  _topicReloadButton->OnClick([this] {
    MoveToTopTopicList();
    OnTappedTopicReloadButton();
  });
  KeepClear(*_topicReloadButton, false);
}

void BbsGlobalBbsContainer::UpdateData(const BbsTopicListData& data) {
  _topicScrollContent->ResetAll();
  for (auto& topic : data.List) {
    auto& button = UIComponentFactory::Make<BbsGlobaTopicButton>("board/Topic");
    button.UpdateData(*topic);
    button.Button().OnClick([this, topic] { SelectTopic(*topic); });
    _topicScrollContent->Add(button);
  }
  SetVisible(*_noTopics, data.List.empty());
  _topicScrollContent->Refresh();
  _topicScroll->SetViewportSize(_topicScrollContent->Width(),
                                _topicScrollContent->Height() + ViewConfiguration::SafeAreaBottom(), true);
}

void BbsGlobalBbsContainer::UpdateTopic(const BbsTopicData& topic) {
  for (auto* button : _topicScrollContent->Host().FindAllInSubtree<BbsGlobaTopicButton>()) {
    if (button->TopicId() == topic.TopicId) button->UpdateData(topic);
  }
}

void BbsGlobalBbsContainer::MoveToTopTopicList() {
  constexpr float SECONDS = 0.15f;
  _topicScroll->SetVerticalScrollPosition(1, true, SECONDS, Ease::InOutCirc);
}

REGISTER_COMPONENT(BbsTimeline);
REGISTER_COMPONENT(BbsGlobaTopicButton);
REGISTER_COMPONENT(BbsGlobalBbsContainer);

}  // namespace Halvo
