#include "game/features/overlay/YRToast.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

static constexpr Colour PLAIN = Colour::Rgb(0xFFFFFF, 0.9f), ERROR = Colour::Rgb(0xFFEEEE, 0.9f);

void YRToast::OnWake() {
  BaseUIComponent::OnWake();
  _text->SetLineSpacing(0.7f).SetFontSize(12);
  _backgroundImage->SetColor(ERROR);
}

void YRToast::SetMassage(std::string message) {
  if (_text->IsEqual(message)) return;
  _text->SetText(std::move(message));
  SetSize(_text->TextPreferredWidth() + 48, 24);  // first, because the text's height depends on this width
  if (_text->TextPreferredHeight() > 24) SetSize(Width(), 52);
  _backgroundImage->SetColor(PLAIN);
  Show();
}

void YRToast::SetErrorMassage(std::string message) {
  SetMassage(std::move(message));
  _backgroundImage->SetColor(ERROR);
}

void YRToast::Show() {
  BaseUIComponent::Show();
  Motion::Cancel(Alpha());
  Motion::Cancel(Host(), Channel::Scale);
  Alpha().Alpha = 0;
  Motion::Fade(Alpha(), 1, 0.18f);
  Host().SetScale({0.85f, 0.85f});
  Motion::Scale(Host(), {1, 1}, 0.24f).With(Ease::OutBack);
  _next = After(*this, 3, [this] { Hide(); });
}

void YRToast::Hide() {
  Motion::Cancel(Alpha());
  Motion::Fade(Alpha(), 0, 0.18f);
  _next = After(*this, 0.18, [this] { HideImmediate(); });
}

void YRToast::HideImmediate() {
  _next.Cancel();
  Motion::Cancel(Alpha());
  Alpha().Alpha = 0;
  _text->SetText("");
  BaseUIComponent::Hide();
}

REGISTER_COMPONENT(YRToast);

}  // namespace Halvo
