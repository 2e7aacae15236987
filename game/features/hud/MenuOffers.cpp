#include "game/features/hud/MenuOffers.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/GardenSight.h"

namespace Halvo {

void MenuOffers::Publish(MethodTable& methods) {
  methods.Add("RequestDedazavCheck", *this, &MenuOffers::RequestDedazavCheck);
  methods.Add("GetShopDedazavCheckData", [this] { return _shopDedazavCheckData; });
  methods.Add("RequestTargetGachaCheck", *this, &MenuOffers::RequestTargetGachaCheck);

  methods.Add("RequestSpotShopCheck", *this, &MenuOffers::RequestSpotShopCheck);
  methods.Add("GetFirstSpotShopCode",
              [this] { return _firstSpotShopCode ? CallValue(*_firstSpotShopCode) : CallValue(); });
  methods.Add("ResetFirstSpotShopCode", [this] { _firstSpotShopCode.reset(); });
  methods.Add("IsClosedFirstSpotShop", [this] { return _isClosedFirstSpotShop; });
  methods.Add("SetClosedFirstSpotShop", [this] { _isClosedFirstSpotShop = true; });
  methods.Add("ShowSpotShop", *this, &MenuOffers::ShowSpotShop);
  methods.Add("OnSpotShopActivate", [this](std::shared_ptr<SpotShopActivateData> data) {
    if (data) _spotShop = Start(*this, OpenOverIdleArea(data->Shop));
  });
}

void MenuOffers::Close() {
  for (Countdown* countdown : {&_specialShop, &_targetGacha}) countdown->Tick.Cancel();
}

// ---- Countdowns

MenuOffers::RestTime MenuOffers::GetRestTime(double expire) {
  using namespace std::chrono;
  if (expire == 0) return {"", true};
  const Ticks left = VeskClock::At(expire) - VeskClock::UtcNow();
  if (left >= minutes(10)) return {DateUtility::RestTime(floor<seconds>(left).count())};
  if (left > Ticks(0)) return {"もうすぐ終了"};
  return {"終了しました", true};
}

void MenuOffers::SetOffer(Countdown& countdown, std::string label, double expire) {
  const bool isNewEnd = std::exchange(countdown.Expire, expire) != expire;
  if (label == _mainMenu->Offer(countdown.Item)) {
    if (!label.empty() && isNewEnd && !GetRestTime(expire).IsEnd) UpdateTimer(countdown);
    return;
  }
  const bool isOffered = !label.empty();
  countdown.Tick.Cancel();
  _mainMenu->SetOffer(countdown.Item, std::move(label));
  if (isOffered) UpdateTimer(countdown);
  _mainMenu->SetModeTargetButton(isOffered || !_mainMenu->Offer(MenuItem::Shop).empty());
}

/// Shows the remaining time once a second, and asks the server for the next offer at the end.
void MenuOffers::UpdateTimer(Countdown& countdown) {
  const RestTime rest = GetRestTime(countdown.Expire);
  _mainMenu->ShowRestTime(countdown.Item, rest.Text);
  if (!rest.IsEnd) countdown.Tick = After(*this, 1, [this, &countdown] { UpdateTimer(countdown); });
  else if (countdown.Item == MenuItem::Shop) RequestDedazavCheck();
  else RequestTargetGachaCheck();
}

void MenuOffers::RequestDedazavCheck() {
  Send(ShopDedazavCheckCommand(), {*this, [this](auto& reply) {
                                     _shopDedazavCheckData = reply;
                                     SetOffer(_specialShop, reply->Expire > 0 ? "sale" : "", reply->Expire);
                                     Pipe(ProjectScene::DedazavShop(), "OnRequestDedazavCheck", reply);
                                   }});
}

void MenuOffers::RequestTargetGachaCheck() {
  Send(TargetGachaCheckCommand(), {*this, [this](auto& reply) { OnRequestTargetGachaCheck(*reply); }});
}

void MenuOffers::OnRequestTargetGachaCheck(const TargetGachaCheckData& reply) {
  if (reply.List.empty()) return SetOffer(_targetGacha, "", 0);
  const TargetGachaData& gacha = *reply.List.front();
  if (gacha.Label.empty()) return;
  _targetGachaCode = gacha.Code;
  SetOffer(_targetGacha, gacha.Expire > 0 ? gacha.Label : "", gacha.Expire);
}

// ---- Limited shop

void MenuOffers::RequestSpotShopCheck() {
  _firstSpotShopCode.reset();
  Send(SpotShopCheckCommand(), {*this, [this](auto& reply) { _firstSpotShopCode = reply->Shop; }},
       {*this, [this](const VeskClientException& error) {
          _firstSpotShopCode = "";  // unblocks callers that wait for the answer
          RequestError(error, Main()).Report();
        }});
}

Task<> MenuOffers::OpenOverIdleArea(std::string shopCode) {
  while (!GardenSight::IsIdle(Main())) co_await Seconds(1);
  ShowSpotShop(shopCode);
}

void MenuOffers::ShowSpotShop(const std::string& shopCode) {
  if (Main().IsTutorial() || shopCode.empty()) return;
  if (_isClosedFirstSpotShop) PipeWakeIfNotRunning(ProjectScene::AreaUI(), "SetHideUIMode", true);
  Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", true);
  const auto goOn = [this] {
    if (std::exchange(_isClosedFirstSpotShop, true)) Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
    Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", false);
  };
  OpenBehindLoading({ProjectScene::SpotShop(), "OpenShop", {shopCode}}, TipsType::None, {*this, goOn});
}

REGISTER_COMPONENT(MenuOffers);

}  // namespace Halvo
