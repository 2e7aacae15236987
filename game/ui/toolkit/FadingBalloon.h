#pragma once
#include "game/ui/toolkit/YRElastic.h"

namespace Halvo {

/// Shows a balloon with a text for a moment, with a fade at both ends.
///
///   FadingBalloon(*_balloon, *_balloonText).Show(_balloonHides);  // _balloonHides: ScopedSubscription field
struct FadingBalloon {
  YRElasticImage& Image;
  YRElasticText& Text;

  void Show(ScopedSubscription& hides) const {
    constexpr double SECONDS = 1.2;
    if (!Image.IsActive()) {
      Image.ImageComponent().Tint.a = 0;
      Text.TextElement().TextComponent().Tint.a = 0;
    }
    Image.Show();
    Text.Show();
    Image.ShowGradually(1);
    Text.ShowGradually(1);
    hides = After(Image, SECONDS, [balloon = *this] {
      balloon.Image.HideGradually([&image = balloon.Image] { image.Hide(); });
      balloon.Text.HideGradually([&text = balloon.Text] { text.Hide(); });
    });
  }
};

}  // namespace Halvo
