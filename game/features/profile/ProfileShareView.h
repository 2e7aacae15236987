#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/protocol/commands/Share.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Card with a picture of the player on a background of their choice, to be saved or shared.
class ProfileShareView final : public BaseUIComponent {
 public:
  YRThickButton& ShareButton() const { return *_shareButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  YRBaseButton& FaqButton() const { return *_faqButton; }
  /// Returns the part of the card that becomes the picture.
  YRImage& BackgroundImage() const { return *_backgroundImage; }

  void Initialize(WeakRef<ITextureLoader> loader);
  using BaseUIComponent::Show;
  void Show(const std::string& code);
  void UpdateBackgroundList(const ShareGetData& data);
  /// Puts the picture back into the card after it was rendered.
  void OnSaveUserImage();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _shareButton, _closeButton, _saveButton, _faqButton, _backgroundImage, _backgroundPullDown,
           _avatarContainer);
  }

 private:
  void LoadShareImage(const std::string& key);

  WeakRef<YRThickButton> _shareButton, _closeButton, _saveButton;
  WeakRef<YRBaseButton> _faqButton;
  WeakRef<YRImage> _backgroundImage, _avatarContainer;
  WeakRef<YRPulldown> _backgroundPullDown;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
