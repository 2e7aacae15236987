#pragma once
#include "engine/motion/Motion.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Elements over the area while a film plays: its title, full-screen fades, and the skip button.
class CinemaView final : public BaseView {
 public:
  Callback<void()> OnSkipEnd;  // called when the player skips the film

  void Initialize(const std::string& sceneName) override;
  void AdjustSafeArea();

  void ShowTitle(const std::string& title);
  void HideTitle(bool doMotion);

  // Fade the screen to a colour and back. A new fade replaces the picture of the former one, but each calls its handler
  // after its own duration.
  void FadeIn(uint32_t color, float duration, Callback<void()> completeHandler);
  void FadeOut(uint32_t color, float duration, Callback<void()> completeHandler);
  void HideTransitionImage();
  /// Removes the colour of the former film's last fade.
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
  float _alphaCount = 0;  // current alpha of the fade
  int _fades = 0;
  Tween _titleFades;
};

}  // namespace Halvo
