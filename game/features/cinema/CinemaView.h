#pragma once
#include "engine/motion/Motion.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// What lies over the area while a film plays: its title on a band, a curtain, and the way out.
class CinemaView final : public BaseView {
 public:
  Callback<void()> OnSkipEnd;  // somebody has seen enough

  void Initialize(const std::string& sceneName) override;
  void AdjustSafeArea();

  void ShowTitle(const std::string& title);
  void HideTitle(bool doMotion);

  // The curtain falls and rises. A later one takes it over; each ends in its own time all the same.
  void FadeIn(uint32_t color, float duration, Callback<void()> completeHandler);
  void FadeOut(uint32_t color, float duration, Callback<void()> completeHandler);
  void HideTransitionImage();
  /// For a new film: nothing is left of the one before.
  void OpenCurtain();

  void ShowSkipButton() { _skipButton->Show(); }
  void HideSkipButton() { _skipButton->Hide(); }

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _title, _titleBg, _transitionImage, _skipButton);
  }

 private:
  void TintTitle(float alpha);
  void Fade(uint32_t color, float to, float duration, Callback<void()> done);

  WeakRef<YRText> _title;
  WeakRef<YRImage> _titleBg, _transitionImage;
  WeakRef<YRThickButton> _skipButton;
  float _alphaCount = 0;  // of the curtain
  int _fades = 0;
  Tween _titleFades;
};

}  // namespace Halvo
