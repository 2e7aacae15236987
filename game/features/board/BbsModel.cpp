#include "game/features/board/BbsModel.h"

namespace Halvo {

void BbsPosts::Set(const Reply& data) {
  if (!HasTopic(data->TopicId)) _data = data;
  for (auto& post : data->List) {
    if (post->PostId.empty()) post->PostId = post->DeletedBy + std::to_string(post->CreatedAt);
  }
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
