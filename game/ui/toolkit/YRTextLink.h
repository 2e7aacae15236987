#pragma once
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Underlined text that can be tapped. The action is set on HitArea.
class YRTextLink : public InteractiveUIComponent {
 public:
  WeakRef<YRBaseButton> HitArea;

  YRTextLink& Initialize() { return *this; }
  YRTextLink& SetText(std::string message);
  YRTextLink& SetSize(float width, float height) override;
  YRTextLink& SetFontFamily(std::string_view name) { return _text->SetFontFamily(name), *this; }
  YRTextLink& SetFontSize(int fontSize);
  YRTextLink& SetAlignment(TextAnchor alignment) { return _text->SetAlignment(alignment), *this; }
  YRTextLink& SetColor(uint32_t normal, uint32_t over) { return SetColor(Colour::Rgb(normal), Colour::Rgb(over)); }
  YRTextLink& SetColor(Colour normal, Colour over);

  void Enable() override;
  void Disable() override;
  void OnClick(const Pointer& pointer) override;
  void OnEnter(const Pointer& pointer) override;
  void OnExit(const Pointer& pointer) override;

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _text, _underLine);
    field("hitArea", HitArea);
    field("fontColorNormal", _fontColorNormal);
    field("fontColorOver", _fontColorOver);
  }

 protected:
  void Tint(Colour color);
  void PlaceLine();

  WeakRef<YRText> _text;
  WeakRef<YRImage> _underLine;
  Colour _fontColorNormal{0, 0, 1, 1}, _fontColorOver{0, 1, 1, 1};
};

/// Link that creates its own parts.
class VeskTextLinkBehaviour final : public YRTextLink {
 public:
  void OnWake() override;
  void Describe(auto& field) { InteractiveUIComponent::Describe(field); }
};

}  // namespace Halvo
