#include "game/features/board/BbsModel.h"

namespace Halvo {

void BbsPosts::Set(const Reply& data, BbsPage page) {
  if (!HasTopic(data->TopicId)) _data = data;
  if (data->List.empty()) return;
  for (auto& post : data->List) {
    if (post->PostId.empty()) post->PostId = post->DeletedBy + std::to_string(post->CreatedAt);
  }
  Extend(data->List.front()->PostId, data->List.back()->PostId, page);
}

void BbsModel::SetLikeListData(const std::shared_ptr<BbsPostLikeListData>& data, BbsPage page) {
  if (!LikeListData || LikeListData->PostId != data->PostId) LikeListData = data;
  std::erase_if(data->Likes, [](auto& like) { return !like->User; });
  if (!data->Likes.empty()) Likes.Extend(data->Likes.front()->User->Code, data->Likes.back()->User->Code, page);
}

void BbsModel::SetNotificationsData(const BbsNotificationListData& data, BbsPage page) {
  HasNotifications = true;
  if (data.List.empty()) return;
  Notifications.Extend(data.List.front()->NotificationId, data.List.back()->NotificationId, page);
}

void BbsModel::Reset() {
  BbsModel fresh;
  fresh.IsAvailable = IsAvailable;
  fresh.AgreementGetData = AgreementGetData;
  fresh.OwnerUserCode = OwnerUserCode;
  fresh.OwnerUserName = OwnerUserName;
  *this = std::move(fresh);
}

}  // namespace Halvo
