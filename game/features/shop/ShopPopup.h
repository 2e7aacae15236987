#pragma once
#include "game/features/shop/ShopModel.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"

namespace Halvo {

/// What the chosen thing costs, how many the player can buy, and how it would look on the player.
class ShopExcuteView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<ShopListItemData>;
  Callback<void(const Item&)> OnClickInfoButton, OnClickItemSetInfoButton;
  Callback<void(const Item&, int count)> OnTappedBuyButton;
  Callback<void()> OnTappedCancelButton, OnTappedPreviewButton, OnTappedPreviewBackButton;

  const std::string& ItemCode() const { return _itemCode; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void OnSelectItem(const Item& item, const UserStatusData& status);
  /// Whether it still costs what is shown, and as much is left.
  bool MatchesOffer(const ShopListItemData& item) const;
  /// The same thing, with what has changed about it.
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

  void ShowPrice(const PriceData& price);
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

/// The panel around it, which grows while something is tried on.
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
