#include "game/ui/toolkit/YRElastic.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {
void YRElastic::Move(float toX, float toY, float, Callback<void()> OnComplete, float duration, Easing easing,
                     float delay) {
  Motion::Cancel(Host());
  Motion::Move(Host(), {toX, toY}, duration).Delay(delay).With(easing).OnEnd(std::move(OnComplete));
}

void YRElastic::ShowGradually(float alpha, Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  _alphaTweener.Cancel();
  _alphaTweener = Motion::Fade(Seen(), alpha, duration).Delay(delay).With(easing).OnEnd(std::move(OnComplete));
}

// ---- picture

void YRElasticImage::MoveX(float toX, Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  Move(toX, Y(), 0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::MoveY(float toY, Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  Move(X(), toY, 0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::HideGradually(Callback<void()> OnComplete, float duration, Easing easing, float delay) {
  ShowGradually(0, std::move(OnComplete), duration, easing, delay);
}

void YRElasticImage::Resize(float toWidth, float toHeight, Callback<void()> OnComplete, float duration, Easing easing,
                            float delay) {
  BaseUIComponent::SetSize(toWidth, toHeight);
  _resizeTweener.Cancel();
  _resizeTweener = Motion::Resize(_image->Host(), {toWidth, toHeight}, duration)
                       .Delay(delay)
                       .With(easing)
                       .OnEnd(std::move(OnComplete));
}

YRElasticImage& YRElasticImage::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  _image->SetSize(width, height);
  return *this;
}

// ---- text

void YRElasticText::HideGradually(Callback<void()> OnComplete, float duration, Easing easing, float delay,
                                  float hideAlpha) {
  ShowGradually(hideAlpha, std::move(OnComplete), duration, easing, delay);
}

void YRElasticText::Resize(float toWidth, float toHeight, Callback<void()> OnComplete, float duration, Easing easing) {
  BaseUIComponent::SetSize(toWidth, toHeight);
  Motion::Resize(_text->Host(), {toWidth, toHeight}, duration).With(easing).OnEnd(std::move(OnComplete));
}

YRElasticText& YRElasticText::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  _text->SetSize(width, height);
  return *this;
}

REGISTER_COMPONENT(YRElasticImage);
REGISTER_COMPONENT(YRElasticText);

}  // namespace Halvo
