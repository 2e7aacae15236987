#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingAvatarView;
class FishingChumAlertView;
class FishingFrontUILayer;
class FishingGroundView;
class FishingHud;
class FishingItemDetailView;
class FishingShellAlertView;
class FishingUseItemHintView;
class MultipleTimeWindow;

/// Shows the dialogs of bait, chum and shells, plays their use, and counts down the chum. Also shows the countdown of
/// the bonus time. Uses the FishingFishManager of the same node.
class FishingItemBar final : public Component {
 public:
  Callback<void()> EndChumCountDown;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Cancels everything that is running, when the player leaves the spot.
  void Reset();

  // ---- Dialogs
  void ShowBuyBaitConfirmView(const FishingBaitData& bait);
  void HideBuyBaitConfirmView();
  /// Opens the dialog for using chum, or for buying some if there is none. Shows a notice if chum is already active.
  void ShowChumConfirmView(const FishingChumData& chum, std::string_view areaId);
  void HideBuyChumConfirmView();
  void HideUseChumConfirmView();
  void HideChumAlertView();
  void ShowConchShellConfirmView(const FishingFishingBoxData& box);
  void HideUseConchShellConfirmView();
  void HideBuyConchShellConfirmView();
  void HideShellAlertView();
  /// Called when the player taps beside the dialogs.
  void CloseUI();

  // ---- Using items
  void DoChum();
  void DoShell();
  /// Returns whether an item is being used. The player can't cast or use another one until that ends.
  bool IsUseItemTapDelay() const { return _useItemDelay.Active(); }
  void StartChumCoundDown(double expire);
  void SetChumUsableMode();
  /// Returns the text for the remaining time of the chum.
  static std::string ChumTimeText(int64_t seconds);

  // ---- Bonus time
  void UpdateAbundanceTimer(std::string text);
  void HideAbundanceTimer();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _hud, _avatarView, _groundView, _itemUILockLayer, _useItemHintView, _uiLayer, _chumAlertView,
           _shellAlertView, _itemDetailView, _multipleTimeWindow);
  }

 private:
  void OpenDialog(BaseUIComponent& dialog, std::string hint);
  void CloseDialog(BaseUIComponent& dialog, const BaseUIComponent& home);
  bool ChumCountUpdate(double expire);
  void UseItem(const std::string& action, double blocks);
  void Glow(double after, Callback<void()> begins);
  void StopGlow();

  WeakRef<FishingHud> _hud;
  WeakRef<FishingAvatarView> _avatarView;
  WeakRef<FishingGroundView> _groundView;
  WeakRef<YRImage> _itemUILockLayer;
  WeakRef<FishingUseItemHintView> _useItemHintView;
  WeakRef<FishingFrontUILayer> _uiLayer;
  WeakRef<FishingChumAlertView> _chumAlertView;
  WeakRef<FishingShellAlertView> _shellAlertView;
  WeakRef<FishingItemDetailView> _itemDetailView;
  WeakRef<MultipleTimeWindow> _multipleTimeWindow;
  WeakRef<EffectBase> _effectFishingFeed, _effectWaterglow;
  ScopedSubscription _useItemDelay, _useItemEffect, _useItemEndEffect, _rareitem, _chumCountDown;
};

}  // namespace Halvo
