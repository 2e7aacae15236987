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
  WeakRef<YRBaseButton> Button, AddButton;
  WeakRef<YRText> CountText;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, Button, AddButton, CountText);
  }
};

/// What lies around the water: helpers, book, bucket, the bonus time and the ways out.
class FishingHud final : public BaseUIComponent {
 public:
  WeakRef<FishingSlot> BaitImage, ChumImage, ShellImage;
  WeakRef<FishingBuyBaitConfirmView> BuyBaitConfirmView;
  WeakRef<FishingUseItemConfirmView> UseChumConfirmView, UseConchShellConfirmView;
  WeakRef<FishingBuyItemConfirmView> BuyChumConfirmView, BuyConchShellConfirmView;
  WeakRef<BaseUIComponent> ChumTimerDisplay;
  WeakRef<YRText> ChumTxt, TimerText, FishTxt;
  WeakRef<YRBaseButton> TimerDisplay, FaqButton, CloseButton, OpenFishInformationUIButton, OpenHitListButton;
  WeakRef<YRSkel> HitListButtonSkel;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, BaitImage, ChumImage, ShellImage, BuyBaitConfirmView, UseChumConfirmView, UseConchShellConfirmView,
           BuyChumConfirmView, BuyConchShellConfirmView, ChumTimerDisplay, ChumTxt, TimerText, FishTxt, TimerDisplay,
           FaqButton, CloseButton, OpenFishInformationUIButton, OpenHitListButton, HitListButtonSkel);
  }
};

}  // namespace Halvo
