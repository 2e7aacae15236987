#pragma once
#include "game/protocol/commands/Outfits.h"
#include "game/ui/toolkit/YRInputField.h"

namespace Halvo {

/// A slot of the style book: with a look, empty, or still to be bought.
class StyleBookItemView final : public BaseUIComponent {
 public:
  using Slot = std::shared_ptr<CoordinateItemData>;
  Callback<void(const Slot&, const std::string& title)> OnUpdateTitle;

  YRBaseButton& SelectButton() const { return *_selectButton; }
  YRBaseButton& InformationButton() const { return *_informationButton; }
  const Slot& Data() const { return _data; }

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const Slot& slot);
  /// Shows a picture that the client has already. The server's replaces it later.
  void ShowPicture(const TextureRef& picture);
  void Select(bool isSelected);

  /// Returns the player's code from the slot's code, or nothing if it has none.
  static std::string PlayerOf(const CoordinateItemData& slot);
  /// Returns a title of at most seven characters without emoji and line breaks.
  static std::string CutTitle(const std::string& typed);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _avatarContainer, _addSlotContainer, _torsoImage, _titleContainer, _setLabelContainer,
           _titleInputField);
    FIELDS(field, _informationButton, _selectButton, _priceContainer, _priceText, _background, _selectedBackground,
           _torso);
  }

 private:
  void OnEndEditTitle(const std::string& typed);
  void LoadPicture();
  void PlacePicture();

  WeakRef<YRImage> _avatarContainer, _addSlotContainer, _torsoImage, _titleContainer, _setLabelContainer,
      _priceContainer;
  WeakRef<YRInputField> _titleInputField;
  WeakRef<YRBaseButton> _informationButton, _selectButton;
  WeakRef<YRText> _priceText;
  SpriteRef _background, _selectedBackground, _torso;
  WeakRef<ITextureLoader> _textureLoader;
  Slot _data;
};

}  // namespace Halvo
