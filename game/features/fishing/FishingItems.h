#pragma once
#include "engine/motion/Motion.h"
#include "game/features/fishing/FishingModel.h"
#include "game/framework/ModalOpener.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

class FishingFishManager;
class FishingFrontUILayer;
class FishingHud;
class FishingItemBar;
class FishingView;
class FishingChumAlertView;
class FishingShellAlertView;
class FishingUseItemHintView;
class YRText;

/// Bait, chum and shells: how many there are, and what happens when the player buys or uses one.
class FishingItems final : public SubPresenter {
 public:
  Callback<void()> OnLeave;  // although chum is in the water here

  void Initialize(IMainPresenter& main, FishingModel& model);
  void Close();
  /// All that the player has to fish with, as the server has told it.
  void ShowStock();
  /// Bait that was bought elsewhere, or whose answer got lost. Once a visit: nothing can be touched meanwhile.
  void UseStoredBait();
  void SetBait(int count);
  /// Catches and quests can bring some.
  void AddDrops(const DataList<DropData>& drops);
  /// Asks, if chum that works only here would be lost. True if there is nothing to ask.
  bool ConfirmLeaving();

  void Describe(auto& field) {
    SubPresenter::Describe(field);
    FIELDS(field, _hud, _itemBar, _uiLayer, _chumAlertView, _shellAlertView, _useItemHintView);
  }

 private:
  void ConnectBait();
  void ConnectChum();
  void ConnectShell();
  void OnBindUpdateUserStatus(const UserStatusData& status);
  FishingView& View() const;
  FishingFishManager& Fish() const;

  void TapBait();
  void ShowChum();
  void ShowShell();
  void ShowItem(const std::shared_ptr<ShopListItemData>& item) const;
  void ShowGemShop() const;

  bool IsChumHere() const;
  /// Once more while the first is on its way is one too many.
  void Use(std::string code);
  Task<> RequestFishingItemUse(std::string code);
  void ApplyChum(const FishingSignsGetData& fishing);
  Task<> RequestShopItem(std::string moneyType, std::string shop, std::string code, int quantity);

  void CountBait(int from, int to);
  void UpdateCounters();
  void UpdateChum();
  void EndChumCountDown();

  WeakRef<FishingHud> _hud;
  WeakRef<FishingItemBar> _itemBar;
  WeakRef<FishingFrontUILayer> _uiLayer;
  WeakRef<FishingChumAlertView> _chumAlertView;
  WeakRef<FishingShellAlertView> _shellAlertView;
  WeakRef<FishingUseItemHintView> _useItemHintView;
  FishingModel* _model = nullptr;
  bool _isAllowChumAlert = false;  // the player knows that it will be lost
  Tween _countTween;
  ScopedSubscription _using;
};

}  // namespace Halvo
