#include "game/features/main/start/PrologueView.h"

#include "engine/scene/Kinds.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

constexpr float ITEM_WIDTH = 470, CURTAIN_SECONDS = 1.6f;
constexpr double FIRST_ADVANCE_SECONDS = 1;

void PrologueImageItem::SetImage(SpriteRef sprite) {
  const Vec2 size = sprite->Size();
  _image->SetImage(sprite);
  _image->SetSize(size.x, size.y);
  _image->SetPosition((Width() - size.x) / 2, -(Height() - size.y) / 2);
}

void PrologueView::Initialize() {
  _slideController->Initialize(ViewConfiguration::CanvasWidth(), ViewConfiguration::CanvasHeight(), false);
  _slideController->OnDownHandler = [this] { _slideController->IsAutoSlide = false; };
  _slideController->OnComplete = [this] { End(false); };
  _skipButton->OnClick([this] { End(true); });
  _skipButton->Hide();
  _skipButton->SetPosition(-16 - ViewConfiguration::SafeAreaRight(), -28);
  SetSlides();
}

/// From the first one on.
void PrologueView::SetSlides() {
  _slideController->Setup(ITEM_WIDTH, ViewConfiguration::CanvasHeight());
  _slideController->IsAutoSlide = _slideController->IsAllReaded = false;
  std::vector<Ref<YRSlideItem>> slides;
  for (auto& sprite : _slideSpriteList) {
    auto& slide = Clone(*_slideItemTemplate);
    slide.SetSize(ITEM_WIDTH, ViewConfiguration::CanvasHeight());
    slide.SetImage(sprite);
    slides.push_back(slide);
  }
  _slideController->SetData(std::move(slides));
}

void PrologueView::DrawCurtain(float from, float to, Callback<void()> complete) {
  const auto draw = [this](float alpha) { _curtain->SetColor(0, alpha); };
  draw(from);
  _curtain->Show();
  _curtainTween.Kill();
  _curtainTween = Motion::Number(*this, from, to, CURTAIN_SECONDS, draw).With(Ease::OutQuad);
  _curtainTween.OnEnd([this, complete] {
    _curtain->Hide();
    complete();
  });
}

void PrologueView::Play() {
  _isInitDownloaded = _isEnding = false;
  _skipButton->Hide();
  DrawCurtain(1, 0, [this] {
    _firstAdvance = After(*this, FIRST_ADVANCE_SECONDS, [this] {
      _slideController->IsAutoSlide = true;
      _slideController->Next(true);
    });
  });
}

void PrologueView::InitDownloadEnd() {
  _isInitDownloaded = true;
  _skipButton->Show();
}

void PrologueView::End(bool force) {
  if (!_isInitDownloaded || (!force && !_slideController->IsAllReaded) || std::exchange(_isEnding, true)) return;
  _firstAdvance.End();
  DrawCurtain(0, 1, [this] { OnPrologueEnd(); });
}

void PrologueView::Stop() {
  _firstAdvance.End();
  _curtainTween.Kill();
  SetSlides();
  Hide();
}

LAYOUT_KIND(PrologueImageItem);
LAYOUT_KIND(PrologueView);

}  // namespace Halvo
