#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Card with the name, size and rarity of a caught fish.
class FishingResultView final : public BaseUIComponent {
 public:
  YRThickButton& ShareButton() const { return *_shareButton; }
  void UpdateData(const FishingFishData& fish);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _backgroundImage, _newRecordLabel, _newIcon, _kingSizeLabel, _rareIcon, _sizeText, _nameText,
           _shareButton);
  }

 private:
  WeakRef<YRImage> _backgroundImage, _newRecordLabel, _newIcon, _kingSizeLabel, _rareIcon;
  WeakRef<YRText> _sizeText, _nameText;
  WeakRef<YRThickButton> _shareButton;
};

}  // namespace Halvo
