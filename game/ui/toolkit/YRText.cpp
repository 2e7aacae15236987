#include "game/ui/toolkit/YRText.h"

#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {

void YRText::OnWake() {
  BaseUIComponent::OnWake();
  _text = Have<Engine::Text>();
  const std::string& font = _text->Font();
  if (!_isBold) _isBold = font == UIConstant::FontNameHiraginoBold;
  _isPlain = !UIConstant::IsHouseFont(font) && font != "house";
  _lineSpacing = _houseLineSpacing = _text->LineSpacing;
  _characterSpacing = _text->CharacterSpacing;
  if (_isOutlined) SetOutline();
}

YRText& YRText::SetText(std::string message) {
  _text->Set(std::move(message));
  return *this;
}

YRText& YRText::SetFontSize(int size) {
  _text->FontSize = float(size);
  return *this;
}

YRText& YRText::SetFontFamily(std::string_view name) {
  _isPlain = !UIConstant::IsHouseFont(name);
  if (_isPlain) _text->SetFont(name);
  return Restyle();
}

YRText& YRText::SetColor(Colour color) {
  _text->Tint = color;
  return *this;
}

YRText& YRText::SetAlignment(TextAnchor alignment) {
  const bool known = alignment >= TextAnchor::UpperLeft && alignment <= TextAnchor::LowerRight;
  _text->Align = known ? alignment : TextAnchor::UpperLeft;
  return *this;
}

YRText& YRText::SetLineSpacing(float spacing) {
  constexpr float CLOSE = 0.86f;  // 17 hundredths of the font size nearer
  _lineSpacing = spacing;
  if (spacing <= 0.7f) _houseLineSpacing = CLOSE;
  return Restyle();
}

YRText& YRText::SupportRichText(bool on) {
  _text->SetMarkup(on);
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
  _text->Turn = angle - _text->Host().WorldTurn();
  return *this;
}

YRText& YRText::Flip(bool on) {
  _text->FlipX = on;
  return *this;
}

YRText& YRText::ApplyResizeTextForBestFit() {
  _text->BestFit = true;
  return *this;
}

YRText& YRText::SetRaycastTarget(bool on) {
  _text->Touchable = on;
  return *this;
}

/// Gives the text what its kind of font takes: the house fonts a material and a weight, all others an effect.
YRText& YRText::Restyle() {
  if (_isPlain) {
    _text->Look = nullptr;
    _text->LineSpacing = _lineSpacing;
    _text->CharacterSpacing = 0;
    if (_isOutlined && !_outline) _outline = Have<Outline>();
  } else {
    _text->SetFont(*_isBold || _isOutlined ? UIConstant::FontNameHiraginoBold : UIConstant::FontNameHiragino);
    _text->Look = _isOutlined ? UIConstant::GetOutlineFontMaterial(TextFontSize(), _outlineColor.Rgb(), *_isBold)
                              : UIConstant::GetDefaultFontMaterial(*_isBold);
    _text->LineSpacing = _houseLineSpacing;
    _text->CharacterSpacing = _characterSpacing;
  }
  if (_outline) {
    _outline->Tint = _outlineColor;
    _outline->Distance = _isPlain && _isOutlined ? _outlineDistance : Vec2();
  }
  return *this;
}

}  // namespace Halvo
