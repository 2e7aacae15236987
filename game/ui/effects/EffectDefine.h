#pragma once
#include "game/ui/effects/EffectType.h"

namespace Halvo {

/// Number of instances of an effect.
struct EffectLoaderInfo {
  EffectType effectType;
  int minHold;  // idle instances that are kept when memory is released
  int preload;  // instances that are created at the start
  int limited;  // maximum number, including playing ones; -1 if there is none
};

struct EffectDefine {
  /// Effects that are loaded at the start, in this order.
  static constexpr auto COMMON_EFFECT_LIST = std::to_array<EffectLoaderInfo>({
      {EffectType::CommonGlittersmall, 5, 5, 10},
      {EffectType::CommonGlitterbutton, 10, 10, 30},
      {EffectType::CommonGlittersmalllong, 10, 10, 5},
      {EffectType::CommonDropribbon, 10, 10, 20},
      {EffectType::CommonRaredropribbon, 5, 5, 5},
      {EffectType::CommonCirclelight, 3, 3, -1},
      {EffectType::CommonApplywater, 10, 10, -1},
      {EffectType::CommonApplyharvest, 10, 10, -1},
      {EffectType::CommonApplyluck, 10, 10, -1},
      {EffectType::CommonApplyplant, 10, 10, -1},
      {EffectType::CommonQuestclear, 1, 1, -1},
      {EffectType::CommonAvatarparticle, 0, 0, 2},
      {EffectType::CommonCrystalup, 0, 0, 1},
      {EffectType::CommonRankingup, 0, 0, 1},
      {EffectType::CommonApplyshizukusan, 5, 0, -1},
      {EffectType::CommonAvatarshizukusan, 2, 0, -1},
      {EffectType::AreaGridtapunder, 3, 3, -1},
      {EffectType::AreaGridtapover, 3, 3, -1},
      {EffectType::AreaAbundance, 1, 1, -1},
      {EffectType::CommonSelecting, 10, 10, -1},
      {EffectType::CommonRareglowloop, 10, 10, 10},
      {EffectType::CommonGlittersmalllongyw, 3, 3, 5},
      {EffectType::CommonGlittersmallyw, 5, 5, 10},
      {EffectType::CommonGlitterabsorption, 2, 1, 5},
      {EffectType::CommonUpsoftparticleloop, 1, 1, 2},
      {EffectType::CommonBiteloop, 0, 2, -1},
      {EffectType::CommonBubbleloop, 1, 0, -1},
      {EffectType::AreaParticle, 1, 1, -1},
      {EffectType::AreaParticlepinotown, 0, 0, -1},
      {EffectType::AreaParticleuyulake, 0, 0, -1},
      {EffectType::AreaParticlecloud, 1, 0, -1},
      {EffectType::GachaWaterglow, 1, 1, 1},
      {EffectType::GachaWaterglowrare, 1, 1, 1},
      {EffectType::GachaAdditem, 10, 10, 10},
      {EffectType::GachaAdditemrare, 2, 2, -1},
      {EffectType::GachaAdditemhigh, 2, 2, -1},
      {EffectType::GachaAdditemultra, 2, 2, -1},
      {EffectType::GachaResult, 1, 1, 1},
      {EffectType::GachaResultrare, 1, 1, 1},
      {EffectType::GachaResulthigh, 1, 1, 1},
      {EffectType::GachaResultultra, 1, 1, 1},
      {EffectType::GachaGem, 1, 1, 1},
      {EffectType::GachaLune, 1, 1, 1},
      {EffectType::GachaWaterdrop, 1, 1, 1},
      {EffectType::GachaLotterywater, 1, 1, 1},
      {EffectType::GachaLotterydrop, 2, 2, 2},
      {EffectType::GachaSelectback, 1, 1, 1},
      {EffectType::GachaSelectitem, 8, 8, 8},
      {EffectType::GachaSpirit, 1, 1, 1},
      {EffectType::GachaConsecutivegem, 1, 1, 1},
      {EffectType::GachaConsecutivelotterydrop, 10, 10, 10},
      {EffectType::GachaConsecutiveadditem, 10, 10, 10},
      {EffectType::FishingFeed, 1, 1, 1},
  });
};

}  // namespace Halvo
