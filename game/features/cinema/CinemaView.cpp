#include "game/features/cinema/CinemaView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {
namespace {

constexpr uint32_t TITLE = 0x99784C;
constexpr float BAND = 0.8f, TITLE_FADE = 0.4f;

}  // namespace

void CinemaView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  AdjustSafeArea();
  _skipButton->OnClick([this] { OnSkipEnd(); });
}

void CinemaView::AdjustSafeArea() {
  BaseView::AdjustSafeArea();
  _skipButton->SetPosition(-16 - ViewConfiguration::SafeAreaRight(), -28);
}

// ---- Title

void CinemaView::TintTitle(float alpha) {
  _title->SetColor(TITLE, alpha);
  _titleBg->SetColor(_titleBg->Color().WithAlpha(BAND * alpha));
}

void CinemaView::ShowTitle(const std::string& title) {
  _titleFades.Cancel();
  _title->SetText(title);
  TintTitle(0);
  _titleBg->Show();
  _title->Show();
  _titleFades = Motion::Number(*this, 0, 1, TITLE_FADE, [this](float alpha) { TintTitle(alpha); }).With(Ease::InSine);
}

void CinemaView::HideTitle(bool doMotion) {
  if (!_title->IsActive()) return;
  _titleFades.Cancel();
  const auto hide = [this] {
    _title->Hide();
    _titleBg->Hide();
  };
  if (!doMotion) return hide();
  _titleFades = Motion::Number(*this, 1, 0, TITLE_FADE, [this](float alpha) { TintTitle(alpha); })
                    .With(Ease::OutSine)
                    .OnEnd(hide);
}

// ---- Full-screen fades

void CinemaView::FadeIn(uint32_t color, float duration, Callback<void()> completeHandler) {
  _transitionImage->SetColor(color, 0).Show();
  Fade(color, 1, duration, std::move(completeHandler));
}

void CinemaView::FadeOut(uint32_t color, float duration, Callback<void()> completeHandler) {
  _transitionImage->SetColor(color, 1).Show();
  _alphaCount = 1;
  Fade(color, 0, duration, std::move(completeHandler));
}

void CinemaView::Fade(uint32_t color, float to, float duration, Callback<void()> done) {
  const auto isNewest = [this, fade = ++_fades] { return fade == _fades; };
  const auto tint = [=, this](float alpha) {
    if (!isNewest()) return;
    _alphaCount = alpha;
    _transitionImage->SetColor(color, alpha);
  };
  Motion::Number(*this, _alphaCount, to, duration, tint).OnEnd([=, this, done = std::move(done)] {
    if (to == 0 && isNewest()) _transitionImage->Hide();
    done();
  });
}

void CinemaView::HideTransitionImage() {
  ++_fades;  // stops running fades from changing the image
  _transitionImage->Hide();
}

void CinemaView::OpenCurtain() {
  HideTransitionImage();
  _alphaCount = 0;
}

REGISTER_COMPONENT(CinemaView);

}  // namespace Halvo
