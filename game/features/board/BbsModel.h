#pragma once
#include "game/protocol/commands/Bbs.h"

namespace Halvo {

/// Whether a request is for the newest page of a list, or for the page below the oldest known entry.
enum class BbsPage { Newer, Older };

/// Posts of one topic: the topic's data from the first reply, and the id of the oldest known post.
class BbsPosts {
 public:
  using Reply = std::shared_ptr<BbsPostListData>;

  std::optional<std::string> MaxId;

  const Reply& Data() const { return _data; }
  bool HasTopic(const std::string& topicId) const { return _data && _data->TopicId == topicId; }
  /// Stores the first reply of a topic. Deleted posts arrive without an id and get one made from their time.
  void Set(const Reply& data);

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
  bool HasNotifications = false;
  std::optional<std::string> NotificationMaxId, LikeMaxId;  // ids of the oldest known notification and like

  /// Clears all lists. Availability, agreement and owner stay.
  void Reset();
};

}  // namespace Halvo
