#pragma once
#include "engine/ui/Effects.h"
#include "engine/ui/Text.h"
#include "game/core/names/Constant.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Text. The two house fonts have outlines that are sharp at any size and spacings of their own. Changing the font
/// family keeps all other settings.
class YRText : public BaseUIComponent {
 public:
  YRText& SetText(std::string message);
  YRText& SetFontSize(int size);
  YRText& SetFontFamily(std::string_view name);
  YRText& SetColor(Colour color);
  YRText& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRText& SetYRColor(YRColor color, float alpha = 1) { return SetColor(ToUInt(color), alpha); }
  /// Invalid values mean the upper left.
  YRText& SetAlignment(TextAnchor alignment);
  /// Factor of the usual line distance. House fonts have only two distances: the usual one, and a closer one for 0.7
  /// and less.
  YRText& SetLineSpacing(float spacing);
  /// Disable this for texts from players.
  YRText& SupportRichText(bool on);
  YRText& SetOutline(uint32_t color, float distanceX, float distanceY, float alpha = 1);
  /// Shows the outline again, with its last colour and distance.
  YRText& SetOutline();
  YRText& UnsetOutline();
  YRText& MeshTextCharacterSpacing(float spacing);
  /// Sets the angle on the screen in degrees.
  YRText& Rotate(float angle);
  YRText& EnableHorizontalFlip() { return Flip(true); }
  YRText& DisableHorizontalFlip() { return Flip(false); }
  YRText& DropOverFlow(bool) { return *this; }  // has no effect: texts always fit their boxes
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
  /// Returns whether `message` begins with the shown text.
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

  WeakRef<Outline> _outline;    // outline for fonts other than the house fonts
  bool _isPlain = false;        // whether the font is another one than the house fonts
  std::optional<bool> _isBold;  // weight for house fonts; by default that of the layout's font
  float _lineSpacing = 1;
  float _houseLineSpacing = 1, _characterSpacing = 0;
  bool _isOutlined = false;
  Colour _outlineColor{0, 0, 0, 1};
  Vec2 _outlineDistance{1, 1};
};

}  // namespace Halvo
