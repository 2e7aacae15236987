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

/// Bait, chum and conch shells: their counters, and buying and using them.
class FishingItems final : public SubPresenter {
 public:
  Callback<void()> OnLeave;  // called when the player leaves although chum is active here

  void Initialize(IMainPresenter& main, FishingModel& model);
  void Close();
  /// Shows the numbers from the model.
  void ShowStock();
  /// Opens packs of bait that the player owns. Called once per visit, because it blocks input until the server has
  /// answered.
  void UseStoredBait();
  void SetBait(int count);
  /// Adds bait, chum and shells among received items to the counters.
  void AddDrops(const DataList<DropData>& drops);
  /// Returns whether the player can leave at once. Otherwise asks first, because active chum works only at this spot.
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
  /// Uses an item. Ignored while another use is pending.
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
  bool _isAllowChumAlert = false;  // the player has agreed to lose the chum
  Tween _countTween;
  ScopedSubscription _using;
};

}  // namespace Halvo
