#include "game/features/main/start/PrologueView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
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
  // The first touch ends the automatic page turns.
  _slideController->OnDownHandler = [this] { _slideController->IsAutoSlide = false; };
  _slideController->OnTappedHandler = [this] { _slideController->IsAllReaded ? End(false) : _slideController->Next(); };
  _slideController->OnComplete = [this] { End(false); };
  _skipButton->OnClick([this] { End(true); });
  _skipButton->Hide();
  _skipButton->SetPosition(-16 - ViewConfiguration::SafeAreaRight(), -28);
  Clear();
}

void PrologueView::Clear() {
  _loadingPictures.Cancel();
  _firstAdvance.Cancel();
  _slideController->Setup(ITEM_WIDTH, ViewConfiguration::CanvasHeight());
  _slideController->SetData({});
  _slideController->IsAutoSlide = _slideController->IsAllReaded = false;
}

Task<> PrologueView::LoadPictures() {
  std::vector<WeakRef<YRSlideItem>> slides;
  for (const std::string& name : _slideSpriteList) {
    const auto atlas = co_await Resources::Fetch<Atlas>("atlas/" + name.substr(0, name.rfind('/')));
    const SpriteRef picture = Resources::Get<Sprite>(name);
    if (!picture) continue;
    auto& slide = Clone(*_slideItemTemplate);
    slide.SetSize(ITEM_WIDTH, ViewConfiguration::CanvasHeight());
    slide.SetImage(picture);
    slides.push_back(slide);
  }
  _slideController->SetData(std::move(slides));
  DrawCurtain(1, 0, [this] {
    _firstAdvance = After(*this, FIRST_ADVANCE_SECONDS, [this] {
      _slideController->IsAutoSlide = true;
      _slideController->Next(true);
    });
  });
}

void PrologueView::DrawCurtain(float from, float to, Callback<void()> complete) {
  const auto draw = [this](float alpha) { _curtain->SetColor(0, alpha); };
  draw(from);
  _curtain->Show();
  _curtainTween.Cancel();
  _curtainTween = Motion::Number(*this, from, to, CURTAIN_SECONDS, draw).With(Ease::OutQuad);
  _curtainTween.OnEnd([this, complete] {
    _curtain->Hide();
    complete();
  });
}

void PrologueView::Play() {
  _isInitDownloaded = _isEnding = false;
  ViewConfiguration::CanvasHeight() > _edges->Height() + 1 ? _edges->Show() : _edges->Hide();
  _skipButton->Hide();
  _curtain->SetColor(0, 1);
  _curtain->Show();
  _loadingPictures = Start(*this, LoadPictures());
}

void PrologueView::InitDownloadEnd() {
  _isInitDownloaded = true;
  _skipButton->Show();
}

void PrologueView::End(bool force) {
  if (!_isInitDownloaded || (!force && !_slideController->IsAllReaded) || std::exchange(_isEnding, true)) return;
  _loadingPictures.Cancel();
  _firstAdvance.Cancel();
  DrawCurtain(0, 1, [this] { OnPrologueEnd(); });
}

void PrologueView::Stop() {
  _curtainTween.Cancel();
  Clear();
  Hide();
}

REGISTER_COMPONENT(PrologueImageItem);
REGISTER_COMPONENT(PrologueView);

}  // namespace Halvo
