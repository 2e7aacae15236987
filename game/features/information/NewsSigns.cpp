#include "game/features/information/NewsSigns.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/protocol/commands/Bbs.h"

namespace Halvo {

void NewsSigns::OnWake() {
  InformationSubPresenter::OnWake();
  // The server takes an expired present off the list, and whoever looks at that sees it go.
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
    ShowCount();  // some have been read
  });
  methods.Add("RequestBbsNotificationCheck", *this, &NewsSigns::CheckBoard);
  methods.Add("UpdateBbsIconStatus",
              [this](bool enable) { enable ? List().BbsIcon().Enable() : List().BbsIcon().Disable(); });
}

// ---- news and presents

void NewsSigns::OnInformationNews(std::shared_ptr<InformationNewsData> news) {
  // The bonus of the day comes once, perhaps during the first steps. Other news don't take its place until it is seen.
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

// ---- the board

void NewsSigns::CheckBoard() {
  const auto count = [this](const std::shared_ptr<BbsNotificationCheckData>& reply) {
    List().BbsIcon().UpdateNotification(int(reply->New));
  };
  Send(BbsCheckAvailableCommand(), {*this, [this, count](const std::shared_ptr<BbsCheckAvailableData>& reply) {
                                      if (!reply->IsAvailable) return List().BbsIcon().Disable();
                                      List().BbsIcon().Enable();  // it may have been closed before
                                      Send(BbsNotificationCheckCommand(), {*this, count});
                                    }});
}

REGISTER_COMPONENT(NewsSigns);

}  // namespace Halvo
