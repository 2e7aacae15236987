#pragma once
#include "game/features/information/SignTopic.h"

namespace Halvo {

/// What waits for the player: news and presents in the mail box, and messages on the board.
class NewsSigns final : public SignTopic {
 public:
  void Publish(Calls& calls) override;
  void CheckBoard();

 private:
  void OnInformationNews(std::shared_ptr<InformationNewsData> news);
  void OnReceiveGift(std::shared_ptr<GiftListData> gifts);
  void ShowCount() const;
  void AskWhenOneExpires();

  Slot _expiring;
  bool _isFirstAccess = false;  // the bonus of the day hasn't been shown yet
};

}  // namespace Halvo
