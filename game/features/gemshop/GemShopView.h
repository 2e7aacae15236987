#pragma once
#include "game/framework/BaseView.h"
#include "game/protocol/commands/Payment.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// A number of gems for money, possibly with a bonus and a present.
class GemShopProductView final : public BaseUIComponent {
 public:
  YRThickButton& BuyButton() const { return *_buyButton; }
  YRBaseButton& Reward() const { return *_reward; }

  void Initialize(const PaymentProductData& product, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _backgroundPinkImage, _backgroundGreenImage, _background, _buyButton, _thumbnail, _reward,
           _rewardThumbnail, _originalPriceText, _priceContainer, _priceText, _limitText, _termText,
           _upperLabelRecommendImage, _upperLabelPopularImage, _upperLabelBeginnerImage, _upperLabelImage,
           _additionalLabelImage, _additionalLabelText);
  }

 private:
  void ShowAmount(const PaymentProductData& product);
  void ShowLabel(const std::vector<std::string>& flags);

  SpriteRef _backgroundPinkImage, _backgroundGreenImage;
  WeakRef<YRImage> _background, _thumbnail, _rewardThumbnail;
  WeakRef<YRThickButton> _buyButton;
  WeakRef<YRBaseButton> _reward;
  WeakRef<BaseUIComponent> _priceContainer;
  WeakRef<YRText> _originalPriceText, _priceText, _limitText, _termText, _additionalLabelText;
  SpriteRef _upperLabelRecommendImage, _upperLabelPopularImage, _upperLabelBeginnerImage;
  WeakRef<YRImage> _upperLabelImage, _additionalLabelImage;
};

/// The shop's view: a row of products, the player's gems, and links to pages that the law requires.
class GemShopView final : public BaseView {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SpecifiedCommercialTransactionLawButton() const { return *_specifiedCommercialTransactionLawButton; }
  YRThickButton& FundSettlementLawButton() const { return *_fundSettlementLawButton; }
  YRThickButton& CoinTermsOfServiceButton() const { return *_coinTermsOfServiceButton; }
  YRThickButton& InquiryButton() const { return *_inquiryButton; }

  void Initialize(const std::string& sceneName) override;
  void Show() { ShowCanvas(); }
  void Hide() { HideCanvas(); }
  void UpdateGem(int count);
  GemShopProductView& AddItem(const PaymentProductData& product);
  void ResetContainer() { _scrollContainer->ResetAll(); }
  void RefreshContainer();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _closeButton, _specifiedCommercialTransactionLawButton, _fundSettlementLawButton,
           _coinTermsOfServiceButton, _inquiryButton, _gemBar, _scroll, _scrollContainer);
  }

 private:
  WeakRef<YRThickButton> _closeButton, _specifiedCommercialTransactionLawButton, _fundSettlementLawButton,
      _coinTermsOfServiceButton, _inquiryButton;
  WeakRef<YRStatusBar> _gemBar;
  WeakRef<YRScroll> _scroll;
  WeakRef<YRHorizontalLayout> _scrollContainer;
};

}  // namespace Halvo
