#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/SelfStatus.h"
#include "game/features/hud/StaminaViews.h"

namespace Halvo {

/// Updates the stamina gauge, suggests items when stamina runs out, and announces when unlimited stamina starts and
/// ends.
class StaminaRecovery final : public HudSubPresenter {
 public:
  Callback<void()> OnClickShopButton, ShowPocket;

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void Close();
  /// Connects the suggestion once the gauges exist.
  void Attach();

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _status, _unlimitedStamina);
  }

 private:
  using Item = StaminaRecoveryView::Item;

  void OnUpdateStamina(const StaminaData& data);
  void Suggest();
  Task<> ExcutedStaminaEmptyReproEvent();
  Task<> ShowUnlimitedStaminaPopup();
  void HideUnlimitedStaminaPopup();
  void PlayUnlimitedStaminaEffectStart();
  bool IsEndAreaEnterProcess() const;

  WeakRef<SelfStatus> _status;
  WeakRef<UnlimitedStaminaPopup> _unlimitedStamina;
  ScopedSubscription _popupComes;
  ModalOpener _popup;
  bool _isEmptySent = false, _isAsking = false;
};

}  // namespace Halvo
