#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/MenuView.h"
#include "game/protocol/commands/Gacha.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {

/// Offers that end: a sale in the shop and a gacha for this player, which count down on the menu, and a shop that opens
/// by itself.
class MenuOffers final : public HudSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void Close();
  /// None while there is none.
  const std::string& TargetGachaCode() const { return _targetGachaCode; }

  /// What the player reads of a moment in milliseconds since 1970.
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
  /// What opens by itself tears nobody away from what they do: a finger has to reach the menu.
  bool IsGardenBare() const;
  Task<> OpenOverBareGarden(std::string shopCode);
  void ShowSpotShop(const std::string& shopCode);

  WeakRef<MenuView> _mainMenu;
  Countdown _specialShop{MenuItem::Shop}, _targetGacha{MenuItem::Gacha};
  std::shared_ptr<ShopDedazavCheckData> _shopDedazavCheckData;
  std::string _targetGachaCode;
  std::optional<std::string> _firstSpotShopCode;  // empty: there is none. Not known while the server is asked
  bool _isClosedFirstSpotShop = false;
  ScopedSubscription _spotShop;  // the last one, while it waits
};

}  // namespace Halvo
