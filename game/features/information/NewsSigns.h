#pragma once
#include "game/features/information/InformationSubPresenter.h"
#include "game/framework/ExpiryTimer.h"

namespace Halvo {

/// What waits for the player: news and presents in the mail box, and messages on the board.
class NewsSigns final : public InformationSubPresenter {
 public:
  void OnWake() override;
  void Publish(MethodTable& methods) override;
  void CheckBoard();

 private:
  void OnInformationNews(std::shared_ptr<InformationNewsData> news);
  void OnReceiveGift(std::shared_ptr<GiftListData> gifts);
  void ShowCount() const;
  void AwaitExpiry();

  ExpiryTimer _terms{*this};    // of the presents
  bool _isFirstAccess = false;  // the bonus of the day hasn't been shown yet
};

}  // namespace Halvo
