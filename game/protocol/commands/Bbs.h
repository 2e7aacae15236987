#pragma once
// Commands for the bulletin board. `SinceId` asks for entries that are newer than this id, `MaxId` for older ones.
// Times are in milliseconds since 1970.
#include "game/core/records/ResponseData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct BbsUserData : ResponseData {
  std::string Code, Name;
  int32_t ScreenId = 0;

  void Describe(auto& field) { FIELDS(field, Code, Name, ScreenId); }
};

// ---- access to the board

struct BbsCheckAvailableDetailData : ResponseData {
  std::string Type;     // "suspended", or another reason why the board is closed
  int64_t Expired = 0;  // end of the suspension
  std::string Blog;     // address of a page that explains the suspension
  std::string Reason;

  void Describe(auto& field) { FIELDS(field, Type, Expired, Blog, Reason); }
};
struct BbsCheckAvailableData : ResponseData {
  bool IsAvailable = false;
  std::shared_ptr<BbsCheckAvailableDetailData> Detail;

  void Describe(auto& field) { FIELDS(field, IsAvailable, Detail); }
};
struct BbsCheckAvailableCommand : Command<"bbs.checkAvailable", BbsCheckAvailableData> {};

/// Whether the player has agreed to the board's rules.
struct BbsAgreementGetData : ResponseData {
  bool Agreed = false;

  void Describe(auto& field) { FIELDS(field, Agreed); }
};
struct BbsAgreementGetCommand : Command<"bbs.agreement.get", BbsAgreementGetData> {};
struct BbsAgreementAgreeData : BbsAgreementGetData {};
struct BbsAgreementAgreeCommand : Command<"bbs.agreement.agree", BbsAgreementAgreeData> {};

// ---- topics. The topic of a garden has the id "land-" and the owner's player code

struct BbsTopicData : ResponseData {
  std::string TopicId, Topic;
  bool IsNew = false;
  int64_t UpdatedAt = 0;

  void Describe(auto& field) { FIELDS(field, TopicId, Topic, IsNew, UpdatedAt); }
};
struct BbsTopicListData : ResponseData {
  DataList<BbsTopicData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct BbsTopicListCommand : Command<"bbs.topic.list", BbsTopicListData> {};

struct BbsTopicSaveData : ResponseData {
  std::string TopicId, Topic;

  void Describe(auto& field) { FIELDS(field, TopicId, Topic); }
};
struct BbsTopicSaveCommand : Command<"bbs.topic.save", BbsTopicSaveData> {
  static constexpr bool MUST_ARRIVE = true;

  std::optional<std::string> TopicId, Topic;

  std::string Target() const { return "board title"; }
  void Describe(auto& field) { FIELDS(field, TopicId, Topic); }
};

/// Settings for reading and writing in a topic.
struct BbsTopicSettingGetData : ResponseData {
  std::string TopicId;
  int32_t Read = 0, Write = 0;

  void Describe(auto& field) { FIELDS(field, TopicId, Read, Write); }
};
struct BbsTopicSettingGetCommand : Command<"bbs.topic.setting.get", BbsTopicSettingGetData> {
  std::optional<std::string> TopicId;

  void Describe(auto& field) { FIELDS(field, TopicId); }
};
struct BbsTopicSettingSaveData : ResponseData {
  void Describe(auto&) {}
};
struct BbsTopicSettingSaveCommand : Command<"bbs.topic.setting.save", BbsTopicSettingSaveData> {
  std::optional<std::string> TopicId;
  int32_t Read = 0, Write = 0;

  void Describe(auto& field) { FIELDS(field, TopicId, Read, Write); }
};

// ---- posts

struct BbsPostData : ResponseData {
  int32_t ScreenId = 0;
  std::string PostId, TopicId, Body;
  bool Liked = false;  // whether the player likes the post
  int32_t LikeCount = 0;
  int64_t CreatedAt = 0;
  std::shared_ptr<BbsUserData> User, ReplyUserTo;
  std::string DeletedBy;

  void Describe(auto& field) {
    FIELDS(field, ScreenId, PostId, TopicId, Body, Liked, LikeCount, CreatedAt, User, ReplyUserTo, DeletedBy);
  }
};
struct BbsPostListData : ResponseData {
  std::string TopicId, Topic;
  DataList<BbsPostData> List;
  bool HasOlder = false;

