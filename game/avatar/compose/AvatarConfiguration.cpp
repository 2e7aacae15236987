#include "game/avatar/compose/AvatarConfiguration.h"

#include "engine/base/Strings.h"

namespace Halvo {
namespace {

constexpr int FULL = 255, SOFT = 178;

SimpleColor Tone(uint32_t rgb, int alpha) {
  return {int32_t(rgb >> 16 & 255), int32_t(rgb >> 8 & 255), int32_t(rgb & 255), alpha};
}

template <size_t SHADES>
std::vector<std::array<SimpleColor, SHADES>> Palette(std::initializer_list<std::array<uint32_t, SHADES>> colours,
                                                     int alpha) {
  std::vector<std::array<SimpleColor, SHADES>> palette;
  for (const auto& shades : colours) {
    auto& entry = palette.emplace_back();
    for (size_t i = 0; i < SHADES; ++i) entry[i] = Tone(shades[i], alpha);
  }
  return palette;
}

std::vector<SimpleColor> Palette(std::initializer_list<uint32_t> colours, size_t soft = 0) {
  std::vector<SimpleColor> palette;
  for (const uint32_t colour : colours) palette.push_back(Tone(colour, palette.size() < soft ? SOFT : FULL));
  return palette;
}

using Renames = std::initializer_list<std::pair<std::string_view, std::string_view>>;

/// Replaces the word after the prefix "f", "b", "rf" or "rb".
std::string Exchange(std::string name, Renames renames) {
  constexpr size_t FARTHEST = 2;
  for (const auto& [from, to] : renames) {
    const size_t at = name.find(from);
    if (at <= FARTHEST) name = Strings::Replace(name, from, to);
  }
  return name;
}

}  // namespace

const std::vector<AvatarConfiguration::Shades<3>> AvatarConfiguration::BodySkinList =
    Palette<3>({{0xFCE6D6, 0xF7D2B9, 0xE8B999},
                {0xFFEBD2, 0xF9D4B3, 0xE8BD97},
                {0xFFDDBA, 0xF2C596, 0xE6B07F},
                {0xF9CDAC, 0xEDB791, 0xDB9D70},
                {0xEEB88B, 0xE0A26C, 0xCF8D59},
                {0xDA9B74, 0xC28253, 0xB57445},
                {0xFAECE7, 0xF7D9C6, 0xEDC2AB},
                {0xB3775D, 0x9D6145, 0x915337},
                {0x916147, 0x855131, 0x744021}},
               FULL);

const std::vector<SimpleColor> AvatarConfiguration::EyeShadowList =
    Palette({0xA7A0C4, 0x99C6AD, 0x99C6D1, 0xF0B3C9, 0xF2ACA6, 0xDDD536, 0xBFE6C8, 0xC3E8F7, 0x8897BF, 0xA8A7B0,
             0xDBB6DE, 0xCC709D, 0xC25F64, 0xC4887C, 0xF2A86F},
            6);

const std::vector<AvatarConfiguration::Shades<3>> AvatarConfiguration::LipList =
    Palette<3>({{0xD48078, 0xC1493D, 0xB52517},
                {0xEE9089, 0xE65B50, 0xE03629},
                {0xFFA080, 0xFF7C4F, 0xFF6A37},
                {0xFFADCF, 0xFF7AB0, 0xFF599C},
                {0xF6B2BD, 0xEE7A8D, 0xE84660},
                {0xD993BF, 0xC760A0, 0xBA3C8B},
                {0xFFC9BF, 0xFF7373, 0xE8000E},
                {0xFFD1B3, 0xFF9578, 0xFF5500},
                {0xFFB6BD, 0xDB7689, 0x94354A},
                {0xFFD4D1, 0xFF919F, 0xED4E71},
                {0xFFE0DB, 0xFFABA6, 0xFF8787},
                {0xFFEFE3, 0xFFC3AD, 0xFFA791}},
               SOFT);

const std::vector<SimpleColor> AvatarConfiguration::CheekList =
    Palette({0xFFA471, 0xFF8589, 0xFF8CBB, 0xFD6D5E, 0xDF666F, 0xDC6B98, 0xFF6A00, 0xFF4D4D, 0xFF2465});

const std::vector<AvatarConfiguration::Shades<2>> AvatarConfiguration::EyeList = Palette<2>(
    {{0x111111, 0x333333}, {0x221109, 0x542B1C}, {0x2C1B19, 0x554333}, {0x111142, 0x3F3F67}, {0x42023D, 0x673362},
     {0x223809, 0x4F663B}, {0x1C2680, 0x51599E}, {0x590202, 0x883712}, {0x648C32, 0x89BC59}, {0x0D70B3, 0x3099D1},
     {0x8F1B19, 0xB64337}, {0x0D7D7D, 0x53A2A2}, {0x423529, 0x857A65}, {0x5E442C, 0xAB907F}, {0x661717, 0xC48C83},
     {0x424273, 0x8F9ECC}, {0x48785C, 0xC5E890}, {0x35728F, 0x8BD6C0}, {0x5878AD, 0xA4DAED}, {0x646E78, 0xC8D5DB},
     {0x716CBA, 0xB4CBFA}, {0x755E91, 0xDEAEE6}, {0xD4506F, 0xFFA6BA}, {0x8C464C, 0xFF5F59}, {0xA85443, 0xFFA352},
     {0x82532B, 0xE6BC63}},
    FULL);

const std::vector<AvatarConfiguration::Shades<3>> AvatarConfiguration::HairList =
    Palette<3>({{0x54516E, 0x333052, 0x232136}, {0x444444, 0x222222, 0x111111}, {0x54330B, 0x2F2009, 0x221706},
                {0x645350, 0x3B2C2A, 0x2C1B19}, {0x826F5E, 0x5A4A3E, 0x4E3C2F}, {0x73795D, 0x535647, 0x3C3F2E},
                {0x6F4409, 0x3D1A09, 0x221109}, {0x824B14, 0x5F2913, 0x4A1F0C}, {0x903A23, 0x6D0303, 0x590202},
                {0xC05E19, 0xA34009, 0x8B2D0A}, {0xC1783A, 0xA35219, 0x8E3F07}, {0xDD8D4C, 0xC96F26, 0xB35B08},
                {0xF5C232, 0xE5A93E, 0xD28F2B}, {0xF5E87E, 0xE4CC70, 0xD0B15B}, {0xF3E4BF, 0xDFCFA3, 0xC8B88B},
                {0xD4D9DA, 0xB1BABC, 0x97A3A6}, {0x949884, 0x7A7C75, 0x64665B}, {0x54493B, 0x362A19, 0x21190C},
                {0xA97F4C, 0x946937, 0x855E2B}, {0xFFF8E0, 0xF7E8BC, 0xE8D2A5}, {0xFFEBEB, 0xFFCEDA, 0xF2AEC0},
                {0xEBE2F2, 0xCCC3DB, 0xA29AB3}, {0xE8F9FF, 0xD2E8F7, 0xBACCE0}, {0xCDCFB9, 0xABAE9C, 0x8B9184},
                {0xEBC6B2, 0xCFA89D, 0xAB857D}, {0xE3BB94, 0xC9966C, 0xAB7C5C}, {0xC9AF97, 0xA8937A, 0x857463},
                {0x798387, 0x52565C, 0x35363B}},
               FULL);

std::string AvatarConfiguration::RenameLayer(std::string name) {
  name = RenameItemPart(Exchange(std::move(name), {{"_left_hand", "_leftHand"}, {"_right_hand", "_rightHand"}}));
  for (const std::string_view end : {"_front", "_back"}) {
    if (name.ends_with(end)) name = Strings::Replace(name, end, "");
  }
  return name;
}

std::string AvatarConfiguration::RenameItemPart(std::string name) {
  return Exchange(std::move(name), {{"_layer_back", "_layerBack"},
                                    {"_backHair_back", "_backHairBack"},
                                    {"_bodyOut_back", "_bodyOutBack"},
                                    {"_bodyOut_front", "_bodyOutFront"},
                                    {"_headOut_front", "_headOutFront"},
                                    {"_frontHair_front", "_frontHairFront"},
                                    {"_allbodyOut_front", "_allbodyOutFront"},
                                    {"_layer_front", "_layerFront"},
                                    {"_allbodyOut_back", "_allbodyOutBack"},
                                    {"_glasses_front", "_glassesFront"},
                                    {"_glasses_back", "_glassesBack"},
                                    {"_beard_front", "_beardFront"},
                                    {"_beard_back", "_beardBack"},
                                    {"_rightArmLower_front_fixOut", "_rightArmLowerFrontFixOut"},
                                    {"_rightArmLower_front_fix", "_rightArmLowerFront_fix"},
                                    {"_kuwae_front", "_kuwaeFront"},
                                    {"_bodyOutOut_back", "_bodyOutOutBack"},
                                    {"_allbodyOutOut_back", "_allbodyOutOutBack"},
                                    {"_headOutOut_front", "_headOutOutFront"},
                                    {"_rightHandOut_front", "_rightHandOutFront"},
                                    {"_rightHandOut_back", "_rightHandOutBack"},
                                    {"_leftHandOut_front", "_leftHandOutFront"},
                                    {"_leftHandOut_back", "_leftHandOutBack"}});
}

}  // namespace Halvo
