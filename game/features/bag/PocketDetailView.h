#pragma once
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Preview of what using a thing would do now.
struct PocketUse {
  bool IsUsable = false;  // whether the thing can be used in the current area
  bool IsStaminaMax = false, IsGaugeMax = false, IsUnlimited = false;
};

/// Window with a thing from the bag and its actions.
class PocketDetailView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<UserItemData>;
  Callback<void(const Item&)> OnClickUseButton, OnClickRemoveButton;
  Callback<void()> OnClickCloseButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const Item& item, const PocketUse& use);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _nameText, _descriptionText, _messageText, _copyrightText, _useButton, _removeButton,
           _closeButton);
  }

 private:
  void ShowItem();
  void Warn(const std::string& message);

  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _nameText, _descriptionText, _messageText, _copyrightText;
  WeakRef<YRThickButton> _useButton, _removeButton, _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
  Item _item;
};

}  // namespace Halvo
