#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// The card that tells what was caught.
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
  Ref<YRImage> _backgroundImage, _newRecordLabel, _newIcon, _kingSizeLabel, _rareIcon;
  Ref<YRText> _sizeText, _nameText;
  Ref<YRThickButton> _shareButton;
};

}  // namespace Halvo
