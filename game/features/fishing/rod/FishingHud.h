#pragma once
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

class FishingBuyBaitConfirmView;
class FishingBuyItemConfirmView;
class FishingUseItemConfirmView;

/// One of the helpers at the edge: how many there are, and a way to more. Its dialogs rest in it.
class FishingSlot final : public BaseUIComponent {
 public:
  Ref<YRBaseButton> Button, AddButton;
  Ref<YRText> CountText;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, Button, AddButton, CountText);
  }
};

/// What lies around the water: helpers, book, bucket, the bonus time and the ways out.
class FishingHud final : public BaseUIComponent {
 public:
  Ref<FishingSlot> BaitImage, ChumImage, ShellImage;
  Ref<FishingBuyBaitConfirmView> BuyBaitConfirmView;
  Ref<FishingUseItemConfirmView> UseChumConfirmView, UseConchShellConfirmView;
  Ref<FishingBuyItemConfirmView> BuyChumConfirmView, BuyConchShellConfirmView;
  Ref<BaseUIComponent> ChumTimerDisplay;
  Ref<YRText> ChumTxt, TimerText, FishTxt;
  Ref<YRBaseButton> TimerDisplay, FaqButton, CloseButton, OpenFishInformationUIButton, OpenHitListButton;
  Ref<YRSkel> HitListButtonSkel;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, BaitImage, ChumImage, ShellImage, BuyBaitConfirmView, UseChumConfirmView, UseConchShellConfirmView,
           BuyChumConfirmView, BuyConchShellConfirmView, ChumTimerDisplay, ChumTxt, TimerText, FishTxt, TimerDisplay,
           FaqButton, CloseButton, OpenFishInformationUIButton, OpenHitListButton, HitListButtonSkel);
  }
};

}  // namespace Halvo
