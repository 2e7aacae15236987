#include "game/features/stylebook/StyleBookItemView.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

std::string StyleBookItemView::PlayerOf(const CoordinateItemData& slot) {
  const auto parts = Strings::Split(slot.Code, '-');
  return parts.size() > 1 ? std::string(parts[1]) : "";
}

std::string StyleBookItemView::CutTitle(const std::string& typed) {
  constexpr size_t MAX_LENGTH = 7;
  std::u16string units = Utf16::From(typed);
  std::erase_if(units, [](char16_t unit) { return (unit >= 0xD800 && unit < 0xE000) || unit == '\n'; });
  return Utf16::ToUtf8(units.substr(0, MAX_LENGTH));
}

void StyleBookItemView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _titleInputField->OnEndEdit = [this](const std::string& typed) { OnEndEditTitle(typed); };
}

void StyleBookItemView::OnEndEditTitle(const std::string& typed) {
  const std::string title = CutTitle(typed);
  _titleInputField->SetInputText(title);
  OnUpdateTitle(_data, title);
}

void StyleBookItemView::UpdateData(const Slot& slot) {
  constexpr Vec2 EMPTY{76, 104};  // size of the figure in an empty slot
  _data = slot;
  const bool isLocked = slot->IsLocked, isSaved = !isLocked && !slot->IsClear;
  SetVisible(*_addSlotContainer, isLocked);
  SetVisible(*_avatarContainer, !isLocked);
  SetVisible(*_titleContainer, isSaved);
  SetVisible(*_setLabelContainer, !isSaved);
  SetVisible(*_informationButton, isSaved);
  _selectButton->SetPosition(0, isSaved ? 24 : 0);  // leaves room for the title
  Select(isSaved && slot->IsSelected);
  if (isLocked && slot->TesselCoin > 0) {
    constexpr float ICON = 7;
    _priceText->SetText(StringUtility::Digit3Separator(slot->TesselCoin));
    _priceText->SetPosition((_priceContainer->Width() - _priceText->TextPreferredWidth()) / 2 + ICON, _priceText->Y());
  }
  if (isSaved) {
    _titleInputField->InputField().Refresh(slot->Title);
    return LoadPicture();
  }
  Pictures::Cancel(*_torsoImage);
  _torsoImage->SetPivot({0.5f, 0.5f});
  _torsoImage->SetImage(_torso).SetSize(EMPTY.x, EMPTY.y).SetPosition(0, 24);
}

void StyleBookItemView::LoadPicture() {
  const std::string url =
      URLConfiguration::GetUserStyleBookThumbnailURL(std::to_string(_data->Order), PlayerOf(*_data));
  Pictures::Show(*_torsoImage, {url}, _textureLoader, [this] { PlacePicture(); });
}

void StyleBookItemView::ShowPicture(const TextureRef& picture) {
  Pictures::Cancel(*_torsoImage);
  _torsoImage->SetImage(picture).SetColor(0xFFFFFF);
  PlacePicture();
}

/// Places the avatar on the lower edge of the photo, which is larger while it is selected.
void StyleBookItemView::PlacePicture() {
  constexpr float SCALE = 0.32f, EDGE = -44;
  const Vec2 pixels = _torsoImage->ImageComponent().Picture->Pixels.Size();
  _torsoImage->SetPivot({0.5f, 0});
  _torsoImage->SetSize(pixels.x * SCALE, pixels.y * SCALE).SetPosition(0, EDGE);
}

void StyleBookItemView::Select(bool isSelected) {
  constexpr float LARGER = 1.15f;
  _torsoImage->Host().SetScale(isSelected ? Vec2{LARGER, LARGER} : Vec2{1, 1});
  _avatarContainer->SetImage(isSelected ? _selectedBackground : _background);
}

REGISTER_COMPONENT(StyleBookItemView);

}  // namespace Halvo
