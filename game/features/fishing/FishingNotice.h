#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingSwimFish;

/// Mark above a fish that has noticed the buoy. Follows the fish.
class FishingNotice final : public BaseUIComponent {
 public:
  void Show(FishingSwimFish& fish);
  void Fade();
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cognitionImage);
  }

 private:
  using BaseUIComponent::Show;
  Task<> Play(WeakRef<FishingSwimFish> fish);

  WeakRef<YRImage> _cognitionImage;
  ScopedSubscription _playing;
};

}  // namespace Halvo
