#pragma once
// Picture and text with animations for position, size and opacity. A new animation cancels the one before, without
// calling its callback.
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

class YRElastic : public BaseUIComponent {
 public:
  void Move(float toX, float toY, float toZ = 0, Callback<void()> OnComplete = {}, float duration = 0.15f,
            Easing easing = Ease::InOutQuad, float delay = 0);
  void ShowGradually(float alpha, Callback<void()> OnComplete = {}, float duration = 0.15f,
                     Easing easing = Ease::InOutQuad, float delay = 0);

 protected:
  virtual Graphic& Seen() const = 0;
  Tween _alphaTweener;
};

class YRElasticImage final : public YRElastic {
 public:
  YRImage& Image() const { return *_image; }
  Engine::Image& ImageComponent() const { return _image->ImageComponent(); }

  void MoveX(float toX, Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
             float delay = 0);
  void MoveY(float toY, Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
             float delay = 0);
  void HideGradually(Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
                     float delay = 0);
  void ResetGradually() { _alphaTweener.Cancel(); }
  void Resize(float toWidth, float toHeight, Callback<void()> OnComplete = {}, float duration = 0.15f,
              Easing easing = Ease::InOutQuad, float delay = 0);

  template <class Picture> YRElasticImage& SetImage(const Picture& picture) { return _image->SetImage(picture), *this; }
  YRElasticImage& SetImageType(Fill::Kind type) { return _image->SetImageType(type), *this; }
  YRElasticImage& PreserveAspect(bool on) { return _image->PreserveAspect(on), *this; }
  YRElasticImage& SetShadow(Colour color, Vec2 distance) { return _image->SetShadow(color, distance), *this; }
  YRElasticImage& EnableHorizontalFlip() { return _image->EnableHorizontalFlip(), *this; }
  YRElasticImage& DisableHorizontalFlip() { return _image->DisableHorizontalFlip(), *this; }
  YRElasticImage& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRElasticImage& SetColor(Colour color) { return _image->SetColor(color), *this; }
  YRElasticImage& SetSize(float width, float height) override;
  void SetForcePivot(Vec2 pivot) override { _image->SetPivot(pivot); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("image", _image);
  }

 private:
  Graphic& Seen() const override { return ImageComponent(); }

  WeakRef<YRImage> _image;
  Tween _resizeTweener;
};

class YRElasticText final : public YRElastic {
 public:
  float TextPreferredWidth() const { return _text->TextPreferredWidth(); }
  float TextPreferredHeight() const { return _text->TextPreferredHeight(); }
  Colour TextColor() const { return _text->TextColor(); }
  YRText& TextElement() const { return *_text; }

  void HideGradually(Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
                     float delay = 0, float hideAlpha = 0);
  void Resize(float toWidth, float toHeight, Callback<void()> OnComplete = {}, float duration = 0.15f,
              Easing easing = Ease::InOutQuad);

  YRElasticText& SetText(std::string text) { return _text->SetText(std::move(text)), *this; }
  YRElasticText& SetFontFamily(std::string_view name) { return _text->SetFontFamily(name), *this; }
  YRElasticText& SetFontSize(int size) { return _text->SetFontSize(size), *this; }
  YRElasticText& SetAlignment(TextAnchor alignment) { return _text->SetAlignment(alignment), *this; }
  YRElasticText& SetLineSpacing(float spacing) { return _text->SetLineSpacing(spacing), *this; }
  YRElasticText& Rotate(float angle) { return _text->Rotate(angle), *this; }
  YRElasticText& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRElasticText& SetColor(Colour color) { return _text->SetColor(color), *this; }
  YRElasticText& SetOutline(uint32_t color, float distanceX, float distanceY, float alpha = 1) {
    return _text->SetOutline(color, distanceX, distanceY, alpha), *this;
  }
  YRElasticText& UnsetOutline() { return _text->UnsetOutline(), *this; }
  YRElasticText& EnableHorizontalFlip() { return _text->EnableHorizontalFlip(), *this; }
  YRElasticText& DisableHorizontalFlip() { return _text->DisableHorizontalFlip(), *this; }
  YRElasticText& SetPivot(Vec2 pivot) { return _text->SetPivot(pivot), *this; }
  YRElasticText& SetSize(float width, float height) override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("label", _text);
  }

 private:
  Graphic& Seen() const override { return _text->TextComponent(); }

  WeakRef<YRText> _text;
};

}  // namespace Halvo
