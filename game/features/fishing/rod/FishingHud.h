#pragma once
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

class FishingBuyBaitConfirmView;
class FishingBuyItemConfirmView;
class FishingUseItemConfirmView;

/// Button for bait, chum or shells with their number, and a button to buy more. Its dialogs are children of this node.
class FishingSlot final : public BaseUIComponent {
 public:
  WeakRef<YRBaseButton> Button, AddButton;
  WeakRef<YRText> CountText;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, Button, AddButton, CountText);
  }
};

/// Controls at the edges of the screen: items, book, bucket, bonus countdown, help and close button.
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
