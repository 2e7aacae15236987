#pragma once
// What opens around a purchase.
#include "game/protocol/commands/Shop.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRItemWindow.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Says what is bought and what it costs altogether, and asks once more.
class BaseShopConfirmWindow final : public BaseUIComponent {
 public:
  using Execute = Callback<void(const std::shared_ptr<ShopListItemData>&, int count)>;

  void UpdateData(const std::shared_ptr<ShopListItemData>& item, int count, Execute excute, Callback<void()> cancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _confirmText, _excuteButton, _cancelButton, _closeButton);
  }

 private:
  Ref<YRText> _nameText, _confirmText;
  Ref<YRThickButton> _excuteButton, _cancelButton, _closeButton;
};

/// Hands it over.
class BaseShopCompleteWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize(Ref<ITextureLoader> loader);
  void UpdateData(const ShopItemDetailData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _nameText, _thumbnail, _closeButton);
  }

 private:
  Ref<YRText> _nameText;
  Ref<ItemThumbnail> _thumbnail;
  Ref<YRThickButton> _closeButton;
  Ref<ITextureLoader> _textureLoader;
};

/// One item, looked at closely.
class ShopItemDetailView final : public YRItemWindow {};

class GemShopItemSetDetailItem final : public BaseUIComponent {
 public:
  void UpdateData(const BaseItemData& item, Ref<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _nameText, _descriptionText);
  }

 private:
  Ref<ItemThumbnail> _thumbnail;
  Ref<YRText> _nameText, _descriptionText;
};

/// What a set holds.
class GemShopItemSetInfoPopup final : public BaseUIComponent {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  void Initialize(Ref<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const ShopListItemData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _itemContainer, _backButton);
  }

 private:
  Ref<YRScroll> _scroll;
  Ref<YRVerticalLayout> _itemContainer;
  Ref<YRThickButton> _backButton;
  Ref<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
