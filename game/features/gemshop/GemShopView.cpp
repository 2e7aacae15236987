#include "game/features/gemshop/GemShopView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- GemShopProductView

void GemShopProductView::Initialize(const PaymentProductData& product, WeakRef<ITextureLoader> loader) {
  _background->SetImage(product.Template == "pink" ? _backgroundPinkImage : _backgroundGreenImage);
  Pictures::Show(*_thumbnail, {URLConfiguration::GetGemshopImageURL(product.Thumbnail)}, loader);
  ShowAmount(product);
  _termText->SetText(product.EndTerm());
  _limitText->SetText(product.Limit < 1 ? "" : StringUtility::join("あと", product.Limit, "個購入可能"));
  ShowLabel(product.Flags);
  _buyButton->SetText("¥" + StringUtility::Digit3Separator(product.PriceJPY));

  SetVisible(*_reward, !product.Rewards.empty());
  if (!product.Rewards.empty()) Pictures::ShowItem(*_rewardThumbnail, *product.Rewards.front(), loader);
}

void GemShopProductView::ShowAmount(const PaymentProductData& product) {
  const bool hasBonus = product.BonusAmount() >= 1;
  SetVisible(*_additionalLabelImage, hasBonus);
  SetVisible(*_originalPriceText, hasBonus);
  std::string total = Format::N0(product.TotalAmount());
  if (hasBonus) {
    _additionalLabelText->SetText(StringUtility::join(product.AdditionalRate(), "%\n増量"));
    _originalPriceText->SetText(StringUtility::Digit3Separator(product.PaidAmount));
    _originalPriceText->SetSize(_originalPriceText->TextPreferredWidth(), _originalPriceText->Height());
    total = StringUtility::ColorTag(YRColor::PinkFF7C79, total);
  }
  _priceText->SetText(std::move(total));
  _priceContainer->SetSize(_priceText->X() + _priceText->TextPreferredWidth() + 2, _priceContainer->Height());
}

void GemShopProductView::ShowLabel(const std::vector<std::string>& flags) {
  const std::pair<std::string_view, const SpriteRef&> labels[]{{"beginner", _upperLabelBeginnerImage},
                                                               {"recommend", _upperLabelRecommendImage},
                                                               {"popular", _upperLabelPopularImage}};
  const auto label =
      std::ranges::find_if(labels, [&](const auto& one) { return std::ranges::find(flags, one.first) != flags.end(); });
  SetVisible(*_upperLabelImage, label != std::end(labels));
  if (label != std::end(labels)) _upperLabelImage->SetImage(label->second);
}

// ---- GemShopView

void GemShopView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  const auto style = std::make_shared<HorizontalLayoutStyle>();
  style->Height = _scrollContainer->Height();
  _scrollContainer->Initialize(style);
  _scrollContainer->SetPadding({.Left = ViewConfiguration::SafeAreaLeft() + 16,
                                .Right = ViewConfiguration::SafeAreaRight() + 16,
                                .Top = 17,
                                .Paddings = {5}});
}

void GemShopView::UpdateGem(int count) {
  constexpr int CURRENCY_MAX = 1000000;
  const std::string text = StringUtility::Digit3Separator(std::min(count, CURRENCY_MAX));
  _gemBar->SetValueTextMessage(count > CURRENCY_MAX ? text + "+" : text);
}

GemShopProductView& GemShopView::AddItem(const PaymentProductData& product) {
  auto& item = UIComponentFactory::Make<GemShopProductView>("gemshop/GemShopProduct");
  item.Initialize(product, UITextureLoader());
  _scrollContainer->Add(item);
  return item;
}

void GemShopView::RefreshContainer() {
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

REGISTER_COMPONENT(GemShopProductView);
REGISTER_COMPONENT(GemShopView);

}  // namespace Halvo