  void Describe(auto& field) { FIELDS(field, TopicId, Topic, List, HasOlder); }
};
struct BbsPostListCommand : Command<"bbs.post.list", BbsPostListData> {
  std::optional<std::string> TopicId, SinceId, MaxId;
  int32_t Size = 0;

  void Describe(auto& field) { FIELDS(field, TopicId, SinceId, MaxId, Size); }
};

struct BbsPostGetCommand : Command<"bbs.post.get", BbsPostData> {
  std::optional<std::string> PostId;

  void Describe(auto& field) { FIELDS(field, PostId); }
};

struct BbsPostCreateData : ResponseData {
  std::string PostId;

  void Describe(auto& field) { FIELDS(field, PostId); }
};
struct BbsPostCreateCommand : Command<"bbs.post.create", BbsPostCreateData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> TopicId, Body;
  std::optional<std::string> ReplyTo;  // id of the post that is answered

  void Describe(auto& field) { FIELDS(field, TopicId, Body, ReplyTo); }
};

struct BbsPostDeleteData : ResponseData {
  void Describe(auto&) {}
};
struct BbsPostDeleteCommand : Command<"bbs.post.delete", BbsPostDeleteData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> PostId;

  void Describe(auto& field) { FIELDS(field, PostId); }
};

struct BbsPostReportData : ResponseData {
  std::string PostId;

  void Describe(auto& field) { FIELDS(field, PostId); }
};
struct BbsPostReportCommand : Command<"bbs.post.report", BbsPostReportData> {
  std::optional<std::string> PostId;
  int32_t Category = 0;
  std::optional<std::string> Text;

  void Describe(auto& field) { FIELDS(field, PostId, Category, Text); }
};

// ---- likes

struct BbsLikeData : ResponseData {
  std::string PostId;
  bool Liked = false;

  void Describe(auto& field) { FIELDS(field, PostId, Liked); }
};
struct BbsLikeCommand : Command<"bbs.like", BbsLikeData> {
  std::optional<std::string> PostId;
  bool Like = false;

  void Describe(auto& field) { FIELDS(field, PostId, Like); }
};

struct BbsPostLikeData : ResponseData {
  std::shared_ptr<BbsUserData> User;

  void Describe(auto& field) { FIELDS(field, User); }
};
struct BbsPostLikeListData : ResponseData {
  std::string PostId;
  DataList<BbsPostLikeData> Likes;
  int32_t Total = 0;
  bool HasOlder = false;

  void Describe(auto& field) { FIELDS(field, PostId, Likes, Total, HasOlder); }
};
struct BbsPostLikeListCommand : Command<"bbs.post.like.list", BbsPostLikeListData> {
  std::optional<std::string> PostId, SinceId, MaxId;
  int32_t Size = 0;

  void Describe(auto& field) { FIELDS(field, PostId, SinceId, MaxId, Size); }
};

// ---- notifications about the player's posts

struct BbsNotificationCheckData : ResponseData {
  int32_t New = 0;

  void Describe(auto& field) { FIELDS(field, New); }
};
struct BbsNotificationCheckCommand : Command<"bbs.notification.check", BbsNotificationCheckData> {};

struct BbsPostReplyData : ResponseData {
  std::string Original, Reply;

  void Describe(auto& field) { FIELDS(field, Original, Reply); }
};
struct BbsNotificationData : ResponseData {
  std::string NotificationId, Type;
  int32_t Count = 0;  // number of events of this type that the notification combines
  std::shared_ptr<BbsUserData> User;
  int64_t CreatedAt = 0;
  std::shared_ptr<BbsPostReplyData> Post;

  void Describe(auto& field) { FIELDS(field, NotificationId, Type, Count, User, CreatedAt, Post); }
};
struct BbsNotificationListData : ResponseData {
  DataList<BbsNotificationData> List;
  bool HasOlder = false;

  void Describe(auto& field) { FIELDS(field, List, HasOlder); }
};
struct BbsNotificationListCommand : Command<"bbs.notification.list", BbsNotificationListData> {
  std::optional<std::string> SinceId, MaxId;
  int32_t Size = 0;

  void Describe(auto& field) { FIELDS(field, SinceId, MaxId, Size); }
};

}  // namespace Halvo
