#pragma once
#include "game/protocol/commands/Outfits.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Window for all questions of the style book: saves or removes a look, buys a slot, or closes the book.
class StyleBookConfirmView final : public BaseUIComponent {
 public:
  enum class Type { Save, Remove, AddSlot, Applied, Close };

  YRBaseButton& CancelButton() const { return *_cancelButton; }
  YRBaseButton& SubmitButton() const { return *_submitButton; }
  YRBaseButton& BuyGemButton() const { return *_buyGemButton; }
  YRBaseButton& CloseButton() const { return *_closeButton; }
  YRThickButton& AllCloseButton() const { return *_allCloseButton; }
  YRStatusBar& GemBar() const { return *_gemBar; }
  std::string TitleText() const { return _titleText->Text(); }
  /// Returns the picture of the look that is to be saved; null until it has been made.
  TextureRef Picture() const;

  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  /// Asks about this slot. With Type::Close, null means that the player wears none of the book's looks.
  void UpdateData(Type type, std::shared_ptr<const CoordinateItemData> slot);
  void UpdateGem(const UserInformationTesselCoinData& gems);
  /// Enables the buttons that leave the book.
  void EnableAppliedButtons(bool isEnabled);
  /// Returns today's date as a title: 07.05.
  static std::string GetDefaultTitle();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cancelButton, _submitButton, _buyGemButton, _closeButton, _allCloseButton,
           _avatarThumbnailContainer);
    FIELDS(field, _titleText, _avatarThumbnail, _addSlotContainer, _descriptionText, _gemBar, _priceContainer);
    FIELDS(field, _priceText, _notAppliedAvatarText);
  }

 private:
  void ShowPicture(std::string url, Callback<void()> shown);
  void ShowPrice();
  void OfferGems();

  WeakRef<YRBaseButton> _cancelButton, _buyGemButton, _closeButton;
  WeakRef<YRThickButton> _submitButton;
  WeakRef<YRThickButton> _allCloseButton;
  WeakRef<BaseUIComponent> _avatarThumbnailContainer, _addSlotContainer;
  WeakRef<YRText> _titleText, _descriptionText, _priceText, _notAppliedAvatarText;
  WeakRef<YRImage> _avatarThumbnail, _priceContainer;
  WeakRef<YRStatusBar> _gemBar;
  WeakRef<ITextureLoader> _textureLoader;
  std::shared_ptr<const CoordinateItemData> _data;
  int _gems = 0;
};

}  // namespace Halvo
