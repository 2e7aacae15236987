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

/// Bait, chum and shells: their dialogs, what happens when they are used, and how long chum still works. Beside them
/// the bonus time. The fish manager is beside it on the view's node.
class FishingItemBar final : public Component {
 public:
  Callback<void()> EndChumCountDown;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// The spot is left: nothing goes on.
  void Reset();

  // ---- dialogs
  void ShowBuyBaitConfirmView(const FishingBaitData& bait);
  void HideBuyBaitConfirmView();
  /// Asks whether to use it, or to buy some, or tells where it works already.
  void ShowChumConfirmView(const FishingChumData& chum, std::string_view areaId);
  void HideBuyChumConfirmView();
  void HideUseChumConfirmView();
  void HideChumAlertView();
  void ShowConchShellConfirmView(const FishingFishingBoxData& box);
  void HideUseConchShellConfirmView();
  void HideBuyConchShellConfirmView();
  void HideShellAlertView();
  /// What a touch beside them closes.
  void CloseUI();

  // ---- helpers at work
  void DoChum();
  void DoShell();
  /// Meanwhile nobody casts, or uses another one.
  bool IsUseItemTapDelay() const { return _useItemDelay.Active(); }
  void StartChumCoundDown(double expire);
  void SetChumUsableMode();
  /// What the countdown says when so many seconds are left.
  static std::string ChumTimeText(int64_t seconds);

  // ---- the bonus time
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
