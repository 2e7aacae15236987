#pragma once
#include "game/protocol/commands/Bbs.h"

namespace Halvo {

/// Whether a page of a list holds entries newer or older than those already listed. The first page counts as newer.
enum class BbsPage { Newer, Older };

/// Ids of the newest and the oldest known entry of a list. The server sends the pages after and before them, each
/// oldest entry first.
struct BbsPaging {
  std::optional<std::string> MaxId, SinceId;  // ids of the oldest and of the newest known entry

  void Extend(const std::string& first, const std::string& last, BbsPage page) {
    const auto isMissing = [](auto& id) { return !id || id->empty(); };
    if (page == BbsPage::Older || isMissing(MaxId)) MaxId = first;
    if (page == BbsPage::Newer || isMissing(SinceId)) SinceId = last;
  }
};

/// Posts of one topic: the topic's data from the first reply, and the range of known posts.
class BbsPosts : public BbsPaging {
 public:
  using Reply = std::shared_ptr<BbsPostListData>;

  const Reply& Data() const { return _data; }
  bool HasTopic(const std::string& topicId) const { return _data && _data->TopicId == topicId; }
  /// Adds a page. Deleted posts arrive without an id and get one made from their time.
  void Set(const Reply& data, BbsPage page);

 private:
  Reply _data;
};

/// Data that the board has received from the server.
struct BbsModel {
  bool IsAvailable = false;
  std::shared_ptr<BbsAgreementGetData> AgreementGetData;
  std::string OwnerUserCode, OwnerUserName;  // owner of the open board

  std::shared_ptr<BbsTopicListData> TopicListData;
  BbsPosts Global, Self;  // posts of the chosen global topic, and of the owner's board
  BbsPaging Notifications;
  bool HasNotifications = false;
  std::shared_ptr<BbsPostLikeListData> LikeListData;
  BbsPaging Likes;

  void SetLikeListData(const std::shared_ptr<BbsPostLikeListData>& data, BbsPage page);
  void SetNotificationsData(const BbsNotificationListData& data, BbsPage page);
  /// Clears all lists. Availability, agreement and owner stay.
  void Reset();
};

}  // namespace Halvo
