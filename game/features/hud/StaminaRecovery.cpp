#include "game/features/hud/StaminaRecovery.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/GardenSight.h"
#include "game/framework/UsedItem.h"
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/BindingCommand.h"

namespace Halvo {

static const std::string STAMINA_BINDING = "GlobalUI.UpdateStamina";

void StaminaRecovery::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, std::move(loader));
  _status->OnCreated = {*this, [this] { Attach(); }};
  _unlimitedStamina->CloseButton->OnClick([this] { HideUnlimitedStaminaPopup(); });
  main.Binding(StaminaBindingCommand(STAMINA_BINDING, {*this, [this](auto& stamina) {
                                                         if (stamina && _status->View()) OnUpdateStamina(*stamina);
                                                       }}));
}

void StaminaRecovery::Close() { Main().Unbinding(STAMINA_BINDING); }

void StaminaRecovery::Attach() {
  auto& suggestion = _status->View()->StaminaRecovery();
  suggestion.OnClickUseButton = [this](const Item& item) {
    if (item) UsedItem(Main()).Use(*item);
  };
  suggestion.OnClickPocketButton = [this] { ShowPocket(); };
  suggestion.OnClickShopButton = [this] { OnClickShopButton(); };
  if (const auto stamina = Main().GetUserStamina()) OnUpdateStamina(*stamina);
}

void StaminaRecovery::Publish(MethodTable& methods) {
  methods.Add("SetRecoveryLock", [this](bool isLocked) {
    if (_status->View()) _status->View()->StaminaRecovery().IsRecoveryLock = isLocked;
  });
  methods.Add("PlayUnlimitedStaminaEffectStart", *this, &StaminaRecovery::PlayUnlimitedStaminaEffectStart);
  methods.Add("PlayUnlimitedStaminaEffect", [this] {
    if (_status->View()) _status->View()->StaminaBar().PlayUnlimitedStaminaEffect();
  });
  methods.Add("StopUnlimitedStaminaEffect", [this] {
    if (_status->View()) _status->View()->StaminaBar().StopUnlimitedStaminaEffect();
  });
}

// ---- Changes of the stamina

void StaminaRecovery::OnUpdateStamina(const StaminaData& data) {
  SelfStatusView& view = *_status->View();
  const bool wasUnlimited = view.StaminaBar().UnlimitedStaminaMode;
  view.UpdateStamina(data);
  const bool isUnlimited = view.StaminaBar().UnlimitedStaminaMode;
  if (data.UnlimitedStamina && (isUnlimited || wasUnlimited)) _unlimitedStamina->UpdateData(*data.UnlimitedStamina);
  if (isUnlimited && !wasUnlimited) _popupComes = Start(*this, ShowUnlimitedStaminaPopup());
  if (wasUnlimited && !isUnlimited) HideUnlimitedStaminaPopup();

  if (data.Value > 0) {
    view.StaminaRecovery().Hide();
    _isEmptySent = false;
    return;
  }
  if (data.Max > 0 && data.RecoveryTimeSec > 0 && !std::exchange(_isEmptySent, true)) {
    Start(*this, ExcutedStaminaEmptyReproEvent());
  }
  if (!isUnlimited) Suggest();
}

/// Suggests an item that restores stamina.
void StaminaRecovery::Suggest() {
  const StaminaRecoveryView& suggestion = _status->View()->StaminaRecovery();
  if (_isAsking || Main().IsTutorial() || !suggestion.IsAllowShow || suggestion.IsRecoveryLock ||
      suggestion.IsActive()) {
    return;
  }
  _isAsking = true;
  UserItemListCommand command;
  command.Type = "instant";
  command.Category = "heal";
  command.Size = -1;
  Send(command,
       {*this,
        [this](auto& reply) {
          _isAsking = false;
          if (Main().GetUserStamina()->Value > 0) return;
          std::vector<Item> items;
          std::ranges::copy_if(reply->List, std::back_inserter(items),
                               [](auto& item) { return item->Code.find(":expired") == std::string::npos; });
          SelfStatusView& view = *_status->View();
          view.StaminaRecovery().SetItemData(items);
          view.StaminaRecovery().Show();
          view.HideStaminaMaxBalloon(true);
        }},
       {*this, [this](auto&) { _isAsking = false; }});
}

bool StaminaRecovery::IsEndAreaEnterProcess() const {
  return Reciprocate(ProjectScene::Area(), "IsEndAreaEnterProcess").Or(false);
}

Task<> StaminaRecovery::ExcutedStaminaEmptyReproEvent() {
  co_await Until([this] { return IsEndAreaEnterProcess(); });
  AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Stamina_Empty,
                                                   {{"ほうさくタイム中", ModeUtility::IsAbundance ? "1" : "0"}});
}

// ---- Unlimited stamina

Task<> StaminaRecovery::ShowUnlimitedStaminaPopup() {
  co_await Until([this] { return GardenSight::IsFree(Main()); });
  if (!_unlimitedStamina->IsEnd()) _popup.Open(*_unlimitedStamina, BASE_CANVAS);
}

void StaminaRecovery::HideUnlimitedStaminaPopup() {
  _popupComes.Cancel();
  if (!_popup.IsOpen()) return;
  _popup.Close();
  if (_status->View()->StaminaBar().UnlimitedStaminaMode) PlayUnlimitedStaminaEffectStart();
}

void StaminaRecovery::PlayUnlimitedStaminaEffectStart() {
  if (_status->View()) _status->View()->StaminaBar().PlayUnlimitedStaminaEffectStart();
  Pipe(ProjectScene::Area(), "SelfAvatarPlayAction", "joy");
}

REGISTER_COMPONENT(StaminaRecovery);

}  // namespace Halvo
