#pragma once
#include "game/features/board/BbsModel.h"
#include "game/features/board/BbsPostItem.h"
#include "game/features/board/BbsRows.h"
#include "game/ui/toolkit/YRLayouts.h"

namespace Halvo {

/// List of the posts of one topic, newest first.
class BbsTimeline final : public BaseUIComponent {
 public:
  BbsPostCallbacks Callbacks;
  Callback<void()> OnTappedReloadButton, OnTappedMorePostButton, OnTappedWriteButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Adds a page. Returns whether older posts are left below it.
  bool AddPostData(const std::string& selfCode, bool isOwnTimeline, const BbsPostListData& data, BbsPage page);
  void Reset();
  void MoveToTop() { _posts.MoveToTop(); }
  void HideOptionBalloon();
  /// Returns null if the post isn't listed.
  BbsPostItem* GetPostItem(const std::string& postId) const { return _posts.Find(postId); }
  void RemovePost(const std::string& postId);
  void DeletedPost(const std::string& postId);

  void Show() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _reloadButton, _moreButton, _writeButton, _empty, _scrollContent);
  }

 private:
  BbsPostItem& Make();

  WeakRef<YRScroll> _scroll;
  WeakRef<YRThickButton> _reloadButton, _moreButton, _writeButton;
  WeakRef<YRImage> _empty;
  WeakRef<BaseUIComponent> _scrollContent;
  WeakRef<ITextureLoader> _textureLoader;
  BbsRows<BbsPostItem> _posts;
  WeakRef<BbsPostItem> _openedOptionPost;
};

class BbsGlobaTopicButton final : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *_button; }
  const std::shared_ptr<BbsTopicData>& Topic() const { return _topic; }
  void UpdateData(std::shared_ptr<BbsTopicData> topic);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _lastUpdateTime, _newIcon);
  }

 private:
  std::shared_ptr<BbsTopicData> _topic;
  WeakRef<YRThickButton> _button;
  WeakRef<YRText> _lastUpdateTime;
  WeakRef<YRImage> _newIcon;
};

/// Global tab: the list of topics, and the posts of the chosen one.
class BbsGlobalBbsContainer final : public BaseUIComponent {
 public:
  Callback<void(const BbsTopicData&)> SelectTopic;
  Callback<void()> OnTappedTopicReloadButton;

  BaseUIComponent& TopContainer() const { return *_topContainer; }
  BbsTimeline& TimelineScroll() const { return *_timelineScroll; }

  void Initialize(const WeakRef<ITextureLoader>& loader);
  void UpdateData(const BbsTopicListData& data);
  /// Updates the button of a topic that is listed.
  void UpdateTopic(const std::shared_ptr<BbsTopicData>& topic);
  void MoveToTopTopicList();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _topicReloadButton, _topContainer, _topicScroll, _topicScrollContent, _noTopics, _timelineScroll);
  }

 private:
  WeakRef<YRThickButton> _topicReloadButton;
  WeakRef<BaseUIComponent> _topContainer, _noTopics;
  WeakRef<YRScroll> _topicScroll;
  WeakRef<YRVerticalLayout> _topicScrollContent;
  WeakRef<BbsTimeline> _timelineScroll;
};

}  // namespace Halvo
