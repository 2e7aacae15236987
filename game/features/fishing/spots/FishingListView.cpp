#include "game/features/fishing/spots/FishingListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- Tabs

void FishingListButton::ApplyFormat(std::string_view kind) {
  if (kind != "base" && kind != "limited") return;
  const bool isLimited = kind == "limited";
  _selectedImage = isLimited ? _selectedImageLimited : _selectedImageBase;
  _unselectedImage = isLimited ? _unselectedImageLimited : _unselectedImageBase;
}

void FishingListButton::Show(bool isSelected) {
  const SpriteRef& picture = isSelected ? _selectedImage : _unselectedImage;
  YRBaseButton& button = Button();
  button.SetImage(picture).SetFontColor(isSelected ? 0x99784C : 0x38705F);
  button.SetSize(picture->Size().x, picture->Size().y);  // in units; the number of pixels depends on the screen
  isSelected ? button.Select() : button.Unselect();
}

// ---- Notebook

void FishingListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  SetSize(369, ViewConfiguration::SafeAreaHeight());
}

void FishingListView::UpdateData(const std::string& spot, bool isLimitedArea) {
  _fishListButton->ApplyFormat(isLimitedArea ? "limited" : "base");
  _rewardListButton->ApplyFormat("base");
  _backgroundGradient->From = Colour::Rgb(isLimitedArea ? 0xC5F2D5 : 0xD1FFE9);
  _backgroundGradient->To = Colour::Rgb(isLimitedArea ? 0xEAF4BD : 0xD1FFE9);
  FishingPictures::LoadTitle(*_titleImage, spot, _textureLoader);
}

void FishingListView::ShowTab(bool isFish) {
  isFish ? _fishListButton->Select() : _fishListButton->Unselect();
  isFish ? _rewardListButton->Unselect() : _rewardListButton->Select();
  SetVisible(*_fishListView, isFish);
  SetVisible(*_rewardListView, !isFish);
}

REGISTER_COMPONENT(FishingListButton);
REGISTER_COMPONENT(FishingListView);

}  // namespace Halvo
