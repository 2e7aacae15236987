#pragma once
// A picture and a text that slide, grow, appear and disappear. A new motion ends the one before, whose callback is then
// not called.
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

class YRElasticImage final : public BaseUIComponent {
 public:
  YRImage& Image() const { return *_image; }
  Engine::Image& ImageComponent() const { return _image->ImageComponent(); }

  void Move(float toX, float toY, float toZ = 0, Callback<void()> OnComplete = {}, float duration = 0.15f,
            Easing easing = Ease::InOutQuad, float delay = 0);
  void MoveX(float toX, Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
             float delay = 0);
  void MoveY(float toY, Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
             float delay = 0);
  void ShowGradually(float alpha, Callback<void()> OnComplete = {}, float duration = 0.15f,
                     Easing easing = Ease::InOutQuad, float delay = 0);
  void HideGradually(Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
                     float delay = 0);
  void ResetGradually() { _alphaTweener.Kill(); }
  void Resize(float toWidth, float toHeight, Callback<void()> OnComplete = {}, float duration = 0.15f,
              Easing easing = Ease::InOutQuad, float delay = 0);

  template <class Picture> YRElasticImage& SetImage(const Picture& picture) {
    _image->SetImage(picture);
    return *this;
  }
  YRElasticImage& SetImageType(Fill::Kind type);
  YRElasticImage& PreserveAspect(bool on);
  YRElasticImage& SetShadow(Colour color, Vec2 distance);
  YRElasticImage& EnableHorizontalFlip();
  YRElasticImage& DisableHorizontalFlip();
  YRElasticImage& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRElasticImage& SetColor(Colour color);
  YRElasticImage& SetSize(float width, float height) override;
  void SetForcePivot(Vec2 pivot) override { _image->SetPivot(pivot); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("image", _image);
  }

 private:
  Ref<YRImage> _image;
  Tween _resizeTweener, _alphaTweener;
};

class YRElasticText final : public BaseUIComponent {
 public:
  float TextPreferredWidth() const { return _text->TextPreferredWidth(); }
  float TextPreferredHeight() const { return _text->TextPreferredHeight(); }
  Colour TextColor() const { return _text->TextColor(); }
  YRText& TextElement() const { return *_text; }

  void Move(float toX, float toY, float toZ = 0, Callback<void()> OnComplete = {}, float duration = 0.15f,
            Easing easing = Ease::InOutQuad, float delay = 0);
  void ShowGradually(float alpha, Callback<void()> OnComplete = {}, float duration = 0.15f,
                     Easing easing = Ease::InOutQuad, float delay = 0);
  void HideGradually(Callback<void()> OnComplete = {}, float duration = 0.15f, Easing easing = Ease::InOutQuad,
                     float delay = 0, float hideAlpha = 0);
  void Resize(float toWidth, float toHeight, Callback<void()> OnComplete = {}, float duration = 0.15f,
              Easing easing = Ease::InOutQuad);

  YRElasticText& SetText(std::string text);
  YRElasticText& SetFontFamily(std::string_view name);
  YRElasticText& SetFontSize(int size);
  YRElasticText& SetAlignment(TextAnchor alignment);
  YRElasticText& SetLineSpacing(float spacing);
  YRElasticText& Rotate(float angle);
  YRElasticText& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  YRElasticText& SetColor(Colour color);
  YRElasticText& SetOutline(uint32_t color, float distanceX, float distanceY, float alpha = 1);
  YRElasticText& UnsetOutline();
  YRElasticText& EnableHorizontalFlip();
  YRElasticText& DisableHorizontalFlip();
  YRElasticText& SetPivot(Vec2 pivot);
  YRElasticText& SetSize(float width, float height) override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("label", _text);
  }

 private:
  Ref<YRText> _text;
  Tween _alphaTweener;
};

}  // namespace Halvo
