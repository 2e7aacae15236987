#pragma once
#include "game/features/shop/ShopModel.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"

namespace Halvo {

/// Selected item with its price, the number to buy, and a preview on the player's avatar.
class ShopExcuteView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<ShopListItemData>;
  Callback<void(const Item&)> OnClickInfoButton, OnClickItemSetInfoButton;
  Callback<void(const Item&, int count)> OnTappedBuyButton;
  Callback<void()> OnTappedCancelButton, OnTappedPreviewButton, OnTappedPreviewBackButton;

  const std::string& ItemCode() const { return _itemCode; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void OnSelectItem(const Item& item, const UserStatusData& status);
  /// Returns whether price and limit are still those that are shown.
  bool MatchesOffer(const ShopListItemData& item) const;
  /// Updates the end of the offer, the number that the player owns, and the number that quests need.
  void UpdateCount(const ShopListItemData& item);
  void UpdateAvatar(const AvatarData& avatar, int order) { _fittingView->UpdateAvatar(avatar, AVATAR_SIZE, order); }
  void ShowPreview();
  void HidePreview();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _previewButton, _infoButton, _itemsetInfoButton, _fittingView, _container, _thumb, _nameText,
           _termText, _limitText, _rateText, _priceText, _originalPriceText, _totalPriceText, _itemQuantityText,
           _questTaskText, _unlockHintText, _ribbonImage, _saleRateBackground, _useLimitLabel, _questTaskContainer,
           _buyContainer, _unlockHintContainer, _quantityStepper, _buyButton, _cancelButton, _closeButton);
  }

 private:
  static constexpr float AVATAR_SIZE = 120;

  void OnChangeBuyNum(int count);

  WeakRef<YRBaseButton> _previewButton;
  WeakRef<YRThickButton> _infoButton, _itemsetInfoButton, _buyButton, _cancelButton, _closeButton;
  WeakRef<FittingView> _fittingView;
  WeakRef<BaseUIComponent> _container, _questTaskContainer, _buyContainer, _unlockHintContainer;
  WeakRef<ItemThumbnail> _thumb;
  WeakRef<YRText> _nameText, _termText, _limitText, _rateText, _priceText, _originalPriceText, _totalPriceText,
      _itemQuantityText, _questTaskText, _unlockHintText;
  WeakRef<YRImage> _ribbonImage, _saleRateBackground, _useLimitLabel;
  WeakRef<YRStepper> _quantityStepper;
  WeakRef<ITextureLoader> _textureLoader;
  std::string _itemCode;
  int _producibleNum = 0, _cost = 0, _limit = 0;
  bool _isInGems = false;
};

/// Panel around the selected item. Grows for the preview.
class ShopPopup final : public BaseUIComponent {
 public:
  ShopExcuteView& ExcuteView() const { return *_excuteView; }
  void Initialize(WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _excuteView, _excuteViewHeight, _fittingViewHeight);
  }

 private:
  WeakRef<ShopExcuteView> _excuteView;
  float _excuteViewHeight = 0, _fittingViewHeight = 0;
};

}  // namespace Halvo
