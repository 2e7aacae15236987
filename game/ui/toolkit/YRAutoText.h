#pragma once
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Text whose box always has the size of its content.
class YRAutoText final : public BaseUIComponent {
 public:
  YRAutoText& SetText(std::string message) { return _text->SetText(std::move(message)), SetSize(); }
  YRAutoText& SetColor(uint32_t color, float alpha = 1) { return _text->SetColor(color, alpha), SetSize(); }
  YRAutoText& SetFontFamily(std::string_view fontFamily) { return _text->SetFontFamily(fontFamily), SetSize(); }
  YRAutoText& SetFontSize(int fontSize) { return _text->SetFontSize(fontSize), SetSize(); }
  YRAutoText& SetLineSpacing(float space) { return _text->SetLineSpacing(space), SetSize(); }
  YRAutoText& SetOutline(uint32_t color, float distanceX, float distanceY, float alpha = 1) {
    return _text->SetOutline(color, distanceX, distanceY, alpha), SetSize();
  }
  YRAutoText& UnsetOutline() { return _text->UnsetOutline(), SetSize(); }
  YRAutoText& DropOverFlow(bool isDrop) { return _text->DropOverFlow(isDrop), SetSize(); }
  YRAutoText& ApplyResizeTextForBestFit() { return _text->ApplyResizeTextForBestFit(), SetSize(); }
  YRAutoText& SetAlignment(TextAnchor alignment) { return _text->SetAlignment(alignment), SetSize(); }
  YRAutoText& SetSize();
  using BaseUIComponent::SetSize;

  void OnWake() override {
    BaseUIComponent::OnWake();
    _text->ApplyResizeTextForBestFit();
  }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _text);
  }

 private:
  WeakRef<YRText> _text;
};

}  // namespace Halvo
