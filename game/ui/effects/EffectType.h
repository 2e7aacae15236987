#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Halvo {

/// All effects that the game plays. The names of their templates are made from these: category, then one word.
enum class EffectType : int32_t {
  CommonEmpty, CommonGlitterbutton, CommonGlittersmall, CommonGlittersmalllong, CommonDropribbon,
  CommonRaredropribbon, CommonCirclelight, CommonApplywater, CommonApplyharvest, CommonApplyluck, CommonApplyplant,
  CommonApplyshizukusan, CommonAvatarshizukusan, CommonQuestclear, CommonAvatarparticle, CommonCrystalup,
  CommonRankingup, AreaParticle, AreaParticlepinotown, AreaParticleuyulake, AreaParticlecloud, AreaGridtapunder,
  AreaGridtapover, AreaAbundance, CommonSelecting, CommonRareglowloop, CommonGlittersmalllongyw,
  CommonGlittersmallyw, CommonGlitterabsorption, CommonUpsoftparticleloop, CommonBiteloop, CommonBubbleloop,
  GachaItembubble, GachaItembubbleloop, GachaWaterglow, GachaWaterglowrare, GachaAdditem, GachaAdditemrare,
  GachaAdditemhigh, GachaAdditemultra, GachaResult, GachaResultrare, GachaResulthigh, GachaResultultra, GachaGem,
  GachaLune, GachaWaterdrop, GachaLotterywater, GachaLotterydrop, GachaSelectback, GachaSelectitem, GachaSpirit,
  GachaConsecutivegem, GachaConsecutivelotterydrop, GachaConsecutiveadditem, FishingFeed,
};
constexpr auto EnumNames(EffectType) {
  return std::to_array<std::string_view>({
      "CommonEmpty", "CommonGlitterbutton", "CommonGlittersmall", "CommonGlittersmalllong", "CommonDropribbon",
      "CommonRaredropribbon", "CommonCirclelight", "CommonApplywater", "CommonApplyharvest", "CommonApplyluck",
      "CommonApplyplant", "CommonApplyshizukusan", "CommonAvatarshizukusan", "CommonQuestclear",
      "CommonAvatarparticle", "CommonCrystalup", "CommonRankingup", "AreaParticle", "AreaParticlepinotown",
      "AreaParticleuyulake", "AreaParticlecloud", "AreaGridtapunder", "AreaGridtapover", "AreaAbundance",
      "CommonSelecting", "CommonRareglowloop", "CommonGlittersmalllongyw", "CommonGlittersmallyw",
      "CommonGlitterabsorption", "CommonUpsoftparticleloop", "CommonBiteloop", "CommonBubbleloop", "GachaItembubble",
      "GachaItembubbleloop", "GachaWaterglow", "GachaWaterglowrare", "GachaAdditem", "GachaAdditemrare",
      "GachaAdditemhigh", "GachaAdditemultra", "GachaResult", "GachaResultrare", "GachaResulthigh",
      "GachaResultultra", "GachaGem", "GachaLune", "GachaWaterdrop", "GachaLotterywater", "GachaLotterydrop",
      "GachaSelectback", "GachaSelectitem", "GachaSpirit", "GachaConsecutivegem", "GachaConsecutivelotterydrop",
      "GachaConsecutiveadditem", "FishingFeed"});
}

/// The name of its template: "effect-common-glittersmall".
std::string GetContentId(EffectType type);

}  // namespace Halvo
