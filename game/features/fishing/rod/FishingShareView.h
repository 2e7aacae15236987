#pragma once
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Photo of a catch with the player's portrait, to be saved or shared.
class FishingShareView final : public BaseUIComponent {
 public:
  void Initialize(WeakRef<ITextureLoader> textureLoader) { _textureLoader = std::move(textureLoader); }
  void UpdateData(const FishingFishData& fish);
  void CreateAvatar(const std::string& code);
  /// Puts the photo back into its frame after it was moved out for rendering.
  void OnSavePhotoImage();

  YRImage& PhotoImage() const { return *_photoImage; }
  YRThickButton& ShareButton() const { return *_shareButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRBaseButton& FaqButton() const { return *_faqButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _frameImage, _newRecordLabel, _kingSizeLabel, _rareIcon, _sizeText, _nameText, _thumbnail,
           _photoImage, _avatarContainer, _shareButton, _saveButton, _closeButton, _faqButton);
  }

 private:
  WeakRef<YRImage> _frameImage, _newRecordLabel, _kingSizeLabel, _rareIcon;
  WeakRef<YRText> _sizeText, _nameText;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRImage> _photoImage, _avatarContainer;
  WeakRef<YRThickButton> _shareButton, _saveButton, _closeButton;
  WeakRef<YRBaseButton> _faqButton;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
