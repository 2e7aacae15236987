#pragma once
#include "game/protocol/commands/Bbs.h"

namespace Halvo {

/// On which side of what is listed already a page belongs. The first page counts as newer.
enum class BbsPage { Newer, Older };

/// A list of which the server gives the pages before and behind what is there. Each page begins with its oldest entry.
struct BbsPaging {
  std::optional<std::string> MaxId, SinceId;  // of the oldest and of the newest entry so far

  void Extend(const std::string& first, const std::string& last, BbsPage page) {
    const auto isMissing = [](auto& id) { return !id || id->empty(); };
    if (page == BbsPage::Older || isMissing(MaxId)) MaxId = first;
    if (page == BbsPage::Newer || isMissing(SinceId)) SinceId = last;
  }
};

/// The posts of one topic: what the first page said of it, and how far they are known.
class BbsPosts : public BbsPaging {
 public:
  using Reply = std::shared_ptr<BbsPostListData>;

  const Reply& Data() const { return _data; }
  bool HasTopic(const std::string& topicId) const { return _data && _data->TopicId == topicId; }
  /// Gives deleted posts, which come without an id, one of their own.
  void Set(const Reply& data, BbsPage page);

 private:
  Reply _data;
};

/// What the board remembers between two replies.
struct BbsModel {
  bool IsAvailable = false;
  std::shared_ptr<BbsAgreementGetData> AgreementGetData;
  std::string OwnerUserCode, OwnerUserName;  // whose board it is

  std::shared_ptr<BbsTopicListData> TopicListData;
  BbsPosts Global, Self;  // the chosen topic for everybody, and the owner's board
  BbsPaging Notifications;
  bool HasNotifications = false;
  std::shared_ptr<BbsPostLikeListData> LikeListData;
  BbsPaging Likes;

  void SetLikeListData(const std::shared_ptr<BbsPostLikeListData>& data, BbsPage page);
  void SetNotificationsData(const BbsNotificationListData& data, BbsPage page);
  /// All lists; what the player may do, and whose board it is, stays.
  void Reset();
};

}  // namespace Halvo
