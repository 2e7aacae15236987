#include "game/features/information/NewsSigns.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/protocol/commands/Bbs.h"

namespace Halvo {

void NewsSigns::OnWake() {
  InformationSubPresenter::OnWake();
  // When a present has expired, its list is loaded again. If the notices are open, they load it.
  _terms.OnExpired = [this] {
    if (Ask(ProjectScene::Apprise(), "IsOpen", false)) return Pipe(ProjectScene::Apprise(), "RequestGiftList");
    Send(GiftListCommand(), {*this, [this](auto& reply) { OnReceiveGift(reply); }});
  };
}

void NewsSigns::Publish(MethodTable& methods) {
  methods.Add("OnInformationNews", *this, &NewsSigns::OnInformationNews);
  methods.Add("OnReceiveGift", *this, &NewsSigns::OnReceiveGift);
  methods.Add("GetInformationNews", [this] { return Model().NewsData; });
  methods.Add("HasNewsData", [this] { return Model().NewsData != nullptr; });
  methods.Add("IsFirstAccess", [this] { return _isFirstAccess; });
  methods.Add("SetFirstAppriseNews", [this] { _isFirstAccess = true; });
  methods.Add("EndFirstAppriseNews", [this] {
    _isFirstAccess = false;
    if (!Model().NewsData) return;
    Model().NewsData->Loginbonus = nullptr;
    ShowCount();  // the player has read some of the news meanwhile
  });
  methods.Add("RequestBbsNotificationCheck", *this, &NewsSigns::CheckBoard);
  methods.Add("UpdateBbsIconStatus",
              [this](bool enable) { enable ? List().BbsIcon().Enable() : List().BbsIcon().Disable(); });
}

// ---- News and presents

void NewsSigns::OnInformationNews(std::shared_ptr<InformationNewsData> news) {
  // The daily bonus is sent once, perhaps during the tutorial. Later news must not replace it before the player has
  // seen it.
  if (const auto& before = Model().NewsData; news && before && before->Loginbonus && !news->Loginbonus) {
    news->Loginbonus = before->Loginbonus;
    if (!news->Pickup) news->Pickup = before->Pickup;
  }
  Model().NewsData = std::move(news);
  AwaitExpiry();
  if (Main().IsTutorial() || !Model().NewsData) return;
  if (!Model().NewsData->Loginbonus) return ShowCount();
  _isFirstAccess = true;
  const auto& gifts = Model().NewsData->Gift;
  List().NewsIcon().UpdateNotification(gifts ? gifts->Notification : 0);
}

void NewsSigns::OnReceiveGift(std::shared_ptr<GiftListData> gifts) {
  if (!Model().NewsData) return;
  Model().NewsData->Gift = std::move(gifts);
  ShowCount();
  AwaitExpiry();
}

void NewsSigns::AwaitExpiry() {
  _terms.Clear();
  const auto gifts = Model().NewsData ? Model().NewsData->Gift : nullptr;
  for (auto& gift : gifts ? gifts->List : DataList<GiftData>()) _terms.Add(gift->Term);
}

void NewsSigns::ShowCount() const {
  const InformationNewsData& news = *Model().NewsData;
  const int announcements = news.Announce ? news.Announce->Notification : 0;
  List().NewsIcon().UpdateNotification(announcements + (news.Gift ? news.Gift->Notification : 0));
}

// ---- Board

void NewsSigns::CheckBoard() {
  const auto count = [this](const std::shared_ptr<BbsNotificationCheckData>& reply) {
    List().BbsIcon().UpdateNotification(int(reply->New));
  };
  Send(BbsCheckAvailableCommand(), {*this, [this, count](const std::shared_ptr<BbsCheckAvailableData>& reply) {
                                      if (!reply->IsAvailable) return List().BbsIcon().Disable();
                                      List().BbsIcon().Enable();  // the board may have been unavailable before
                                      Send(BbsNotificationCheckCommand(), {*this, count});
                                    }});
}

REGISTER_COMPONENT(NewsSigns);

}  // namespace Halvo
