#include "game/ui/toolkit/Styles.h"

namespace Halvo {

std::shared_ptr<JellyButtonStyle> JellyButtonStyle::Clone() const {
  auto copy = std::make_shared<JellyButtonStyle>(*this);
  static_cast<ButtonStyle&>(*copy) = {};
  return copy;
}

std::shared_ptr<JumpTextStyle> JumpTextStyle::Clone() const {
  auto copy = std::make_shared<JumpTextStyle>(*this);
  static_cast<BaseStyle&>(*copy) = {};
  return copy;
}

std::shared_ptr<BaseStyle> UIStyleFactory::CreateBaseStyle(float width, float height) {
  return std::make_shared<BaseStyle>(BaseStyle{width, height});
}

namespace {

/// Colours of the enabled and the disabled state.
struct Pair {
  uint32_t Enabled, Disabled;
};

std::shared_ptr<ButtonStyle> Preset(float width, float height, Pair face, Pair outline, Pair thick, float thickSize,
                                    float outlineSize, const char* tapSound) {
  return UIStyleFactory::CreateButtonStyle(width, height, thickSize, 1, outlineSize, face.Enabled, 1, face.Disabled, 1,
                                           outline.Enabled, 1, outline.Disabled, 1, thick.Enabled, 1, thick.Disabled, 1,
                                           {}, {}, tapSound, false);
}

constexpr Pair GREEN{0x78DBAD, 0xC4C4C4}, PINK{0xFF7C79, 0xC4C4C4}, WHITE{0xFFFFFF, 0xFFFFFF}, RIM{0xE7C596, 0xE7C596},
    WOOD{0xC49E6B, 0xC49E6B};

}  // namespace

// Each of these functions extends the style that the one before creates.

std::shared_ptr<InteractiveStyle> UIStyleFactory::CreateInteractiveStyle(float width, float height,
                                                                         std::string tapSound) {
  return std::make_shared<InteractiveStyle>(InteractiveStyle{{width, height}, std::move(tapSound)});
}

std::shared_ptr<SimpleButtonStyle> UIStyleFactory::CreateSimpleButtonStyle(float width, float height,
                                                                           Vec2 lockIconPosition, Vec2 lockIconSize,
                                                                           std::string tapSound, bool enableShadow) {
  return std::make_shared<SimpleButtonStyle>(SimpleButtonStyle{
      *CreateInteractiveStyle(width, height, std::move(tapSound)), enableShadow, lockIconPosition, lockIconSize});
}

std::shared_ptr<ImageButtonStyle> UIStyleFactory::CreateImageButtonStyle(float width, float height,
                                                                         uint32_t enableColor, float enableAlpha,
                                                                         uint32_t disableColor, float disableAlpha,
                                                                         Vec2 lockIconPosition, Vec2 lockIconSize,
                                                                         std::string tapSound, bool enableShadow) {
  return std::make_shared<ImageButtonStyle>(ImageButtonStyle{
      *CreateSimpleButtonStyle(width, height, lockIconPosition, lockIconSize, std::move(tapSound), enableShadow),
      enableColor, disableColor, enableAlpha, disableAlpha});
}

std::shared_ptr<ButtonStyle> UIStyleFactory::CreateButtonStyle(
    float width, float height, float thickSize, float tappedThickSize, float outlineSize, uint32_t enableColor,
    float enableAlpha, uint32_t disableColor, float disableAlpha, uint32_t enableOutlineColor, float enableOutlineAlpha,
    uint32_t disableOutlineColor, float disableOutlineAlpha, uint32_t enableThickColor, float enableThickAlpha,
    uint32_t disableThickColor, float disableThickAlpha, Vec2 lockIconPosition, Vec2 lockIconSize, std::string tapSound,
    bool enableShadow) {
  auto style = std::make_shared<ButtonStyle>(
      ButtonStyle{*CreateImageButtonStyle(width, height, enableColor, enableAlpha, disableColor, disableAlpha,
                                          lockIconPosition, lockIconSize, std::move(tapSound), enableShadow)});
  style->ThickSize = thickSize;
  style->TappedThickSize = tappedThickSize;
  style->OutlineSize = outlineSize;
  style->EnableOutlineColor = enableOutlineColor;
  style->EnableOutlineAlpha = enableOutlineAlpha;
  style->DisableOutlineColor = disableOutlineColor;
  style->DisableOutlineAlpha = disableOutlineAlpha;
  style->EnableThickColor = enableThickColor;
  style->EnableThickAlpha = enableThickAlpha;
  style->DisableThickColor = disableThickColor;
  style->DisableThickAlpha = disableThickAlpha;
  return style;
}

std::shared_ptr<ButtonStyle> UIStyleFactory::CreateGreenRoundRectButtonStyle(float width, float height) {
  return Preset(width, height, GREEN, GREEN, {0x60C3A4, 0xA8A8A8}, 4, 0, "Decide");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreatePinkRoundRectButtonStyle(float width, float height) {
  return Preset(width, height, PINK, PINK, {0xEC5E5B, 0xA8A8A8}, 4, 0, "Cancel");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreateWoodRoundRectButtonStyle(float width, float height) {
  return Preset(width, height, WHITE, RIM, WOOD, 4, 3, "Tap");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreateGreenCircleButtonStyle(float size) {
  return Preset(size, size, GREEN, GREEN, {0x60C3A4, 0xC49E6B}, 2, 0, "Decide");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreateWoodGreenCircleButtonStyle(float size) {
  return Preset(size, size, GREEN, RIM, WOOD, 2, 4, "Decide");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreatePinkCircleButtonStyle(float size) {
  return Preset(size, size, PINK, PINK, {0xEC5E5B, 0xC49E6B}, 2, 0, "Cancel");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreateWoodPinkCircleButtonStyle(float size) {
  return Preset(size, size, PINK, RIM, WOOD, 2, 4, "Cancel");
}
std::shared_ptr<ButtonStyle> UIStyleFactory::CreateWoodCircleButtonStyle(float size) {
  return Preset(size, size, WHITE, RIM, WOOD, 2, 3, "Tap");
}

}  // namespace Halvo
