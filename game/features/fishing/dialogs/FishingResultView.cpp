#include "game/features/fishing/dialogs/FishingResultView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingPictures.h"

namespace Halvo {

void FishingResultView::UpdateData(const FishingFishData& fish) {
  constexpr float WIDTH = 156, PLAIN_HEIGHT = 87, SIZE_HEIGHT = 20, RIBBON_HEIGHT = 20, RIBBON_Y = -58;
  const bool isFish = fish.Type == "fish";
  SetVisible(*_newIcon, fish.IsNew);
  SetVisible(*_newRecordLabel, fish.IsOverSize);
  SetVisible(*_kingSizeLabel, fish.IsKingSize);
  FishingPictures::SetStars(*_rareIcon, fish.Rarity, {14, 16});
  _nameText->SetText(fish.Name);
  _sizeText->SetText(isFish ? fish.GetFishSizeTxt() : "");

  const int ribbons = int(fish.IsOverSize) + int(fish.IsKingSize);
  SetSize(WIDTH, PLAIN_HEIGHT + (isFish ? SIZE_HEIGHT + RIBBON_HEIGHT * float(ribbons) : 0));
  if (isFish && ribbons > 0) _kingSizeLabel->SetPosition(0, RIBBON_Y - RIBBON_HEIGHT * float(ribbons - 1));
}

REGISTER_COMPONENT(FishingResultView);

}  // namespace Halvo
