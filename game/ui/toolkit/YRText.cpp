#include "game/ui/toolkit/YRText.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {

void YRText::OnWake() {
  BaseUIComponent::OnWake();
  const Engine::Text& text = TextComponent();
  const std::string& font = text.Font();
  if (!_isBold) _isBold = font == UIConstant::FontNameHiraginoBold;
  _isPlain = !UIConstant::IsHouseFont(font) && font != "house";
  _lineSpacing = _houseLineSpacing = text.LineSpacing;
  _characterSpacing = text.CharacterSpacing;
  if (_isOutlined) SetOutline();
}

YRText& YRText::SetText(std::string message) {
  TextComponent().Set(std::move(message));
  return *this;
}

YRText& YRText::SetFontSize(int size) {
  TextComponent().FontSize = float(size);
  return *this;
}

YRText& YRText::SetFontFamily(std::string_view name) {
  _isPlain = !UIConstant::IsHouseFont(name);
  if (_isPlain) TextComponent().SetFont(name);
  return Restyle();
}

YRText& YRText::SetColor(Colour color) {
  TextComponent().Tint = color;
  return *this;
}

YRText& YRText::SetAlignment(TextAnchor alignment) {
  const bool known = alignment >= TextAnchor::UpperLeft && alignment <= TextAnchor::LowerRight;
  TextComponent().Align = known ? alignment : TextAnchor::UpperLeft;
  return *this;
}

YRText& YRText::SetLineSpacing(float spacing) {
  constexpr float CLOSE = 0.86f;  // reduces the distance by 17 % of the font size
  _lineSpacing = spacing;
  if (spacing <= 0.7f) _houseLineSpacing = CLOSE;
  TextComponent().LineSpacing = _isPlain ? _lineSpacing : _houseLineSpacing;
  return *this;
}

YRText& YRText::SupportRichText(bool on) {
  TextComponent().SetMarkup(on);
  return *this;
}

YRText& YRText::SetOutline(uint32_t color, float distanceX, float distanceY, float alpha) {
  _outlineColor = Colour::Rgb(color, alpha);
  _outlineDistance = {distanceX, distanceY};
  return SetOutline();
}

YRText& YRText::SetOutline() {
  _isOutlined = true;
  _characterSpacing = -0.5f;
  return Restyle();
}

YRText& YRText::UnsetOutline() {
  _isOutlined = false;
  _characterSpacing = 0;
  return Restyle();
}

YRText& YRText::MeshTextCharacterSpacing(float spacing) {
  _characterSpacing = spacing;
  return Restyle();
}

YRText& YRText::Rotate(float angle) {
  TextComponent().Rotation = angle - Host().WorldRotation();
  return *this;
}

YRText& YRText::Flip(bool on) {
  TextComponent().FlipX = on;
  return *this;
}

YRText& YRText::ApplyResizeTextForBestFit() {
  TextComponent().BestFit = true;
  return *this;
}

YRText& YRText::SetRaycastTarget(bool on) {
  TextComponent().Touchable = on;
  return *this;
}

/// Applies outline, weight and spacing. House fonts use a material, other fonts an effect component.
YRText& YRText::Restyle() {
  Engine::Text& text = TextComponent();
  if (_isPlain) {
    text.Material = nullptr;
    text.LineSpacing = _lineSpacing;
    text.CharacterSpacing = 0;
    if (_isOutlined && !_outline) _outline = GetOrAdd<Outline>();
  } else {
    text.SetFont(*_isBold || _isOutlined ? UIConstant::FontNameHiraginoBold : UIConstant::FontNameHiragino);
    if (_isOutlined) text.Material = UIConstant::GetOutlineFontMaterial(TextFontSize(), _outlineColor.Rgb(), *_isBold);
    else text.Material = UIConstant::GetDefaultFontMaterial(*_isBold);
    text.LineSpacing = _houseLineSpacing;
    text.CharacterSpacing = _characterSpacing;
  }
  if (_outline) {
    _outline->Tint = _outlineColor;
    _outline->Distance = _isPlain && _isOutlined ? _outlineDistance : Vec2();
  }
  return *this;
}

REGISTER_COMPONENT(YRText);

}  // namespace Halvo
