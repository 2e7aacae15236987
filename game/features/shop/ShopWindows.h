#pragma once
// Windows that open while an item is bought.
#include "game/protocol/commands/Shop.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRItemWindow.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Asks before a purchase and shows the total price.
class BaseShopConfirmWindow final : public BaseUIComponent {
 public:
  using Execute = Callback<void(const std::shared_ptr<ShopListItemData>&, int count)>;

  void UpdateData(const std::shared_ptr<ShopListItemData>& item, int count, Execute excute, Callback<void()> cancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _confirmText, _excuteButton, _cancelButton, _closeButton);
  }

 private:
  WeakRef<YRText> _nameText, _confirmText;
  WeakRef<YRThickButton> _excuteButton, _cancelButton, _closeButton;
};

/// Shows the bought item.
class BaseShopCompleteWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const ShopItemDetailData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _thumbnail, _closeButton);
  }

 private:
  WeakRef<YRText> _nameText;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Details of an item.
class ShopItemDetailView final : public YRItemWindow {};

class GemShopItemSetDetailItem final : public BaseUIComponent {
 public:
  void UpdateData(const BaseItemData& item, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _nameText, _descriptionText);
  }

 private:
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRText> _nameText, _descriptionText;
};

/// Lists the items of a set.
class GemShopItemSetInfoPopup final : public BaseUIComponent {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const ShopListItemData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _itemContainer, _backButton);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _itemContainer;
  WeakRef<YRThickButton> _backButton;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
