#include "game/ui/toolkit/YRElastic.h"

namespace Halvo {
namespace {

void Slide(Node& node, Vec2 to, Callback<void()> completed, float duration, const Easing& easing, float delay) {
  Motion::Kill(node);
  Motion::Move(node, to, duration).Delay(delay).With(easing).OnEnd(std::move(completed));
}

Tween Fade(Graphic& graphic, float alpha, Callback<void()> completed, float duration, const Easing& easing,
           float delay) {
  return Motion::Fade(graphic, alpha, duration).Delay(delay).With(easing).OnEnd(std::move(completed));
}

}  // namespace

// ---- the picture

void YRElasticImage::Move(float toX, float toY, float, Callback<void()> OnComplete, float duration, Easing easing,
                          float delay) {
  Slide(Host(), {toX, toY}, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::MoveX(float toX, Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  Move(toX, Y(), 0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::MoveY(float toY, Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  Move(X(), toY, 0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::ShowGradually(float alpha, Callback<void()> OnComplete, float duration, Easing easing,
                                   float delay) {
  _alphaTweener.Kill();
  _alphaTweener = Fade(ImageComponent(), alpha, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::HideGradually(Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  ShowGradually(0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::Resize(float toWidth, float toHeight, Callback<void()> OnComplete, float duration, Easing easing,
                            float delay) {
  BaseUIComponent::SetSize(toWidth, toHeight);
  _resizeTweener.Kill();
  _resizeTweener = Motion::Resize(_image->Host(), {toWidth, toHeight}, duration)
                       .Delay(delay)
                       .With(easing)
                       .OnEnd(std::move(OnComplete));
}

YRElasticImage& YRElasticImage::SetImageType(Fill::Kind type) {
  _image->SetImageType(type);
  return *this;
}

YRElasticImage& YRElasticImage::PreserveAspect(bool on) {
  _image->PreserveAspect(on);
  return *this;
}

YRElasticImage& YRElasticImage::SetShadow(Colour color, Vec2 distance) {
  _image->SetShadow(color, distance);
  return *this;
}

YRElasticImage& YRElasticImage::EnableHorizontalFlip() {
  _image->EnableHorizontalFlip();
  return *this;
}

YRElasticImage& YRElasticImage::DisableHorizontalFlip() {
  _image->DisableHorizontalFlip();
  return *this;
}

YRElasticImage& YRElasticImage::SetColor(Colour color) {
  _image->SetColor(color);
  return *this;
}

YRElasticImage& YRElasticImage::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  _image->SetSize(width, height);
  return *this;
}

// ---- the text

void YRElasticText::Move(float toX, float toY, float, Callback<void()> OnComplete, float duration, Easing easing,
                         float delay) {
  Slide(Host(), {toX, toY}, std::move(OnComplete), duration, easing, delay);
}

void YRElasticText::ShowGradually(float alpha, Callback<void()> OnComplete, float duration, Easing easing,
                                  float delay) {
  _alphaTweener.Kill();
  _alphaTweener = Fade(_text->TextComponent(), alpha, std::move(OnComplete), duration, easing, delay);
}

void YRElasticText::HideGradually(Callback<void()> OnComplete, float duration, Easing easing, float delay,
                                  float hideAlpha) {
  ShowGradually(hideAlpha, std::move(OnComplete), duration, easing, delay);
}

void YRElasticText::Resize(float toWidth, float toHeight, Callback<void()> OnComplete, float duration, Easing easing) {
  BaseUIComponent::SetSize(toWidth, toHeight);
  Motion::Resize(_text->Host(), {toWidth, toHeight}, duration).With(easing).OnEnd(std::move(OnComplete));
}

YRElasticText& YRElasticText::SetText(std::string text) {
  _text->SetText(std::move(text));
  return *this;
}

YRElasticText& YRElasticText::SetFontFamily(std::string_view name) {
  _text->SetFontFamily(name);
  return *this;
}

YRElasticText& YRElasticText::SetFontSize(int size) {
  _text->SetFontSize(size);
  return *this;
}

YRElasticText& YRElasticText::SetAlignment(TextAnchor alignment) {
  _text->SetAlignment(alignment);
  return *this;
}

YRElasticText& YRElasticText::SetLineSpacing(float spacing) {
  _text->SetLineSpacing(spacing);
  return *this;
}

YRElasticText& YRElasticText::Rotate(float angle) {
  _text->Rotate(angle);
  return *this;
}

YRElasticText& YRElasticText::SetColor(Colour color) {
  _text->SetColor(color);
  return *this;
}

YRElasticText& YRElasticText::SetOutline(uint32_t color, float distanceX, float distanceY, float alpha) {
  _text->SetOutline(color, distanceX, distanceY, alpha);
  return *this;
}

YRElasticText& YRElasticText::UnsetOutline() {
  _text->UnsetOutline();
  return *this;
}

YRElasticText& YRElasticText::EnableHorizontalFlip() {
  _text->EnableHorizontalFlip();
  return *this;
}

YRElasticText& YRElasticText::DisableHorizontalFlip() {
  _text->DisableHorizontalFlip();
  return *this;
}

YRElasticText& YRElasticText::SetPivot(Vec2 pivot) {
  _text->SetPivot(pivot);
  return *this;
}

YRElasticText& YRElasticText::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  _text->SetSize(width, height);
  return *this;
}

}  // namespace Halvo
