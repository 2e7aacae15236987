#include "game/features/fishing/dialogs/FishingItemDetailView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingPictures.h"

namespace Halvo {

void FishingItemDetailView::UpdateData(const FishingFishData& fish) {
  _fishNameText->SetText(fish.Name);
  FishingPictures::LoadFish(*_fishThumbnail, fish.Code, _textureLoader);
  SetVisible(*_kingSizeIcon, fish.IsKingSize);
  FishingPictures::SetStars(*_rareIcon, fish.Rarity, {32, 31});
  _totalText->SetText(Format::N0(fish.Count));
  _maxSizeText->SetText(fish.Size > 0 ? fish.GetFishSizeTxt() : "");
  SetVisible(*_maxSizeLabel, fish.Size > 0);
  ShowHalf(true);
}

void FishingItemDetailView::UpdateData(const BaseItemData& item) {
  _itemNameText->SetText(item.Name);
  _itemDescriptionText->SetText(item.Description());
  _itemCopyrightText->SetText(item.Copyright);
  _itemThumbnail->LoadItem(item, _textureLoader);
  ShowHalf(false);
}

void FishingItemDetailView::ShowHalf(bool isFish) {
  SetVisible(*_fishContainer, isFish);
  SetVisible(*_rewardContainer, !isFish);
  _background->From = Colour::Rgb(isFish ? 0xD1FFE9 : 0xFFF0F0);
  _background->To = Colour::Rgb(isFish ? 0x9CD5FE : 0xFFCFDA);
}

REGISTER_COMPONENT(FishingItemDetailView);

}  // namespace Halvo
