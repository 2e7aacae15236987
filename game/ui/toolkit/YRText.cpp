#include "game/ui/toolkit/YRText.h"

#include "engine/ui/Effects.h"
#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {

void YRText::OnWake() {
  BaseUIComponent::OnWake();
  if (!_text) _text = Host().Get<Engine::Text>();
  if (!_text) _text = Host().Add<Engine::Text>();
  _isBold = _text->Font() == UIConstant::FontNameHiraginoBold;
  _isPlain = !_isBold && _text->Font() != UIConstant::FontNameHiragino && _text->Font() != "house";
  _lineSpacing = _houseLineSpacing = _text->LineSpacing;
  _characterSpacing = _text->CharacterSpacing;
  if (_isOutlined) Restyle();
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
  const bool plain = !UIConstant::IsHouseFont(name);
  if (plain) _text->SetFont(name);
  else if (_isPlain) _text->SetFont(_isBold ? UIConstant::FontNameHiraginoBold : UIConstant::FontNameHiragino);
  if (std::exchange(_isPlain, plain) != plain) Restyle();
  return *this;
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
  Restyle();
  return *this;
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
  Restyle();
  return *this;
}

YRText& YRText::UnsetOutline() {
  _isOutlined = false;
  _characterSpacing = 0;
  Restyle();
  return *this;
}

YRText& YRText::MeshTextCharacterSpacing(float spacing) {
  _characterSpacing = spacing;
  Restyle();
  return *this;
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

/// Gives the text what its kind of font takes: the house fonts a material, all others an effect.
void YRText::Restyle() {
  auto* effect = _text->Host().Get<Outline>();
  if (IsHouse()) {
    const int size = TextFontSize();
    _text->Look = _isOutlined ? UIConstant::GetOutlineFontMaterial(size, _outlineColor.Rgb(), _isBold)
                              : UIConstant::GetDefaultFontMaterial(_isBold);
    _text->LineSpacing = _houseLineSpacing;
    _text->CharacterSpacing = _characterSpacing;
    if (effect) effect->Distance = {};
    return;
  }
  _text->Look = nullptr;
  _text->LineSpacing = _lineSpacing;
  _text->CharacterSpacing = 0;
  if (_isOutlined && !effect) effect = &_text->Host().Add<Outline>();
  if (!effect) return;
  effect->Tint = _outlineColor;
  effect->Distance = _isOutlined ? _outlineDistance : Vec2();
}

}  // namespace Halvo
