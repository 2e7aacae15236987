#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/MenuView.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {

/// Limited offers: countdowns on the menu for a sale and a personal gacha, and a shop that opens by itself.
class MenuOffers final : public HudSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void Close();
  /// Returns an empty code if there is no such gacha.
  const std::string& TargetGachaCode() const { return _targetGachaCode; }

  /// Text for the time until `expire`, which is in milliseconds since 1970.
  struct RestTime {
    std::string Text;
    bool IsEnd = false;
  };
  static RestTime GetRestTime(double expire);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainMenu);
  }

 private:
  struct Countdown {
    MenuItem Item;
    double Expire = 0;
    ScopedSubscription Tick;
  };
  void SetOffer(Countdown& countdown, std::string label, double expire);
  void UpdateTimer(Countdown& countdown);

  void RequestDedazavCheck();
  void RequestTargetGachaCheck();
  void OnRequestTargetGachaCheck(const TargetGachaCheckData& reply);
  void RequestSpotShopCheck();
  Task<> OpenOverIdleArea(std::string shopCode);
  void ShowSpotShop(const std::string& shopCode);

  WeakRef<MenuView> _mainMenu;
  Countdown _specialShop{MenuItem::Shop}, _targetGacha{MenuItem::Gacha};
  std::shared_ptr<ShopDedazavCheckData> _shopDedazavCheckData;
  std::string _targetGachaCode;
  std::optional<std::string> _firstSpotShopCode;  // null until the server has answered, empty if there is no shop
  bool _isClosedFirstSpotShop = false;
  ScopedSubscription _spotShop;  // waits until the shop can open
};

}  // namespace Halvo
