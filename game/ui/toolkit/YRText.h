#pragma once
#include "engine/ui/Effects.h"
#include "engine/ui/Text.h"
#include "game/core/names/Constant.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Writes a text. The two house fonts have outlines that are sharp at any size, and spacings of their own; a text that
/// changes its family keeps all else.
class YRText : public BaseUIComponent {
 public:
  YRText& SetText(std::string message);
  YRText& SetFontSize(int size);
  YRText& SetFontFamily(std::string_view name);
  YRText& SetColor(Colour color);
  YRText& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRText& SetYRColor(YRColor color, float alpha = 1) { return SetColor(ToUInt(color), alpha); }
  /// What is no anchor is the upper left.
  YRText& SetAlignment(TextAnchor alignment);
  /// Times the usual distance. House fonts know two: usual, and close from 0.7 downwards.
  YRText& SetLineSpacing(float spacing);
  /// Off for what players typed.
  YRText& SupportRichText(bool on);
  YRText& SetOutline(uint32_t color, float distanceX, float distanceY, float alpha = 1);
  /// Once more as it was.
  YRText& SetOutline();
  YRText& UnsetOutline();
  YRText& MeshTextCharacterSpacing(float spacing);
  /// To so many degrees on the screen.
  YRText& Rotate(float angle);
  YRText& EnableHorizontalFlip() { return Flip(true); }
  YRText& DisableHorizontalFlip() { return Flip(false); }
  YRText& DropOverFlow(bool) { return *this; }  // texts are always laid out anew
  YRText& ApplyResizeTextForBestFit();
  YRText& SetRaycastTarget(bool on);

  const std::string& Text() const { return TextComponent().Get(); }
  Colour TextColor() const { return TextComponent().Tint; }
  Colour TextMeshColor() const { return TextComponent().Tint; }
  int TextFontSize() const { return int(TextComponent().FontSize); }
  float TextPreferredWidth() const { return TextComponent().PreferredSize().x; }
  float TextPreferredHeight() const { return TextComponent().PreferredSize().y; }
  bool isBold() const { return *_isBold && !_isPlain; }
  bool IsOutlined() const { return _isOutlined; }
  /// Whether the message begins with what is shown.
  bool IsEqual(std::string_view message) const { return !Text().empty() && message.starts_with(Text()); }
  Engine::Text& TextComponent() const { return GetOrAdd<Engine::Text>(); }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("outline", _isOutlined);
    field("outlineColor", _outlineColor);
    field("bold", _isBold, Optional);
  }

 private:
  YRText& Flip(bool on);
  YRText& Restyle();

  WeakRef<Outline> _outline;    // for fonts that are not the house's
  bool _isPlain = false;        // now
  std::optional<bool> _isBold;  // whenever it has a house font; that of its layout if not said otherwise
  float _lineSpacing = 1;
  float _houseLineSpacing = 1, _characterSpacing = 0;
  bool _isOutlined = false;
  Colour _outlineColor{0, 0, 0, 1};
  Vec2 _outlineDistance{1, 1};
};

}  // namespace Halvo
