#include "game/features/board/BbsTimeline.h"

#include <ranges>

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsText.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// Moves an element out of the phone's safe area.
static void AvoidSafeArea(BaseUIComponent& element, bool fromBelow) {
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
  AvoidSafeArea(*_empty, true);
  AvoidSafeArea(*_reloadButton, false);
  AvoidSafeArea(*_writeButton, true);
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

bool BbsTimeline::AddPostData(const std::string& selfCode, bool isOwnTimeline, const BbsPostListData& data,
                              BbsPage page) {
  BbsRowStack::Rows items;
  for (const auto& post : std::views::reverse(data.List)) {
    BbsPostItem* const listed = GetPostItem(post->PostId);
    BbsPostItem& item = listed ? *listed : Make();
    item.UpdateData(selfCode, isOwnTimeline, post);
    items.emplace_back(item);
  }
  return _posts.AddPage(items, page, data.HasOlder);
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

void BbsGlobaTopicButton::UpdateData(std::shared_ptr<BbsTopicData> topic) {
  _topic = std::move(topic);
  _button->SetText(BbsText::ToPlainMarkup(_topic->Topic));
  _lastUpdateTime->SetText(StringUtility::join("(最終更新日時 ", BbsText::FormatDate(_topic->UpdatedAt), ")"));
  SetVisible(*_newIcon, _topic->IsNew);
}

void BbsGlobalBbsContainer::Initialize(const WeakRef<ITextureLoader>& loader) {
  _timelineScroll->Initialize(loader);
  _timelineScroll->Hide();
  _topicReloadButton->OnClick([this] {
    MoveToTopTopicList();
    OnTappedTopicReloadButton();
  });
  AvoidSafeArea(*_topicReloadButton, false);
}

/// Shows the topics. If only their dates or marks have changed, the buttons stay, so that no touch is interrupted.
void BbsGlobalBbsContainer::UpdateData(const BbsTopicListData& data) {
  const auto isSame = [](auto* button, auto& topic) { return button->Topic()->TopicId == topic->TopicId; };
  const auto buttons = _topicScrollContent->Host().FindAllInSubtree<BbsGlobaTopicButton>();
  if (!buttons.empty() && std::ranges::equal(buttons, data.List, isSame)) {
    for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->UpdateData(data.List[i]);
    return;
  }
  _topicScrollContent->ResetAll();
  for (auto& topic : data.List) {
    auto& button = UIComponentFactory::Make<BbsGlobaTopicButton>("board/Topic");
    button.UpdateData(topic);
    button.Button().OnClick([this, &button] { SelectTopic(*button.Topic()); });
    _topicScrollContent->Add(button);
  }
  SetVisible(*_noTopics, data.List.empty());
  _topicScrollContent->Refresh();
  _topicScroll->SetViewportSize(_topicScrollContent->Width(),
                                _topicScrollContent->Height() + ViewConfiguration::SafeAreaBottom(), true);
}

void BbsGlobalBbsContainer::UpdateTopic(const std::shared_ptr<BbsTopicData>& topic) {
  for (auto* button : _topicScrollContent->Host().FindAllInSubtree<BbsGlobaTopicButton>()) {
    if (button->Topic()->TopicId == topic->TopicId) button->UpdateData(topic);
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
