#include "game/ui/toolkit/YRJellyButton.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr Vec2 MARGIN{4, 3};  // margin around the text

YRJellyButton& YRJellyButton::Initialize(std::shared_ptr<JellyButtonStyle> style) {
  if (_titleText) RemoveChild(*_titleText);
  _titleText =
      UIComponentFactory::Instance().CreateElasticText(100, 100, 12, UIConstant::FontNameHiragino, 0x99784C, 1, 0.7f);
  _titleText->SetAlignment(TextAnchor::Middle);
  _titleText->TextElement().ApplyResizeTextForBestFit();
  _titleText->AddTo(*_baseImage);
  _titleText->SetFontSize(style->FontSize);
  style->DisableOutlineColor = 0xA8A8A8;
  style->DisableThickColor = 0xC4C4C4;
  ButtonStyle = style;
  SetStyle(std::move(style));
  return *this;
}

void YRJellyButton::ApplyStyle() {
  YRImageButton::ApplyStyle();
  const float rim = ButtonStyle->OutlineSize;
  _baseImage->SetPosition(0, 0);
  _faceImage->SetPosition(rim, -rim);
  _highlightImage->SetPosition(rim, -rim);
  _shadowImage->SetPosition(0, 1);
  SetColor();
  SetEnableColor();
}

YRJellyButton& YRJellyButton::SetSize(float width, float height) {
  if (!ButtonStyle) {
    YRImageButton::SetSize(width, height);
    return *this;
  }
  ButtonStyle->Width = width;
  ButtonStyle->Height = height;
  YRImageButton::SetSize(width, height);
  const float rim = 2 * ButtonStyle->OutlineSize;
  _baseImage->SetSize(width, height);
  _faceImage->SetSize(width - rim, height - rim);
  _shadowImage->SetSize(width, height + 3);
  _titleText->SetSize(width, height);
  _titleText->TextElement().SetSize(width - 2 * MARGIN.x, height - 2 * MARGIN.y).SetPosition(MARGIN.x, -MARGIN.y);
  return *this;
}

// ---- colours

namespace {

struct Tones {
  uint32_t Outline, Thick, Title;
};

std::optional<Tones> TonesOf(const JellyButtonStyle& style, bool selected) {
  const std::string& color = style.ColorType;
  const bool flat = style.OutlineSize <= 0;
  if (color == "wood") return selected ? Tones{0xCCAF87, 0xE7C596, 0xE7C596} : Tones{0xFFFFFF, 0xE7C596, 0x99784C};
  if (color == "transparent") return Tones{0x99784C, 0x99784C, 0x99784C};
  if (style.ShapeType == UIConstant::ShapeTypeRoundRect) {
    if (color == "pink") return Tones{0xFF7C79, 0xFF9997, 0xFFFFFF};
    if (color == "yellow") return Tones{0xFCB828, 0xE99031, 0xFFFFFF};
    if (color == "green") return Tones{0x78DBAD, 0x97E6C2, 0xFFFFFF};
    return {};
  }
  if (color == "pink") return Tones{0xEC5E5B, 0xFF7C79, 0xFFFFFF};
  if (color == "yellow") return flat ? Tones{0xE99031, 0xE99031, 0xFFFFFF} : Tones{0xE7C596, 0xC49E6B, 0xFFFFFF};
  if (color == "green") return flat ? Tones{0x60C3A4, 0x60C3A4, 0xFFFFFF} : Tones{0xE7C596, 0xC49E6B, 0xFFFFFF};
  return {};
}

}  // namespace

void YRJellyButton::SetColor() {
  if (!Enabled()) {
    if (ButtonStyle->ColorType == UIConstant::ColorTypeWood) SetTextColor(0xA8A8A8);
  } else if (const auto tones = TonesOf(*ButtonStyle, Selected)) {
    SetColor(0, tones->Outline, tones->Thick);
    SetTextColor(tones->Title);
  }
}

void YRJellyButton::SetColor(uint32_t, uint32_t outlineColor, uint32_t thickColor, float, float outlineAlpha,
                             float thickAlpha) {
  ButtonStyle->EnableOutlineColor = outlineColor;
  ButtonStyle->EnableOutlineAlpha = outlineAlpha;
  ButtonStyle->EnableThickColor = thickColor;
  ButtonStyle->EnableThickAlpha = thickAlpha;
  _baseImage->SetColor(outlineColor, outlineAlpha);
  _faceImage->SetColor(thickColor, thickAlpha);
}

void YRJellyButton::SetEnableColor() {
  _faceImage->SetColor(ButtonStyle->EnableOutlineColor, ButtonStyle->EnableOutlineAlpha);
  _baseImage->SetColor(ButtonStyle->EnableThickColor, ButtonStyle->EnableThickAlpha);
}

void YRJellyButton::SetDisableColor() {
  _faceImage->SetColor(ButtonStyle->DisableOutlineColor, ButtonStyle->DisableOutlineAlpha);
  _baseImage->SetColor(ButtonStyle->DisableThickColor, ButtonStyle->DisableThickAlpha);
}

void YRJellyButton::Enable() {
  YRImageButton::Enable();
  if (ButtonStyle) SetEnableColor();
}

void YRJellyButton::Disable() {
  YRImageButton::Disable();
  if (ButtonStyle) SetDisableColor();
}

// ---- pictures and text

YRJellyButton& YRJellyButton::SetFaceImage(SpriteRef sprite, float width, float height, float, float) {
  _faceImage->SetImage(std::move(sprite));
  if (width > 0 && height > 0) _faceImage->SetSize(width, height);
  return *this;
}

YRJellyButton& YRJellyButton::SetHighlightImage(SpriteRef sprite) {
  _highlightImage->SetImage(std::move(sprite));
  _highlightImage->SetSize(21, 12);
  return *this;
}

YRJellyButton& YRJellyButton::SetThickImage(SpriteRef) {
  throw std::logic_error("a jelly button has no sprite for its thickness");
}

void YRJellyButton::SetFont() {
  const std::string& color = ButtonStyle->ColorType;
  const bool dark = color == UIConstant::ColorTypeWood || color == UIConstant::ColorTypeTransparent;
  _titleText->SetFontFamily(ButtonStyle->FontFamily).SetFontSize(ButtonStyle->FontSize);
  _titleText->SetColor(dark ? 0x99784C : 0xFFFFFF);
}

YRJellyButton& YRJellyButton::AddContent(BaseUIComponent& content, float, float) {
  content.AddTo(*_baseImage);
  return *this;
}

REGISTER_COMPONENT(YRJellyButton);

}  // namespace Halvo
