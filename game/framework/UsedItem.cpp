#include "game/framework/UsedItem.h"

#include "game/core/services/ErrorMessages.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

bool UsedItem::IsUsedAtOnce(std::string_view category) {
  return category == "heal" || category == "abundance" || category == "unlimitedstamina";
}

void UsedItem::Use(const UserItemData& item) const {
  Pipe(ProjectScene::Area(), "StopAndDirectionResetSelfAvatar");
  const UserItemUseCommand command{.Code = item.Code, .Type = item.Category};
  if (item.Category == "abundance") {
    Send(
        command, [*this](const Reply& reply) { FillGauge(reply); },
        [*this](const VeskClientException& why) { RefuseGauge(why); });
  } else if (item.Category == "heal") {
    Send(command, [*this](const Reply& reply) { Heal(reply); });
  } else {
    Send(command, [*this](const Reply&) { Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffectStart"); });
  }
}

void UsedItem::Heal(const Reply& reply) const {
  constexpr int MOTION_MS = 4300;
  if (const auto self = Main().GetSelfAvatarData()) reply->Code = self->Code;
  const int power = reply->Effects.empty() ? 0 : reply->Effects.front()->Power;
  Pipe(ProjectScene::Main(), "RecoveryStaminaWithDrop", power, MOTION_MS);
  Pipe(ProjectScene::Area(), "OnUseItem", reply);
}

void UsedItem::FillGauge(const Reply& reply) const {
  constexpr float MOTION = 3;
  const auto gauge = reply->Lists ? reply->Lists->Abundance : nullptr;
  if (!gauge) return;
  if (const auto self = Main().GetSelfAvatarData()) reply->Code = self->Code;
  Pipe(ProjectScene::Area(), "WaitingMotionLockScreen", MOTION);
  Pipe(ProjectScene::Area(), "OnUseItem", reply);
  Pipe(ProjectScene::Abundance(), "UpdateStatus", gauge);
}

void UsedItem::RefuseGauge(const VeskClientException& why) const {
  if (why.IsOutcomeUnknown()) return;  // the root presenter informs the player
  if (why.Key == "abundance.alreadyActive") ShowErrorToast("ほうさくタイム中は使用できません");
  else if (why.Key == "abundance.alreadyMax") ShowErrorToast("ほうさくゲージが既に満タンです");
  else ShowErrorToast(ErrorMessages::getMessage(why.Key));
}

}  // namespace Halvo
