#pragma once
#include "game/features/information/InformationSubPresenter.h"
#include "game/framework/ExpiryTimer.h"

namespace Halvo {

/// Updates the icons of the notices and of the board.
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

  ExpiryTimer _terms{*this};    // timer for the next present that expires
  bool _isFirstAccess = false;  // whether the daily bonus still has to be shown
};

}  // namespace Halvo
